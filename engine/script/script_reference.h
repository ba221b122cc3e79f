#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/ref.h"

struct lua_State;

namespace engine {

class Sandbox;

// Script values that nobody holds any more, for the sandbox to forget.
struct ReleasedReferences {
    struct Entry {
        int number;
        const void* identity;
    };
    std::mutex mutex;
    std::vector<Entry> entries;
};

// A value of a script that the host keeps, such as a function to call later. Equal functions and tables are
// the same object as long as somebody holds it. It may be let go on any thread, and outlive its sandbox.
class ScriptReference : public std::enable_shared_from_this<ScriptReference> {
  public:
    // Sandbox::Keep() makes these.
    ScriptReference(Sandbox& sandbox, std::shared_ptr<ReleasedReferences> released, int number,
                    const void* identity);
    ~ScriptReference();
    ScriptReference(const ScriptReference&) = delete;

    // Null once the scripts have ended.
    Sandbox* Home() const { return sandbox_.Get(); }
    LifeMark Life() const;
    // Onto the stack.
    void Push(lua_State* state) const;

    // Called whenever a call of the function has failed.
    void WhenItFails(Callback<void()> tell) { failed_ = std::move(tell); }
    void TellFailure() const {
        if (failed_) failed_();
    }

    // Calls the function with these; answers whether it came through. What is answered is read into `answer`.
    template <class... Arguments>
    bool Call(const Arguments&... arguments) const;
    template <class Answer, class... Arguments>
    bool Ask(Answer& answer, const Arguments&... arguments) const;

  private:
    Ref<Sandbox> sandbox_;
    std::shared_ptr<ReleasedReferences> released_;
    int number_;
    const void* identity_;
    Callback<void()> failed_;
};

}  // namespace engine
