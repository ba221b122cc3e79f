#include "battle/combat/soldiers/gold_boss_rewards.h"

#include <utility>

#include "battle/commands/kill_rewards.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"

namespace game {

namespace {

constexpr int32_t pay_delay = 10;  // frames

}  // namespace

void GoldBossRewards::GoodBossDead(const EnemyConfigComponent& boss, const HpComponentData& health) {
    GoodBossValue& reward = rewards_[boss.owner_smid];
    if (reward.boss_config_id.empty()) reward.boss_config_id = boss.config->config_id;
    reward.damage += health.total_hp.Get() - health.hp.Get();
    if (++reward.dead_bosses >= boss.wave_group_count && pay_frame_ == 0) {
        pay_frame_ = TimeUtils::GetCurrentTimeIndex() + pay_delay;
    }
}

void GoldBossRewards::CheckGoodBossSendReward() {
    if (pay_frame_ == 0 || TimeUtils::GetCurrentTimeIndex() != pay_frame_) return;
    pay_frame_ = 0;
    const std::map<int32_t, GoodBossValue> rewards = std::exchange(rewards_, {});
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return;
    const auto sessions = players->player_session_ids.GetReadOnlyArray();
    for (int32_t place = 0; place < sessions.Count(); ++place) {
        const auto reward = rewards.find(sessions[place]);
        if (reward == rewards.end()) continue;
        InGameShopManager::AddGoldBossRes(sessions[place], reward->second.boss_config_id,
                                          reward->second.damage, place);
    }
}

void GoldBossRewards::Clear() {
    rewards_.clear();
    pay_frame_ = 0;
}

}  // namespace game
