#pragma once

#include <span>

#include "engine/script/sandbox.h"

namespace game {

// What a screen of scripts needs that takes the place of GuildWarMainUI: how the war stands, orders to the
// player's teams, and words on the map. They hear of changes by events.
//
//     if GuildWar.IsGuildCanMove() then GuildWar.SendOperateTeamMoveAll(city) end
extern const std::span<const engine::ScriptOffer> guild_war_offers;

}  // namespace game
