/*
 * Replaces parts of Lua's standard library with versions that the sandbox's limits can reach, and
 * supplies the native functions for searching and printing. The script text runs once, while the
 * sandbox is being made, and keeps Lua's original functions in locals that its replacements close
 * over. Loops written in Lua are counted by the instruction hook, which a loop inside a C function
 * is not; that is why several list functions are spelled out here.
 */
#include "engine/script/sandbox_library.h"

#include <cstring>
#include <lua5.4/lua.hpp>
#include <string>

#include "engine/core/log.h"

namespace engine {

// The order of definitions matters: the originals are saved before their names are replaced. sort
// gets is_less even when no comparison is given, so that the hook has instructions to count.
// string.rep answers early for empty text, since a huge count would otherwise loop without
// allocating. table.move copies backwards when the target lies behind the source: moving 1 to 3
// onto 2 copies 3 to 4, 2 to 3, then 1 to 2, and overwrites nothing still needed. The level 3 in
// plain blames the caller of the table function, two calls up.
const std::string_view sandbox_library = R"lua(
local on_time, find, print_to_log = ...
local pcall_, resume, create = pcall, coroutine.resume, coroutine.create
local getmetatable, setmetatable_, select, type, error, rawget = getmetatable, setmetatable, select, type, error, rawget

for _, name in ipairs {"collectgarbage", "dofile", "load", "loadfile", "require", "warn"} do _G[name] = nil end
print = print_to_log

-- Errors are caught, but for the one that ends the call.

function pcall(body, ...)
    return on_time(pcall_(body, ...))
end
local caught = pcall

-- Where an error is thrown the clock stands still, so the handler is called behind it.
local function handle(handler, is_fine, ...)
    if is_fine then return true, ... end
    return false, handler(...)
end
function xpcall(body, handler, ...)
    return handle(handler, caught(body, ...))
end

coroutine.close = nil
function coroutine.resume(routine, ...)
    on_time()
    return on_time(resume(routine, ...))
end
local function pass(is_fine, ...)
    if not is_fine then error((...), 0) end
    return ...
end
function coroutine.wrap(body)
    local routine = create(body)
    return function(...)
        on_time()
        return pass(on_time(resume(routine, ...)))
    end
end

-- Finalizers would run at any time, and no table is weak.
function setmetatable(object, meta)
    if type(meta) == "table" and rawget(meta, "__gc") ~= nil then error("there are no finalizers", 2) end
    if type(meta) == "table" and rawget(meta, "__mode") ~= nil then error("there are no weak tables", 2) end
    return setmetatable_(object, meta)
end

-- What works on lists in one go never asks the metatable of one how long it is.

local concat, sort, unpack = table.concat, table.sort, table.unpack
local function plain(list)
    if type(list) ~= "table" or getmetatable(list) ~= nil then error("a plain list is needed", 3) end
    return list
end
local function is_less(a, b) return a < b end

function table.concat(list, ...) return concat(plain(list), ...) end
function table.sort(list, before) sort(plain(list), before or is_less) end
function table.unpack(list, ...) return unpack(plain(list), ...) end
function table.insert(list, ...)
    local last = #plain(list)
    if select("#", ...) == 1 then
        list[last + 1] = ...
        return
    end
    local place, value = ...
    if place < 1 or place > last + 1 then error("there is no such place in the list", 2) end
    for at = last, place, -1 do list[at + 1] = list[at] end
    list[place] = value
end
function table.remove(list, place)
    local last = #plain(list)
    place = place or last
    if last == 0 and place == 0 then return nil end
    if place < 1 or place > last + 1 then error("there is no such place in the list", 2) end
    local gone = list[place]
    for at = place, last do list[at] = list[at + 1] end
    return gone
end
function table.move(from, first, last, place, to)
    to = to or from
    if place > first then
        for at = last, first, -1 do to[place + at - first] = from[at] end
    else
        for at = first, last do to[place + at - first] = from[at] end
    end
    return to
end

-- Patterns, and mere repetition, could go on for ever.

local rep = string.rep
for _, name in ipairs {"dump", "gmatch", "gsub", "match"} do string[name] = nil end
string.find = find
function string.rep(text, count, between)
    if #text + #(between or "") == 0 then return "" end
    return rep(text, count, between)
end
for _, name in ipairs {"pack", "packsize", "unpack"} do
    local work = string[name]
    string[name] = function(format, ...)
        if #format > 1000 then error("this format is too long", 2) end
        return work(format, ...)
    end
end
getmetatable("").__metatable = false
)lua";

int FindText(lua_State* state) {
    size_t size = 0;
    size_t wanted_size = 0;
    const char* const text = luaL_checklstring(state, 1, &size);
    const char* const wanted = luaL_checklstring(state, 2, &wanted_size);
    const lua_Integer from = luaL_optinteger(state, 3, 1);
    const auto whole = static_cast<lua_Integer>(size);
    // Turns Lua's positions, which start at 1 and count from the end when negative, into an
    // offset. In a text of 5 bytes, 2 gives 1 and -2 gives 3; 0 and -9 both give 0.
    const lua_Integer begin = from > 0 ? from - 1 : from < 0 && from >= -whole ? whole + from : 0;
    // Unlike std::string_view::find, this one never takes the square of the time.
    const void* const found =
        begin > whole ? nullptr
                      : memmem(text + begin, static_cast<size_t>(whole - begin), wanted, wanted_size);
    if (!found) {
        lua_pushnil(state);
        return 1;
    }
    const lua_Integer place = static_cast<const char*>(found) - text;
    // Looking for `ll` in `hello` finds offset 2 and answers 3 and 4, both inclusive. For an empty
    // text the end is therefore one less than the beginning.
    lua_pushinteger(state, place + 1);
    lua_pushinteger(state, place + static_cast<lua_Integer>(wanted_size));
    return 2;
}

int PrintToLog(lua_State* state) {
    std::string line;
    const int count = lua_gettop(state);
    for (int i = 1; i <= count; ++i) {
        size_t size = 0;
        // May run a script's `__tostring`, and pushes the text it returns; the pop below keeps the
        // arguments at their places.
        const char* const text = luaL_tolstring(state, i, &size);
        constexpr size_t longest = 1000;  // of a line
        // The length is checked before a value is added, so the line can pass the mark once: 999
        // bytes, a space and 1000 more make 2000 at most.
        if (line.size() < longest) line.append(i > 1 ? " " : "").append(text, std::min(size, longest));
        lua_pop(state, 1);
    }
    LogInfo("script: ", line);
    return 0;
}

}  // namespace engine
