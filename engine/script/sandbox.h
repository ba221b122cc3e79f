#pragma once

#include <chrono>
#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>

#include "engine/core/ref.h"

struct lua_State;

namespace engine {

class ScriptReference;
struct ReleasedReferences;

// Something of the host's that scripts can call: Tweens.Move, or Print where the type is empty. What makes
// one of a C++ function is in script_value.h.
struct ScriptOffer {
    std::string_view type, name;
    int (*function)(lua_State* state);
};

// Runs scripts (Lua 5.4) that may be wrong, or mean harm. They have no files, processes or network, all
// together so much memory, and each call so much time of the processor. What they throw, and what takes too
// long, is in the log, and the next call works. Main thread only.
class Sandbox : public Referable {
  public:
    struct Limits {
        double start = 1;   // seconds, of what is called inside Starting
        double call = 0.1;  // the same of all other calls
        size_t memory = size_t{32} << 20;
    };
    explicit Sandbox(const Limits& limits);
    Sandbox() : Sandbox(Limits()) {}
    // Never inside a call.
    ~Sandbox();
    Sandbox(const Sandbox&) = delete;

    // The sandbox of a running script.
    static Sandbox& Of(lua_State* state);

    // Before the scripts run.
    void Offer(std::span<const ScriptOffer> offers);
    // What is wrong with a text that is no script, and in which line. Runs nothing.
    static std::string FindMistake(std::string_view code, const std::string& name);
    // Runs a text, never compiled code. Answers whether it came through.
    bool Run(std::string_view code, const std::string& name);

    // A function by its name, "YVK.GoToAnywhere" and "Go", is put onto the stack, for work inside Enter.
    // False, and nothing there, when they have none. Runs no script.
    static bool Find(lua_State* state, std::string_view type, std::string_view name);

    // The only way in: `work` gets a stack of its own, and may throw as it likes. Answers whether it came
    // through.
    template <class Work>
    bool Enter(std::string_view what, Work&& work) {
        using Plain = std::remove_reference_t<Work>;
        return EnterWith(
            what, [](lua_State* state, void* given) { (*static_cast<Plain*>(given))(state); },
            const_cast<void*>(static_cast<const void*>(&work)));
    }
    // For a function of the host's that a script calls: what C++ throws becomes an error of the script.
    static int CallNative(lua_State* state, int (*work)(lua_State* state));

    // A value on the stack for later, equal functions and tables as one object; null for nil.
    std::shared_ptr<ScriptReference> Keep(lua_State* state, int place);

    bool Running() const { return depth_ > 0; }
    // In bytes, without their garbage.
    size_t Memory();

    // While it lives, calls have the time of a start.
    class Starting {
      public:
        explicit Starting(Sandbox& sandbox) : sandbox_(sandbox) { sandbox_.is_starting_ = true; }
        ~Starting() { sandbox_.is_starting_ = false; }
        Starting(const Starting&) = delete;

      private:
        Sandbox& sandbox_;
    };

  private:
    friend class ScriptReference;
    struct Library;  // what scripts have by themselves

    using Clock = std::chrono::steady_clock;

    bool EnterWith(std::string_view what, void (*run)(lua_State* state, void* work), void* work);
    static void* Allocate(void* sandbox, void* block, size_t old_size, size_t size);
    bool IsTimeUp();
    void ForgetReleased(lua_State* state);

    Limits limits_;
    size_t memory_ = 0;
    lua_State* main_ = nullptr;
    lua_State* running_ = nullptr;  // whose script has called us
    int depth_ = 0;
    bool is_starting_ = false;

    // Of the outermost call. The clocks are first looked at after a while: most calls are shorter.
    bool is_timed_ = false, is_time_up_ = false;
    Clock::time_point look_again_;
    double worked_before_ = 0;  // seconds of this thread

    std::shared_ptr<ReleasedReferences> released_;
    std::unordered_map<const void*, std::weak_ptr<ScriptReference>> references_;  // of functions and tables
};

}  // namespace engine
