#include "battle/combat/soldiers/soldier_system.h"

#include <utility>

#include "battle/triggers/trigger_game_manager.h"

namespace game {

void SoldierSystem::Init(const BattleStart& start) {
    Clear();
    start_ = start;
    init_finish_ = true;
}

void SoldierSystem::AddSoilder(int32_t smid) {
    if (!init_finish_) return;
    add_solider_list_.push_back(smid);
    TriggerGameManager::Instance().AddSourceDB(smid);
}

void SoldierSystem::BeginFrame() {
    for (auto& [owner, count] : player_enemey_count_) count = 0;
    solid_list_.AddRange(std::exchange(add_solider_list_, {}));
}

void SoldierSystem::ForgetDead() {
    if (remove_solider_list_.empty()) return;
    engine::PoolVector<int32_t> living;
    for (const int32_t smid : solid_list_.GetReadOnlyArray()) {
        if (!remove_solider_list_.contains(smid)) living.push_back(smid);
    }
    solid_list_.Clear();
    solid_list_.AddRange(living);
    remove_solider_list_.clear();
}

void SoldierSystem::Clear() {
    init_finish_ = false;
    solid_list_.Clear();
    add_solider_list_.clear();
    remove_solider_list_.clear();
    player_enemey_count_.clear();
}

void SoldierSystem::AddTo(StateDigest& digest) const {
    digest.AddList(solid_list_.GetReadOnlyArray());
    digest.AddList(add_solider_list_);
}

}  // namespace game
