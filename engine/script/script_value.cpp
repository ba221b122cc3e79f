#include "engine/script/script_value.h"

#include <lua5.4/lua.hpp>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace engine::script {

void Push(lua_State* state, std::nullptr_t) {
    lua_pushnil(state);
}
void Push(lua_State* state, bool value) {
    lua_pushboolean(state, value);
}
void Push(lua_State* state, int64_t value) {
    lua_pushinteger(state, value);
}
void Push(lua_State* state, double value) {
    lua_pushnumber(state, value);
}
void Push(lua_State* state, std::string_view value) {
    lua_pushlstring(state, value.data(), value.size());
}
void PushNumbers(lua_State* state, const float* numbers, std::string_view names) {
    lua_createtable(state, 0, static_cast<int>(names.size()));
    for (const char& name : names) {
        lua_pushlstring(state, &name, 1);
        lua_pushnumber(state, *numbers++);
        lua_rawset(state, -3);
    }
}

bool IsNil(lua_State* state, int place) {
    return lua_isnoneornil(state, place);
}

[[noreturn]] static void ThrowUnfit(lua_State* state, int place, std::string_view wanted) {
    Throw(ErrorKind::TypeMismatch, Concat(wanted, " is needed, not ", luaL_typename(state, place)));
}

bool ReadBool(lua_State* state, int place) {
    if (!lua_isboolean(state, place)) ThrowUnfit(state, place, "yes or no");
    return lua_toboolean(state, place) != 0;
}

int64_t ReadWhole(lua_State* state, int place, int64_t least, int64_t most) {
    int is_whole = 0;
    const lua_Integer value = lua_tointegerx(state, place, &is_whole);
    if (!is_whole) ThrowUnfit(state, place, "a whole number");
    if (value < least || value > most) Throw(ErrorKind::Overflow, Concat(value, " is too large a number"));
    return value;
}

double ReadNumber(lua_State* state, int place) {
    int is_number = 0;
    const lua_Number value = lua_tonumberx(state, place, &is_number);
    if (!is_number) ThrowUnfit(state, place, "a number");
    return value;
}

std::string_view ReadText(lua_State* state, int place) {
    // A number would be turned into a text where it lies, which confuses whoever walks its table.
    if (lua_type(state, place) != LUA_TSTRING) ThrowUnfit(state, place, "a text");
    size_t size = 0;
    const char* const text = lua_tolstring(state, place, &size);
    return {text, size};
}

void ReadNumbers(lua_State* state, int place, float* numbers, std::string_view names) {
    const int table = lua_absindex(state, place);
    if (!lua_istable(state, table)) ThrowUnfit(state, table, "a vector");
    for (const char& name : names) {
        lua_pushlstring(state, &name, 1);
        lua_rawget(state, table);
        *numbers++ = static_cast<float>(ReadNumber(state, -1));
        lua_pop(state, 1);
    }
}

std::shared_ptr<ScriptReference> ReadFunction(lua_State* state, int place) {
    if (!lua_isnoneornil(state, place) && !lua_isfunction(state, place))
        ThrowUnfit(state, place, "a function");
    return Sandbox::Of(state).Keep(state, place);
}

void PushList(lua_State* state, size_t count) {
    luaL_checkstack(state, 4, nullptr);  // lists may hold lists
    lua_createtable(state, static_cast<int>(count), 0);
}
void SetItem(lua_State* state, size_t index) {
    lua_rawseti(state, -2, static_cast<lua_Integer>(index) + 1);
}
size_t CountItems(lua_State* state, int place) {
    luaL_checkstack(state, 4, nullptr);
    if (!lua_istable(state, place)) ThrowUnfit(state, place, "a list");
    const size_t count = lua_rawlen(state, place);
    // A table with gaps may seem to be of any length.
    constexpr size_t most = 1'000'000;
    if (count > most) Throw(ErrorKind::Overflow, "this list is too long");
    return count;
}
void PushItem(lua_State* state, int place, size_t index) {
    lua_rawgeti(state, place, static_cast<lua_Integer>(index) + 1);
}
void Pop(lua_State* state, int count) {
    lua_pop(state, count);
}

void SetEntry(lua_State* state) {
    lua_rawset(state, -3);
}

void Call(lua_State* state, int arguments, int answers) {
    lua_call(state, arguments, answers);
}

}  // namespace engine::script
