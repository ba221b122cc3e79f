#pragma once

#include <charconv>
#include <cstdint>
#include <iterator>
#include <string_view>

namespace game {

// The name of an event that one unit has for itself: "ON_COLLISION_SKILL17". Making it asks for no memory, as
// it happens many times in a tick.
class EventName {
  public:
    // The event has up to 40 letters.
    EventName(std::string_view event, int64_t id) {
        char* const digits = name_ + event.copy(name_, 40);
        size_ = static_cast<size_t>(std::to_chars(digits, std::end(name_), id).ptr - name_);
    }
    operator std::string_view() const { return {name_, size_}; }

  private:
    char name_[64];
    size_t size_;
};

}  // namespace game
