/*
 * Feeds big integers and text into the digest; a number too wide for a long goes in as bytes with
 * their count.
 */
#include "battle/loop/state_digest.h"

namespace game {

void StateDigest::Add(const engine::BigInt& value) {
    if (value.FitsLong()) {
        Mix(static_cast<uint64_t>(value.ToLong()));
    } else {
        AddList(value.ToBytes());
    }
}

void StateDigest::Add(std::string_view text) {
    for (const char character : text) Mix(static_cast<uint8_t>(character));
    Mix(text.size());
}

}  // namespace game
