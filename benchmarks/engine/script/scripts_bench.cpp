// The game calls a method of the scripts by its name, within their limits of time and memory: beside the same
// call as Lua itself makes it, with the function at hand and no limits, and beside the 0.2 µs that such a
// call may take.
#include <lua5.4/lua.hpp>
#include <thread>

#include "benchmarks/pairs.h"
#include "engine/core/main_thread.h"
#include "engine/script/sandbox.h"
#include "engine/script/script_value.h"

namespace {

constexpr const char* code = R"(
    YVK = {YVKGameBridge = {}}
    function YVK.YVKGameBridge.OpenModStory(level) return level + 1 end
)";

void ByName(benchmark::State& state) {
    engine::MainThread::Claim();
    engine::Sandbox sandbox;
    if (!sandbox.Run(code, "bench")) state.SkipWithError("the script doesn't run");
    int32_t level = 0;
    for (auto _ : state) {
        sandbox.Enter("OpenModStory", [&](lua_State* stack) {
            if (!engine::Sandbox::Find(stack, "YVK.YVKGameBridge", "OpenModStory")) return;
            engine::Passed<int32_t>::Push(stack, level);
            engine::script::Call(stack, 1, 1);
            level = engine::Passed<int32_t>::Read(stack, -1);
        });
    }
    if (level != static_cast<int32_t>(state.iterations())) state.SkipWithError("a call has failed");
}

void LuasOwn(benchmark::State& state) {
    lua_State* const stack = luaL_newstate();
    luaL_openlibs(stack);
    if (luaL_dostring(stack, code) != LUA_OK) state.SkipWithError("the script doesn't run");
    lua_getglobal(stack, "YVK");
    lua_getfield(stack, -1, "YVKGameBridge");
    lua_getfield(stack, -1, "OpenModStory");
    lua_Integer level = 0;
    for (auto _ : state) {
        lua_pushvalue(stack, -1);
        lua_pushinteger(stack, level);
        lua_pcall(stack, 1, 1, 0);
        level = lua_tointeger(stack, -1);
        lua_pop(stack, 1);
    }
    benchmark::DoNotOptimize(level);
    lua_close(stack);
}

// A peer that takes as long as is allowed.
void Limit(benchmark::State& state) {
    for (auto _ : state) state.SetIterationTime(0.2e-6);
}

BENCHMARK_PAIR(script_call, ByName, LuasOwn);
BENCHMARK(ByName)->Name("script_call_limit/ours")->UseRealTime();
BENCHMARK(Limit)->Name("script_call_limit/peer")->UseManualTime();

}  // namespace
