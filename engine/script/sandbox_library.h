#pragma once

#include <string_view>

struct lua_State;

namespace engine {

// A script that makes Lua's own library safe, before any other runs. It gets three functions: one that passes
// on its arguments unless the time is up, FindText and PrintToLog.
extern const std::string_view sandbox_library;

// Text, what is looked for, and from which byte on: where it begins and ends, or nil. Takes no patterns,
// which can be made to take for ever.
int FindText(lua_State* state);
// Any number of values, in one line.
int PrintToLog(lua_State* state);

}  // namespace engine
