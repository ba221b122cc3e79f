#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/guard.h"

namespace engine {

// The listeners of one thing that happens: a click, a changed value, a finished clip. Main thread only.
// A raise calls those who listened when it began, each under its own guard, so that a handler may add,
// remove or destroy anything. A copied object starts without listeners.
template <class... Args>
class Signal {
  public:
    using Handler = Callback<void(Args...)>;

    Signal() = default;
    Signal(const Signal&) {}
    Signal& operator=(const Signal&) { return *this; }

    void Add(Handler handler) {
        auto changed = std::make_shared<Handlers>();
        for (const Handler& present : *handlers_) {
            if (present.Alive()) changed->push_back(present);
        }
        changed->push_back(std::move(handler));
        handlers_ = std::move(changed);
    }

    // Removes every equal handler; removing an unknown one does nothing.
    void Remove(const Handler& handler) {
        auto changed = std::make_shared<Handlers>(*handlers_);
        std::erase(*changed, handler);
        handlers_ = std::move(changed);
    }

    void Clear() { handlers_ = None(); }

    size_t Count() const { return handlers_->size(); }
    bool Has(const Handler& handler) const {
        return std::find(handlers_->begin(), handlers_->end(), handler) != handlers_->end();
    }

    void Raise(Args... args) const {
        const std::shared_ptr<const Handlers> handlers = handlers_;
        for (const Handler& handler : *handlers) {
            Guard("event handler", [&] { handler(args...); });
        }
    }

  private:
    using Handlers = std::vector<Handler>;

    static const std::shared_ptr<const Handlers>& None() {
        static const auto& none = *new std::shared_ptr<const Handlers>(std::make_shared<Handlers>());
        return none;
    }

    std::shared_ptr<const Handlers> handlers_ = None();
};

}  // namespace engine
