#pragma once

#include <type_traits>

#include "net/messages/envelopes.h"
#include "net/udp_net_manager.h"

namespace game {

// For a screen that is tried without a server: it hears this as the server's answer.
template <class Record>
void Hear(Reply<Record> reply, const std::type_identity_t<Record>& record) {
    S2C_MessageVO message;
    message.type = reply;
    message.data = record;
    UDPNetManager::Instance().LocalServerMessageInvoke(message);
}

// One that says nothing but its id.
inline void Hear(Reply<> reply) {
    S2C_MessageVO message;
    message.type = reply;
    UDPNetManager::Instance().LocalServerMessageInvoke(message);
}

}  // namespace game
