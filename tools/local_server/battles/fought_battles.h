#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "net/messages/battle_records.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/recharge/daily_purchases.h"
#include "tools/local_server/server_feature.h"

namespace game {

class Lesson;

// Answers a report of how a battle has ended as On does, but all that follows from it is saved together: its
// reward, what it has cost, and its entry in the log. In rooms the answer reads the frames that the server
// has counted, and nothing that nobody can have reached by then.
Messages AnswerEnd(const Asked& asked, Messages (*answer)(const Asked& asked));
template <auto request, auto answer>
constexpr ServerAnswer OnEnd() {
    return {request.id, Who::Players, [](const Asked& asked) {
                return AnswerEnd(asked,
                                 [](const Asked& seen) { return detail::Answer<answer>(seen, request); });
            }};
}

// ---- each battle has an id, so that it's only rewarded once

// What a client says of a battle that is over before it begins here: its level, and when it was begun, in ms.
struct PlayedBattle {
    int32_t level = 0;
    int64_t start_time = 0;  // 0: unknown
};
// Returns the id of a new battle. `level` is only set for battles that open the next level of the prologue.
// For one that was played the client asks again when the answer is lost: the same one keeps its id.
std::string BeginBattle(const Asked& asked, int32_t level = 0, const PlayedBattle& played = {});
// Gives a player a part in the battle that somebody else has begun, so that he is rewarded, too.
void TakePart(const Asked& asked, const std::string& uid, int32_t level = 0);
// Whether the player has begun this battle. Only his latest ones are remembered.
bool HasBegun(const Asked& asked, const std::string& uid);

struct Prize {
    int64_t experience, silver;
};
Goods GoodsOf(const Prize& prize);
struct Settled {
    bool is_won = false;
    bool is_new = false;                       // false if he was paid before
    Goods goods;                               // rewards of this battle
    std::vector<S2C_HeroLevelUpInfo> learned;  // by the heroes who fought, besides
    S2C_UserReward more;                       // besides, under names of its own
    int64_t time_away = 0;                     // rest of the time offline that still counts, in ms
    int32_t week_times = 0;                    // victories in levels of the week so far
    Messages messages;
};
// Gives the reward for a victory the first time that the battle is reported. Battles that never began count
// as lost.
Settled Settle(const Asked& asked, const std::string& uid, bool is_won, const Goods& prize);
Settled Settle(const Asked& asked, const std::string& uid, bool is_won, const Prize& prize);
// Does the same with a function that works out the reward, from the level with which the battle began and
// whether it's the first victory there.
using PrizeOfLevel = std::function<Goods(int32_t level, bool is_first)>;
Settled SettleLevel(const Asked& asked, const std::string& uid, bool is_won, const PrizeOfLevel& prize);

// For who saves more with the reward: `settle` calls one of the next two within its change.
Settled SettleWith(const Asked& asked, const std::string& uid,
                   const std::function<Settled(Changes& all)>& settle);
Settled Settle(const Asked& asked, Changes& all, const std::string& uid, bool is_won, const Goods& prize);
// In a level the first victory brings more, and a defeat may bring something, too. Heroes learn there.
struct GoodsOfLevel {
    Goods each, first, defeat;
};
Settled SettleLevel(const Asked& asked, Changes& all, const std::string& uid, bool is_won,
                    const GoodsOfLevel& level, const Lesson& lesson);
// A victory without a battle, in a level that the player sweeps.
Settled SettleSwept(const Asked& asked, Changes& all, const Goods& prize);

// For modes whose result names the goods to the player: he isn't told of them a second time.
Settled ToldByResult(Settled settled);

// Does the same for modes that only reward a number of victories a day. `paid` counts them.
Settled SettleDaily(const Asked& asked, const std::string& uid, bool is_won, const Goods& prize,
                    const Kept<Purchases>& paid, int32_t most);

// Sets the weekly limits back when a new week has begun, and tells the player.
Messages TellOfNewWeek(const Asked& asked);

// The result message for battles in which others can fight at the player's side.
S2C_GVEBattleResult ReportOf(const Asked& asked, const Settled& settled, const std::string& uid,
                             int32_t wave_index);

}  // namespace game
