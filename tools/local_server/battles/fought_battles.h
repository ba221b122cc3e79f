#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/battle.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/server_feature.h"

namespace game {

// By which players smelt equipment in battles.
std::vector<S2C_EquipCombineInfo> FormulasOf(const Asked& asked);
std::vector<S2C_FormationEquipCombineInfo> FormationsOf(const Asked& asked);

// Battles that clients fight on their own: each has an id, under which it counts once.

// The level only of a battle that opens the next one of the prologue.
std::string BeginBattle(const Asked& asked, int32_t level = 0);
// The same battle, for somebody who fights beside him who has begun it.
void TakePart(const Asked& asked, const std::string& uid, int32_t level = 0);
// Whether it's one of his latest ones.
bool HasBegun(const Asked& asked, const std::string& uid);

struct Prize {
    int64_t experience, silver;
};
struct Settled {
    bool is_won = false;
    Goods goods;             // that this battle has brought
    S2C_UserReward more;     // besides, under names of its own
    int64_t time_away = 0;   // that still pays, in ms
    int32_t week_times = 0;  // victories in levels of the week so far
    Messages messages;
};
// What the player gets for a victory, the first time that its battle is told of. One that never began counts
// as lost.
Settled Settle(const Asked& asked, const std::string& uid, bool is_won, const Goods& prize);
Settled Settle(const Asked& asked, const std::string& uid, bool is_won, const Prize& prize);
// The same of a level, whose first victory brings more. A defeat may bring something, too.
Settled SettleLevel(const Asked& asked, const std::string& uid, bool is_won, const Goods& each,
                    const Goods& first, const Goods& defeat = {});

// Of a mode that pays only for so many victories a day. `paid` keeps how many there were.
Settled SettleDaily(const Asked& asked, const std::string& uid, bool is_won, const Goods& prize,
                    const Kept<Purchases>& paid, int32_t most);

// What the player is told of it, where others could have fought beside him.
S2C_GVEBattleResult ReportOf(const Asked& asked, const Settled& settled, const std::string& uid,
                             int32_t wave_index);

}  // namespace game
