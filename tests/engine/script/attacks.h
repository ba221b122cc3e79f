#pragma once

#include <string>
#include <vector>

struct lua_State;

namespace engine {

// A script that would harm the host, if it could.
struct Attack {
    std::string name, script;
    bool is_harmless = false;  // it comes through
};
extern const std::vector<Attack> attacks;

// Of a call: what throws is for whoever has called.
void RunText(lua_State* state, const std::string& text);

}  // namespace engine
