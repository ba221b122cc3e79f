#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "net/messages/message_ids.h"
#include "net/messages/payload.h"

namespace game {

// A message as it travels, and what answers one request: none, one or several.
using Said = std::vector<uint8_t>;
using Messages = std::vector<Said>;

// What the server says: a record, or an id alone.
//     Say(S2C_MESSAGE_TYPE::GVE_INFO, {.energy = 180})
Said SayById(int32_t type, const Payload& data);
Said Say(Reply<> reply);
template <class Record>
Said Say(Reply<Record> reply, const std::type_identity_t<Record>& data) {
    return SayById(reply, data);
}
// A record of default values.
Said SayDefault(int32_t type);

}  // namespace game
