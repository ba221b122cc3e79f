#pragma once

#include <cstdint>

#include "base/serialization/byte_buf.h"
#include "base/utils.h"
#include "net/messages/battle.h"
#include "net/messages/shared.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/rooms/rooms.h"

namespace game {

// What battles in rooms have in common, of whatever mode.

constexpr Prize room_prize{.experience = 60, .silver = 200};

Messages NoRoom();
// The player takes his seat, and robots the others.
S2C_ReadyFinishData ReadyOf(const Asked& asked, const Room& room);
// The battle is over for him.
Messages Finish(const Asked& asked, bool is_won, int32_t wave_index);

template <class Record>
S2C_GzipCompressedData Packed(const Record& record) {
    tolvi::ByteBuf bytes(record.bit_length());
    record.write(bytes);
    const engine::Bytes content = bytes.GetSafeBytes();
    return {.length = static_cast<int32_t>(content.size()), .data = tolvi::Utils::ByteArrayToGZip(content)};
}

}  // namespace game
