#pragma once

#include <utility>

#include "base/singleton_component.h"
#include "engine/core/callback.h"

namespace tolvi {

// Runs actions after a delay in the time of the game, so they wait while that stands still. They outlive the
// scene and the screen that asked for them. An empty action is ignored. Main thread only.
class InvokeDelegateManager : public SingletonComponent<InvokeDelegateManager> {
  public:
    // Never inside this call, also without a delay.
    void InvokeDelegate(engine::Callback<void()> action, float delay) {
        if (action) CallLater(delay, std::move(action));
    }
    template <class Argument>
    void InvokeDelegate(engine::Callback<void(Argument)> action, float delay,
                        std::type_identity_t<std::remove_cvref_t<Argument>> obj) {
        if (action) CallLater(delay, [action, obj] { action(obj); });
    }
    // Runs the action once nothing is loaded any more that nobody uses.
    void UnloadUnusedAssets(engine::Callback<void()> action) {
        // Assets go with their last user, so there is nothing to wait for.
        InvokeDelegate(std::move(action), 0);
    }
    // Drops what waits.
    void Clear() { CancelCalls(); }
};

}  // namespace tolvi
