#include "app/scripts/script_json.h"

#include <lua5.4/lua.hpp>
#include <nlohmann/json.hpp>

#include "engine/core/error.h"
#include "engine/script/script_value.h"

namespace game {

namespace {

using nlohmann::json;

constexpr int deepest = 100;

void CheckDepth(lua_State* state, int depth) {
    if (depth > deepest) engine::Throw(engine::ErrorKind::Format, "JSON is nested too deep");
    luaL_checkstack(state, 6, nullptr);
}

void PushJson(lua_State* state, const json& value, int depth) {
    CheckDepth(state, depth);
    switch (value.type()) {
        case json::value_t::boolean:
            return lua_pushboolean(state, value.get<bool>());
        case json::value_t::number_integer:
        case json::value_t::number_unsigned:
            return lua_pushinteger(state, value.get<int64_t>());
        case json::value_t::number_float:
            return lua_pushnumber(state, value.get<double>());
        case json::value_t::string:
            return engine::script::Push(state, std::string_view(value.get_ref<const std::string&>()));
        case json::value_t::array:
            engine::script::PushList(state, value.size());
            for (size_t index = 0; index < value.size(); ++index) {
                PushJson(state, value[index], depth + 1);
                engine::script::SetItem(state, index);
            }
            return;
        case json::value_t::object:
            lua_createtable(state, 0, static_cast<int>(value.size()));
            for (const auto& [key, item] : value.items()) {
                engine::script::Push(state, std::string_view(key));
                PushJson(state, item, depth + 1);
                lua_rawset(state, -3);
            }
            return;
        default:
            return lua_pushnil(state);
    }
}

json JsonOf(lua_State* state, int place, int depth) {
    CheckDepth(state, depth);
    switch (lua_type(state, place)) {
        case LUA_TBOOLEAN:
            return lua_toboolean(state, place) != 0;
        case LUA_TNUMBER:
            return lua_isinteger(state, place) ? json(lua_tointeger(state, place))
                                               : json(lua_tonumber(state, place));
        case LUA_TSTRING:
            return engine::script::ReadText(state, place);
        case LUA_TTABLE:
            break;
        default:
            return nullptr;
    }
    // One without anything in it is a list.
    json made = json::array();
    lua_pushnil(state);
    const bool is_list = !lua_next(state, place) || lua_rawlen(state, place) > 0;
    if (is_list) {
        lua_settop(state, place);
        const size_t count = engine::script::CountItems(state, place);
        for (size_t index = 0; index < count; ++index) {
            engine::script::PushItem(state, place, index);
            made.push_back(JsonOf(state, lua_gettop(state), depth + 1));
            lua_settop(state, place);
        }
        return made;
    }
    made = json::object();
    do {
        // Asking a number for its text would change the key, and the walk would be lost.
        lua_pushvalue(state, -2);
        const std::string key = lua_tostring(state, -1) ? lua_tostring(state, -1) : luaL_typename(state, -1);
        lua_pop(state, 1);
        made[key] = JsonOf(state, lua_gettop(state), depth + 1);
        lua_pop(state, 1);
    } while (lua_next(state, place));
    return made;
}

int Read(lua_State* state) {
    return engine::Sandbox::CallNative(state, [](lua_State* called) {
        const std::string_view text = engine::script::ReadText(called, 1);
        const json value = json::parse(text, nullptr, false);
        if (value.is_discarded()) engine::Throw(engine::ErrorKind::Format, "this is no JSON");
        PushJson(called, value, 0);
        if (lua_istable(called, 2) && lua_istable(called, -1)) {
            lua_pushvalue(called, 2);
            lua_setmetatable(called, -2);
        }
        return 1;
    });
}

int Write(lua_State* state) {
    return engine::Sandbox::CallNative(state, [](lua_State* called) {
        lua_settop(called, 1);
        const std::string text = JsonOf(called, 1, 0).dump(-1, ' ', false, json::error_handler_t::replace);
        engine::script::Push(called, std::string_view(text));
        return 1;
    });
}

constexpr engine::ScriptOffer json_rows[] = {{"Json", "Read", &Read}, {"Json", "Write", &Write}};

}  // namespace

const std::span<const engine::ScriptOffer> json_offers = json_rows;

}  // namespace game
