/*
 * Runs Lua scripts under limits of memory and time. Enter leads to EnterWith, which makes a
 * protected call through CallNative, so that Lua's errors and C++ exceptions end in the log and in
 * a false answer. The instruction hook, the allocator and the library's time check share one flag,
 * which stays set until the outermost call returns. running_ follows the coroutine that has called
 * the host, and calls made from there go in on that state. Kept functions and tables share one
 * reference by identity, and released references go back to Lua at the next Keep.
 */
#include "engine/script/sandbox.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <exception>
#include <lua5.4/lua.hpp>
#include <random>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/script/sandbox_library.h"
#include "engine/script/script_reference.h"

namespace engine {

namespace {

constexpr int instructions = 100;  // between two looks at the clock
// Lua's own functions can't be stopped, so they never get much to do at once. The longest work is a table
// that grows, all of whose keys fall into one place.
constexpr size_t largest_block = size_t{512} << 10;
// Growing to this size or beyond also looks at the clock, as a single Lua function can build large
// blocks without an instruction for the hook to count.
constexpr size_t noted_block = size_t{64} << 10;

double SecondsOfThread() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// An error may be anything, and turning it into a text could run scripts.
std::string_view TextOfError(lua_State* state) {
    if (lua_type(state, -1) != LUA_TSTRING) return luaL_typename(state, -1);
    size_t size = 0;
    const char* text = lua_tolstring(state, -1, &size);
    return {text, size};
}

}  // namespace

struct Sandbox::Library {
    // Once the time is up, every single instruction throws: scripts can't catch that for long.
    static void Watch(lua_State* state, lua_Debug*) {
        if (!Of(state).IsTimeUp()) return;
        lua_sethook(state, &Watch, LUA_MASKCOUNT, 1);
        luaL_where(state, 0);
        lua_pushliteral(state, "this takes too long");
        lua_concat(state, 2);
        lua_error(state);
    }

    // Passes on its arguments, unless the time is up: what ends a call is not to be caught.
    static int StillHasTime(lua_State* state) {
        // Reads the flag without a look at the clock. The library's pcall sends its results
        // through here, so the error raised now lies outside the pcall that caught the first one.
        if (Of(state).is_time_up_) luaL_error(state, "this takes too long");
        return lua_gettop(state);
    }

    // Tables that forget by themselves can keep the collector busy for minutes, and nothing stops it. It
    // knows them by a text of its own, which nobody finds any more once it reads otherwise.
    static void ForgetWeakTables(lua_State* state) {
        // Lua keeps equal short strings as one object, and this is the one the collector looks up
        // in metatables. Its bytes change while its address stays, so a `__mode` written later
        // becomes another string. That goes for the library's own check too, which is why this
        // comes before the library is loaded.
        lua_pushliteral(state, "__mode");
        size_t size = 0;
        char* const text = const_cast<char*>(lua_tolstring(state, -1, &size));
        std::random_device random;
        std::generate_n(text, size, [&] { return static_cast<char>(random()); });
        lua_pop(state, 1);
    }

    static void Open(lua_State* state) {
        ForgetWeakTables(state);
        constexpr luaL_Reg libraries[] = {{LUA_GNAME, luaopen_base},       {LUA_COLIBNAME, luaopen_coroutine},
                                          {LUA_TABLIBNAME, luaopen_table}, {LUA_STRLIBNAME, luaopen_string},
                                          {LUA_MATHLIBNAME, luaopen_math}, {LUA_UTF8LIBNAME, luaopen_utf8}};
        for (const luaL_Reg& library : libraries) {
            luaL_requiref(state, library.name, library.func, 1);
            lua_pop(state, 1);
        }
        // Has to follow the loop, since luaL_requiref would create the table again. Without it,
        // Lua's helpers have no list of modules to search for a function's name when they word an
        // error.
        lua_pushnil(state);
        lua_setfield(state, LUA_REGISTRYINDEX, LUA_LOADED_TABLE);
        if (luaL_loadbufferx(state, sandbox_library.data(), sandbox_library.size(), "=library", "t") !=
            LUA_OK)
            lua_error(state);
        // Pushed in the order in which the library's first line takes them: on_time, find,
        // print_to_log.
        lua_pushcfunction(state, &StillHasTime);
        lua_pushcfunction(state, &FindText);
        lua_pushcfunction(state, &PrintToLog);
        lua_call(state, 3, 0);
    }
};

Sandbox::Sandbox(const Limits& limits) : limits_(limits), released_(std::make_shared<ReleasedReferences>()) {
    main_ = running_ = lua_newstate(&Sandbox::Allocate, this);
    // Of reads this pointer, so it has to be there before the first Enter. Allocate gets the
    // sandbox as its argument and works already in lua_newstate.
    if (!main_) Throw(ErrorKind::Overflow, "there is no memory for scripts");
    *static_cast<Sandbox**>(lua_getextraspace(main_)) = this;  // coroutines inherit it
    const Starting starting(*this);
    if (!Enter("the library of scripts", &Library::Open)) {
        lua_close(main_);
        Throw(ErrorKind::InvalidOperation, "scripts cannot start");
    }
    lua_sethook(main_, &Library::Watch, LUA_MASKCOUNT, instructions);
}

Sandbox::~Sandbox() {
    EndLife();  // what still holds functions of theirs calls nobody any more
    lua_close(main_);
}

Sandbox& Sandbox::Of(lua_State* state) {
    return **static_cast<Sandbox**>(lua_getextraspace(state));
}

// ---- limits

void* Sandbox::Allocate(void* sandbox, void* block, size_t old_size, size_t size) {
    Sandbox& self = *static_cast<Sandbox*>(sandbox);
    // For a new block Lua passes a code for the kind of object as old_size, which must not be
    // counted.
    const size_t before = block ? old_size : 0;
    if (size == 0) {
        std::free(block);
        self.memory_ -= before;
        return nullptr;
    }
    if (size > before) {
        if (size > largest_block || self.memory_ - before + size > self.limits_.memory) return nullptr;
        if (size >= noted_block && self.IsTimeUp()) return nullptr;
    }
    void* const made = std::realloc(block, size);
    // When a block shrinks, the unsigned difference wraps round and so does the sum: going from
    // 100 to 40 bytes takes 60 off memory_.
    if (made) self.memory_ += size - before;
    return made;
}

size_t Sandbox::Memory() {
    lua_gc(running_, LUA_GCCOLLECT);
    return memory_;
}

// Only work counts: where many programs run at once, this one may have to wait.
bool Sandbox::IsTimeUp() {
    // Once up, the time stays up until EnterWith ends the outermost call; outside any call there
    // is nothing to measure.
    if (is_time_up_ || depth_ == 0) return is_time_up_;
    const double limit = is_starting_ ? limits_.start : limits_.call;
    const auto in = [](double seconds) {
        return std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
    };
    const Clock::time_point now = Clock::now();
    if (!is_timed_) {
        is_timed_ = true;
        worked_before_ = SecondsOfThread();
        look_again_ = now + in(limit);
    } else if (now >= look_again_) {
        // A thread can't work longer than the time that passes, so no look is due before what is
        // left has gone by. With a limit of 0.1 s, of which 0.03 s were worked when look_again_
        // comes, the next reading is 0.07 s later.
        const double left = limit - (SecondsOfThread() - worked_before_);
        is_time_up_ = left <= 0;
        look_again_ = now + in(left);
    }
    return is_time_up_;
}

// ---- calls

static int RunWork(lua_State* state) {
    // Read through a bare pointer to `given` in EnterWith, so both need the same members in the
    // same order.
    struct Work {
        void (*run)(lua_State* state, void* work);
        void* work;
    };
    const Work given = *static_cast<const Work*>(lua_touserdata(state, 1));
    lua_settop(state, 0);
    given.run(state, given.work);
    return 0;
}

bool Sandbox::EnterWith(std::string_view what, void (*run)(lua_State* state, void* work), void* work) {
    if (!MainThread::IsCurrent()) Throw(ErrorKind::InvalidOperation, "scripts run on the main thread alone");
    // On the state that runs, or its depth would not count.
    lua_State* const state = running_;
    if (!lua_checkstack(state, LUA_MINSTACK)) {
        LogError(what, ": the stack of scripts is full");
        return false;
    }
    struct {
        void (*run)(lua_State* state, void* work);
        void* work;
    } given{run, work};
    ++depth_;
    lua_pushcfunction(state, [](lua_State* called) { return CallNative(called, &RunWork); });
    lua_pushlightuserdata(state, &given);
    const bool is_fine = lua_pcall(state, 1, 0, 0) == LUA_OK;
    if (!is_fine) {
        LogError(what, ": ", TextOfError(state));
        lua_pop(state, 1);
    }
    // A call within a call leaves the flag and the clock alone: the time belongs to the outermost
    // one, and when it is up the script around must end too.
    if (--depth_ == 0) {
        // Watch has set the hook to every instruction; the next call gets the usual interval back.
        if (is_time_up_) lua_sethook(main_, &Library::Watch, LUA_MASKCOUNT, instructions);
        is_timed_ = is_time_up_ = false;
    }
    return is_fine;
}

int Sandbox::CallNative(lua_State* state, int (*work)(lua_State* state)) {
    // The destructor puts running_ back on a return as well as on an exception, so that a host
    // function called from a coroutine doesn't leave later calls on that coroutine's state.
    struct Inside {
        Inside(Sandbox& sandbox, lua_State* state)
            : sandbox(sandbox), outer(std::exchange(sandbox.running_, state)) {}
        ~Inside() { sandbox.running_ = outer; }
        Sandbox& sandbox;
        lua_State* outer;
    };
    std::string problem;
    try {
        const Inside inside(Of(state), state);
        return work(state);  // Lua's own errors are no std::exception, and pass
    } catch (const std::exception& error) {
        problem = error.what();
    }
    // Raised after the catch block, so that the C++ exception is over before Lua's error begins.
    // Level 1 is the caller of this function, so the message starts with the script's line where
    // there is one.
    luaL_where(state, 1);
    lua_pushlstring(state, problem.data(), problem.size());
    lua_concat(state, 2);
    return lua_error(state);
}

// Compiled code could harm the interpreter.
static int LoadText(lua_State* state, std::string_view code, const std::string& name) {
    return luaL_loadbufferx(state, code.data(), code.size(), ("=" + name).c_str(), "t");
}

std::string Sandbox::FindMistake(std::string_view code, const std::string& name) {
    const std::unique_ptr<lua_State, void (*)(lua_State*)> state(luaL_newstate(), lua_close);
    return LoadText(state.get(), code, name) == LUA_OK ? "" : lua_tostring(state.get(), -1);
}

bool Sandbox::Run(std::string_view code, const std::string& name) {
    const Starting starting(*this);
    return Enter(name, [&](lua_State* state) {
        // LoadText leaves either the compiled function or a message on the stack; lua_error passes
        // the message on, to be logged under `name`.
        if (LoadText(state, code, name) != LUA_OK) lua_error(state);
        lua_call(state, 0, 0);
    });
}

// ---- names

// Leaves the table `type` on the stack, or nothing.
static bool FindType(lua_State* state, std::string_view type) {
    // Access is raw throughout, so that no metamethod of a script runs on the way. An empty type
    // leaves the table of globals itself.
    lua_rawgeti(state, LUA_REGISTRYINDEX, LUA_RIDX_GLOBALS);
    while (!type.empty()) {
        // For `A.B` the first round looks up `A` and cuts off two characters; the second finds no
        // dot, so end is 1 and nothing is left.
        const size_t end = std::min(type.find('.'), type.size());
        lua_pushlstring(state, type.data(), end);
        lua_rawget(state, -2);
        lua_replace(state, -2);
        if (!lua_istable(state, -1)) {
            lua_pop(state, 1);
            return false;
        }
        type.remove_prefix(std::min(end + 1, type.size()));
    }
    return true;
}

bool Sandbox::Find(lua_State* state, std::string_view type, std::string_view name) {
    if (!FindType(state, type)) return false;
    lua_pushlstring(state, name.data(), name.size());
    lua_rawget(state, -2);
    lua_replace(state, -2);
    if (lua_isfunction(state, -1)) return true;
    lua_pop(state, 1);
    return false;
}

void Sandbox::Offer(std::span<const ScriptOffer> offers) {
    Enter("what scripts are offered", [&](lua_State* state) {
        for (const ScriptOffer& offer : offers) {
            if (!FindType(state, offer.type)) {
                lua_newtable(state);
                lua_pushvalue(state, -1);
                lua_setglobal(state, std::string(offer.type).c_str());
            }
            lua_pushlstring(state, offer.name.data(), offer.name.size());
            lua_pushcfunction(state, offer.function);
            lua_rawset(state, -3);
            lua_pop(state, 1);
        }
    });
}

// ---- references

std::shared_ptr<ScriptReference> Sandbox::Keep(lua_State* state, int place) {
    ForgetReleased(state);
    if (lua_isnoneornil(state, place)) return nullptr;
    // Other values, such as numbers and strings, get a new reference each time.
    const bool has_identity = lua_isfunction(state, place) || lua_istable(state, place);
    const void* const identity = has_identity ? lua_topointer(state, place) : nullptr;
    if (has_identity) {
        if (auto known = references_[identity].lock()) return known;
    }
    // luaL_ref pops what it stores, so a copy keeps the caller's stack as it was.
    lua_pushvalue(state, place);
    const int number = luaL_ref(state, LUA_REGISTRYINDEX);
    auto made = std::make_shared<ScriptReference>(*this, released_, number, identity);
    if (has_identity) references_[identity] = made;
    return made;
}

void Sandbox::ForgetReleased(lua_State* state) {
    std::vector<ReleasedReferences::Entry> gone;
    {
        const std::lock_guard lock(released_->mutex);
        gone.swap(released_->entries);
    }
    for (const auto& [number, identity] : gone) {
        luaL_unref(state, LUA_REGISTRYINDEX, number);
        const auto known = references_.find(identity);
        // The same function or table may have been kept anew since; an entry that is still alive
        // belongs to that newer reference and stays.
        if (known != references_.end() && known->second.expired()) references_.erase(known);
    }
}

}  // namespace engine
