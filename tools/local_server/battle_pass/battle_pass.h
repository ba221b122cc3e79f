#pragma once

#include <cstdint>
#include <string>

#include "net/messages/recharge_records.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/server_feature.h"

namespace game {

struct VipShopVO;

// A player's pass for the season. Victories bring crowns (its experience), up to a daily limit.
struct OwnPass {
    int32_t season = 0;
    int64_t day = 0;   // of every_day_exp
    int64_t wins = 0;  // victories whose crowns were given
    S2C_BattlePassSimpleInfo info = {.self_selected_hero = -1};

    static const tolvi::RecordType Type;
};
inline constexpr Kept<OwnPass> own_pass{"battle_pass"};

// Gives the crowns for victories that were counted since the last call. Returns whether there were any.
bool BringCrowns(const Asked& asked, Changes& all);
void TellCrowns(const Asked& asked);

// Whether this product of the shop is a pass.
bool IsPass(const Asked& asked, const std::string& product);
bool HasPass(const Asked& asked);
// Called when the pass is paid. Returns the goods that come with it at once.
Goods OpenPass(const Asked& asked, Changes& all, const VipShopVO& product);
Said TellOpenPass(const Asked& asked);

}  // namespace game
