#include "engine/core/callback.h"

namespace engine {

// Out of line: callbacks are made and handed on everywhere.
AnyCallback::AnyCallback(const AnyCallback& other) = default;
AnyCallback::AnyCallback(AnyCallback&& other) noexcept = default;
AnyCallback& AnyCallback::operator=(const AnyCallback& other) = default;
AnyCallback& AnyCallback::operator=(AnyCallback&& other) noexcept = default;
AnyCallback::~AnyCallback() = default;

AnyCallback::AnyCallback(void (*call)(), const void* tag, void* target)
    : call_(call), tag_(tag), target_(std::shared_ptr<void>(), target) {}

AnyCallback::AnyCallback(void (*call)(), const void* tag, void* target, void (*destroy)(void* target))
    : call_(call), tag_(tag), target_(target, destroy) {}

bool AnyCallback::Ready() const {
    if (!call_) Throw(ErrorKind::NullReference, "called an empty callback");
    return Alive();
}

void AnyCallback::Own(std::shared_ptr<void> owner) {
    target_ = std::shared_ptr<void>(std::move(owner), target_.get());
}

}  // namespace engine
