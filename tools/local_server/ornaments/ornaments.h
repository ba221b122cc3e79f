#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

class ServerTables;

bool HasLapsed(const S2C_AccompanyOrnament& ornament, int64_t now);

// The hero in a player's hall, whom others see too: the one he has put on show, or else his best one.
int32_t HeroOnShow(const Asked& who);

// Whether he has this ornament for good, so that another one would bring him nothing.
bool KeepsOrnament(const ServerTables& tables, const Player& player, int32_t id);

// The ornaments that others see on a player, by kind, without expired ones.
tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> WornBy(const Player& player);
// The same with a card for rooms. If he has chosen none, it shows the hero in his hall.
tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> WornWithCard(const Asked& who);
tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> WornWithCard(const Player& player, int32_t on_show);

// Sends a player's new look to the others in his room.
void ShowOthers(const Asked& asked);

}  // namespace game
