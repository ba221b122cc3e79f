#pragma once

#include <memory>
#include <optional>

namespace engine {

class ScriptReference;

// A function of a script that goes on, step by step, whenever it's asked to: coroutine.yield() waits for the
// next step, coroutine.yield(2) for so many seconds.
class ScriptRoutine {
  public:
    explicit ScriptRoutine(std::shared_ptr<ScriptReference> function);

    // Up to its next wait, whose seconds it answers; nothing at its end, also when it has failed.
    std::optional<double> Resume();

  private:
    std::shared_ptr<ScriptReference> function_, thread_;
};

}  // namespace engine
