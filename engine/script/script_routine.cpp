#include "engine/script/script_routine.h"

#include <lua5.4/lua.hpp>
#include <utility>

#include "engine/script/sandbox.h"
#include "engine/script/script_reference.h"

namespace engine {

ScriptRoutine::ScriptRoutine(std::shared_ptr<ScriptReference> function) : function_(std::move(function)) {}

std::optional<double> ScriptRoutine::Resume() {
    std::optional<double> wait;
    Sandbox* const home = function_ ? function_->Home() : nullptr;
    const bool is_fine = home && home->Enter("a routine of the scripts", [&](lua_State* state) {
        if (!thread_) {
            lua_State* const made = lua_newthread(state);
            thread_ = home->Keep(state, -1);
            function_->Push(made);
        } else {
            thread_->Push(state);
        }
        lua_State* const thread = lua_tothread(state, -1);
        int answers = 0;
        const int status = lua_resume(thread, state, 0, &answers);
        if (status != LUA_OK && status != LUA_YIELD) {
            lua_xmove(thread, state, 1);
            lua_error(state);
        }
        if (status == LUA_YIELD) wait = answers > 0 ? lua_tonumber(thread, -answers) : 0;
        lua_pop(thread, answers);
    });
    if (!is_fine) {
        wait.reset();
        if (function_) function_->TellFailure();
    }
    return wait;
}

}  // namespace engine
