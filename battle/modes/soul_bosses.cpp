#include "battle/modes/soul_bosses.h"

#include <algorithm>
#include <vector>

#include "base/fake_random.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

// The row of the player's seat; that of the first one for somebody without a seat.
engine::FixedVec3 PlaceOf(int32_t session_id, std::vector<std::vector<engine::Fixed>> BattleConfigVO::*rows) {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto found = std::find(sites.begin(), sites.end(), session_id);
    const size_t seat = found == sites.end() ? 0 : static_cast<size_t>(found - sites.begin());
    const std::vector<engine::Fixed> row =
        ItemAt(FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), rows), seat);
    return {ItemAt(row, 0), ItemAt(row, 1), ItemAt(row, 2)};
}

}  // namespace

engine::FixedVec3 GetSoulBossBirth(int32_t session_id) {
    return PlaceOf(session_id, &BattleConfigVO::soul_boss_birth_pos);
}

engine::FixedVec3 GetSoulBossDir(int32_t session_id) {
    return PlaceOf(session_id, &BattleConfigVO::soul_boss_birth_dir);
}

std::optional<int32_t> SoulStateBehaviorData::GetSummonStateTime(int32_t frame) const {
    const auto state = summon_states.find(frame);
    return state == summon_states.end() ? std::nullopt : std::optional(state->second.state_time);
}

std::optional<int32_t> SoulStateBehaviorData::GetWaveStateTime(int32_t frame) const {
    const auto state = summon_states.find(frame);
    return state == summon_states.end() ? std::nullopt : std::optional(state->second.wave);
}

void SoulStateBehaviorData::RandomBossArray(int32_t boss_types) {
    std::vector<int32_t> bag;
    for (int32_t type = 0; type < boss_types; ++type) bag.push_back(type);
    for (int32_t& boss : next_boss_id_pool_) {
        if (bag.empty()) return;
        const auto drawn = bag.begin() + tolvi::FakeRandom::Range(0, static_cast<int32_t>(bag.size()));
        boss = *drawn;
        bag.erase(drawn);
        if (!bag.empty()) continue;
        for (int32_t type = 0; type < boss_types; ++type) {
            if (type != boss) bag.push_back(type);
        }
    }
}

int32_t SoulStateBehaviorData::GetBossType(int32_t index) const {
    return index < 0 ? 0 : next_boss_id_pool_[static_cast<size_t>(index % BOSS_ID_POOL)];
}

void SoulStateBehaviorData::Clear() {
    summon_action_frames.clear();
    summon_states.clear();
    to_battle_pos_frames.clear();
    next_boss_id_pool_ = {};
}

void SoulStateBehaviorData::AddTo(StateDigest& digest) const {
    digest.AddList(next_boss_id_pool_);
    digest.AddList(summon_action_frames);
    for (const auto& [frame, state] : summon_states) digest.AddAll(frame, state.state_time, state.wave);
    digest.AddList(to_battle_pos_frames);
}

}  // namespace game

INSTANCE(game::SoulStateBehaviorData)
