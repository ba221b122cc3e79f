#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "app/stores/people/invitations.h"
#include "app/stores/people/player_card.h"
#include "config/constants/game_mode.h"

namespace game {

// An invitation as all screens show it, whatever its mode.
struct InvitationView {
    GameMode mode = GameMode::no_in_game;
    int32_t level = 0;
    std::string_view kind;           // what lists call it: a text key
    std::string room;                // what is played there
    PlayerCard inviter;              // nobody: he has left that room since
    int32_t players = 0, seats = 0;  // no seats: nobody tells

    // None when the invitation is over.
    static std::optional<InvitationView> Of(const InviteJoinRoomData& invitation);
};

// Whether the player can't follow it, and reads why.
bool IsRefused(const InviteJoinRoomData& invitation);
// The room's record comes next, or a refusal that the player reads.
void Join(const InviteJoinRoomData& invitation);
// The player who has sent the invitation is told that this one doesn't come.
void Refuse(const InviteJoinRoomData& invitation);

}  // namespace game
