#pragma once

#include <memory>
#include <utility>

#include "engine/core/ref.h"

namespace tolvi {

// For classes whose base calls overridden steps while it is built: creates a T, then runs
// T::Construct(args...), where those calls arrive. A Construct of a derived class calls that of its base
// where its steps belong.
template <class T, class... Args>
engine::Shared<T> Make(Args&&... args) {
    auto made = std::make_shared<T>();
    made->Construct(std::forward<Args>(args)...);
    return made;
}

}  // namespace tolvi
