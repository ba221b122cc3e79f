/*
 * Changes a signal's listeners by building a new list and swapping the pointer, so that a raise
 * still walking the old list is not disturbed.
 */
#include "engine/core/signal.h"

#include <algorithm>
#include <utility>

namespace engine {

using Handlers = std::vector<AnyCallback>;

// The list is read without a null check, so a signal without listeners points at this shared empty
// one.
static const std::shared_ptr<const Handlers>& None() {
    static const auto& none = *new std::shared_ptr<const Handlers>(std::make_shared<Handlers>());
    return none;
}

AnySignal::AnySignal() : handlers_(None()) {}

AnySignal::~AnySignal() = default;

void AnySignal::Clear() {
    handlers_ = None();
}

void AnySignal::AddAny(const AnyCallback& handler) {
    auto changed = std::make_shared<Handlers>();
    for (const AnyCallback& present : *handlers_) {
        // Handlers that have ended are left out here, so that they do not pile up.
        if (present.Alive()) changed->push_back(present);
    }
    changed->push_back(handler);
    handlers_ = std::move(changed);
}

void AnySignal::RemoveAny(const AnyCallback& handler) {
    auto changed = std::make_shared<Handlers>(*handlers_);
    std::erase(*changed, handler);
    handlers_ = std::move(changed);
}

bool AnySignal::HasAny(const AnyCallback& handler) const {
    return std::find(handlers_->begin(), handlers_->end(), handler) != handlers_->end();
}

}  // namespace engine
