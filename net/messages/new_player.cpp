#include "net/messages/new_player.h"

#include <algorithm>

#include "base/serialization/byte_buf.h"

namespace game {

NewPlayer::NewPlayer(engine::ByteView packed) {
    tolvi::ByteBuf buffer(packed, tolvi::ByteBuf::Content::Borrowed);
    while (buffer.ReadableBytes() > 0) {
        const int32_t type = buffer.ReadInt32();
        messages_.emplace_back(type, 0, buffer);
    }
}

const S2C_MessageVO* NewPlayer::Find(int32_t type) const {
    const auto found = std::find_if(messages_.begin(), messages_.end(),
                                    [&](const S2C_MessageVO& message) { return message.type == type; });
    return found != messages_.end() ? &*found : nullptr;
}

}  // namespace game
