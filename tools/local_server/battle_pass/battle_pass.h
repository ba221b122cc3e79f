#pragma once

#include <cstdint>
#include <string>

#include "net/messages/recharge.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/server_feature.h"

namespace game {

struct VipShopVO;

// The season's pass of a player. His victories bring crowns, only so many a day.
struct OwnPass {
    int32_t season = 0;
    int64_t day = 0;   // of every_day_exp
    int64_t wins = 0;  // that have brought theirs
    S2C_BattlePassSimpleInfo info = {.self_selected_hero = -1};

    static const tolvi::RecordType Type;
};
inline constexpr Kept<OwnPass> own_pass{"battle_pass"};

Messages TellPass(const Asked& asked);

// Brings the crowns of all victories that are counted by now. Answers whether there were any.
bool BringCrowns(const Asked& asked, Changes& all);
void TellCrowns(const Asked& asked);

// Whether this product of the shop is a pass, and who has one already.
bool IsPass(const Asked& asked, const std::string& product);
bool HasPass(const Asked& asked);
// It's paid for. Answers what comes with it at once.
Goods OpenPass(const Asked& asked, Changes& all, const VipShopVO& product);
Said TellOpenPass(const Asked& asked);

}  // namespace game
