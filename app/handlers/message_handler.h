#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "engine/core/ref.h"
#include "net/messages/envelopes.h"

namespace game {

class INetManager;

// What the client does with a message of the game server for the whole run, whatever screen is shown. Screens
// that want to hear more of it register with the connection while they are shown.
//
//     constexpr MessageHandler mail[] = {
//         {S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE, OnMailChanged, EVENT_DEFINE::REFRESH_REDMARK_MAIL},
//     };
struct MessageHandler {
    int32_t type;                                  // an S2C_MESSAGE_TYPE
    void (*handle)(const S2C_MessageVO& message);  // on the main thread
    std::string_view event = {};                   // raised afterwards, where there is one
};

// For as long as the owner lives. The rows must live as long as the connection.
void RegisterHandlers(INetManager& connection, std::span<const MessageHandler> handlers,
                      const engine::Referable& owner);

// What fills the stores.
std::span<const MessageHandler> BelongingsHandlers();  // items, heroes, pets and what they wear
std::span<const MessageHandler> PlayerHandlers();      // the player, friends, guild, invitations
std::span<const MessageHandler> ProgressHandlers();    // levels, ranks, offers, skills

}  // namespace game
