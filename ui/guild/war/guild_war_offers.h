#pragma once

#include <span>

#include "engine/script/sandbox.h"

namespace game {

// Functions for scripts that have a screen in place of GuildWarMainUI: the state of the war, orders to the
// player's teams, and words on the map. Scripts hear of changes by events.
//
//     if GuildWar.IsGuildCanMove() then GuildWar.SendOperateTeamMoveAll(city) end
extern const std::span<const engine::ScriptOffer> guild_war_offers;

}  // namespace game
