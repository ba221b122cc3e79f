#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "battle/units/unit_records.h"
#include "engine/math/big_int.h"

namespace game {

// Gold bosses pay their players for the damage that they took. All of a group are paid together, shortly
// after the last one of them has gone.
class GoldBossRewards {
  public:
    void GoodBossDead(const EnemyConfigComponent& boss, const HpComponentData& health);
    void CheckGoodBossSendReward();
    void Clear();

  private:
    struct GoodBossValue {
        std::string boss_config_id;  // of the first one
        engine::BigInt damage;
        int32_t dead_bosses = 0;
    };

    std::map<int32_t, GoodBossValue> rewards_;  // by session id of the player on whose side they walked
    int32_t pay_frame_ = 0;                     // 0 not yet
};

}  // namespace game
