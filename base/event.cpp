/*
 * Appends texts and decimal ids to the fixed buffer of an event name, and throws before writing
 * when a piece does not fit.
 */
#include "base/event.h"

#include <charconv>
#include <iterator>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace tolvi {

void EventName::Add(std::string_view text) {
    if (text.size() > std::size(text_) - size_) {
        engine::Throw(engine::ErrorKind::Overflow,
                      engine::Concat("too long for the name of an event: ", text));
    }
    size_ += text.copy(text_ + size_, text.size());
}

void EventName::Add(int64_t id) {
    // The longest int64_t, -9223372036854775808, takes exactly 20 characters, so the conversion
    // cannot run out of room.
    char digits[20];
    const char* const end = std::to_chars(digits, std::end(digits), id).ptr;
    Add(std::string_view(digits, static_cast<size_t>(end - digits)));
}

}  // namespace tolvi
