#pragma once

#include "config/records/tower.h"
#include "tools/local_server/players.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

class ServerTables;

// What remains of a player's climbs: points and coins, with the rewards and the shop for them.
class TowerHome {
  public:
    TowerHome(TowerRecord& record, Player& player, const ServerTables& tables);

    Played<S2C_TowerChallengeInfo> Tell();
    Played<S2C_IntArrHolder> TakeScoreReward(const C2S_IntHolder& reward);
    Played<S2C_BoughtGoodsResult> Exchange(const C2S_TowerBuyGoods& wanted);

    bool IsOpen(int32_t difficulty) const;
    // The change of this week, by its number in rotate_buff; 0 if there is none.
    int32_t ChangeOfWeek() const;
    // Called when a climb has ended.
    void Settle(bool is_won);

    // Messages about rewards, which are sent with the answer.
    Messages messages;

  private:
    TowerRecord& record_;
    S2C_TowerChallengeInfo& home_;
    Player& player_;
    const TowerConfigVO& table_;
};

}  // namespace game
