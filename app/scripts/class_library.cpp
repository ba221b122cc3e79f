#include "app/scripts/script_library.h"

namespace game {

const std::string_view class_library = R"lua(
-- A class: its methods are functions of the table, Construct makes an object. Its name stands in texts alone.
--
--     Gift = Class("Gift")
--     function Gift:Construct(count) self.count = count end
--     local gift = CreateInstance(Gift, 3)
function Class(name, base)
    local made = {__name = name}
    made.__index = made
    return setmetatable(made, {__index = base})
end

ScriptRuntimeHelper = {}
function ScriptRuntimeHelper.CreateInstance(class, ...)
    local object = setmetatable({}, class)
    if object.Construct then object:Construct(...) end
    return object
end
CreateInstance = ScriptRuntimeHelper.CreateInstance

-- Only in routines, which wait until the asset is there. Null when there is none.
local function wait_for(load)
    return function(address)
        local asset, is_there
        load(address, function(loaded) asset, is_there = loaded, true end)
        while not is_there do coroutine.yield() end
        return asset
    end
end
YVKRes.LoadTextureAsync = wait_for(YVKRes.LoadTexture)
YVKRes.LoadObjectAsync = wait_for(YVKRes.LoadObject)
)lua";

}  // namespace game
