#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/guard.h"

namespace engine {

// What all signals have in common, whatever their listeners take.
class AnySignal {
  public:
    AnySignal();
    AnySignal(const AnySignal&) : AnySignal() {}
    AnySignal& operator=(const AnySignal&) { return *this; }
    ~AnySignal();

    void Clear();
    size_t Count() const { return handlers_->size(); }

  protected:
    void AddAny(const AnyCallback& handler);
    void RemoveAny(const AnyCallback& handler);
    bool HasAny(const AnyCallback& handler) const;

    std::shared_ptr<const std::vector<AnyCallback>> handlers_;
};

// The listeners of one thing that happens: a click, a changed value, a finished clip. Main thread only.
// A raise calls those who listened when it began, each under its own guard, so that a handler may add,
// remove or destroy anything. A copied object starts without listeners.
template <class... Args>
class Signal : public AnySignal {
  public:
    using Handler = Callback<void(Args...)>;

    void Add(const Handler& handler) { AddAny(handler); }
    // Removes every equal handler; removing an unknown one does nothing.
    void Remove(const Handler& handler) { RemoveAny(handler); }
    bool Has(const Handler& handler) const { return HasAny(handler); }

    void Raise(Args... args) const {
        const auto handlers = handlers_;
        for (const AnyCallback& handler : *handlers) {
            Guard("event handler", [&] {
                if (handler.Ready()) handler.CallAs<void, Args...>(args...);
            });
        }
    }
};

}  // namespace engine
