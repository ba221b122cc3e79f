#pragma once

#include <cstdint>
#include <string>

#include "base/serialization/byte_buf.h"
#include "net/messages/chat_envelopes.h"
#include "net/messages/chat_records.h"
#include "tools/far_end/game_server.h"

namespace game {

// What the chat server gets, and what it says.
template <class Envelope>
far_end::GameServer::Bytes BytesOf(const Envelope& message) {
    tolvi::ByteBuf buffer(message.bit_length());
    message.write(buffer);
    const engine::ByteView bytes = buffer.GetRaw();
    return {bytes.begin(), bytes.end()};
}
template <class Envelope>
Envelope ReadAs(const far_end::GameServer::Bytes& content) {
    tolvi::ByteBuf buffer(content, tolvi::ByteBuf::Content::Borrowed);
    Envelope message;
    message.read(buffer);
    return message;
}

}  // namespace game
