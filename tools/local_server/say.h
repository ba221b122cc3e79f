#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

#include "net/messages/message_ids.h"
#include "net/messages/payload.h"

namespace game {

// An encoded message. A request is answered by any number of them.
using Said = std::vector<uint8_t>;
using Messages = std::vector<Said>;

// Encodes a message: an id, with a record if it has one.
//
//     Say(S2C_MESSAGE_TYPE::GVE_INFO, {.energy = 180})
Said SayById(int32_t type, const Payload& data);
Said Say(Reply<> reply);
template <class Record>
Said Say(Reply<Record> reply, const std::type_identity_t<Record>& data) {
    return SayById(reply, data);
}
// A message with a record of default values.
Said SayDefault(int32_t type);

}  // namespace game
