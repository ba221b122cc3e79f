#pragma once

#include <string_view>

namespace game {

// What every script has, and is easier said in their own language: each runs before any of theirs, in this
// order.

// Classes, and what waits.
extern const std::string_view class_library;
// Stores of named values that tell who listens when one is set: AStatusListener for values of any type,
// ADataListenerT for those of one. Scripts that agree on a name meet there.
extern const std::string_view status_library;

}  // namespace game
