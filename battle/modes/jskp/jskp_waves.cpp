#include "battle/modes/jskp/jskp_waves.h"

#include <algorithm>
#include <utility>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/draws.h"
#include "battle/loop/time_utils.h"
#include "config/managers/battles/battle_config_managers.h"

namespace game {

namespace {

constexpr int32_t first_enemy = 2;  // frames after its group has its turn

}  // namespace

void JSKPMakeEnemyManager::Init(const BattleStart& start) {
    ModeWaves::Init(start);
    const JSKPBattleConfigManager& table = JSKPBattleConfigManager::Instance();
    for (int32_t lane = 0; lane < table.GetMakeEnemyDoorLength(start.battle_level); ++lane) {
        lanes_.push_back({.doors = table.GetDoors(start.battle_level, lane)});
    }
    PublishWaiting();
    EVENT_DEFINE::JSKP_MAKE_SP_ENEMY_GROUP.Listen(
        engine::Bind<&JSKPMakeEnemyManager::MakeSPEnemyGroup>(this));
}

void JSKPMakeEnemyManager::MakeSPEnemyGroup(int32_t session_id, const std::string& enemy_id,
                                            int32_t door_index) {
    const bool has_room = door_index >= 0 && door_index < static_cast<int32_t>(lanes_.size()) &&
                          !lanes_[static_cast<size_t>(door_index)].next;
    const JSKPEnemyBattleVO* monster = JSKPBattleConfigManager::Instance().GetBattleEnemyVO(enemy_id);
    if (!has_room || !monster) return;
    lanes_[static_cast<size_t>(door_index)].next = {
        .session_id = session_id,
        .enemy_id = enemy_id,
        .count = monster->count,
        .interval = monster->interval,
        .make_enemy_frame = TimeUtils::GetCurrentTimeIndex() + first_enemy};
    PublishWaiting();
}

void JSKPMakeEnemyManager::FrameUpdate() {
    ModeWaves::FrameUpdate();
    for (Lane& lane : lanes_) Update(lane);
}

void JSKPMakeEnemyManager::Update(Lane& lane) {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (!lane.current) {
        if (!lane.next) return;
        lane.current = std::exchange(lane.next, std::nullopt);
        lane.current->make_enemy_frame = std::max(lane.current->make_enemy_frame, now + first_enemy);
        return PublishWaiting();
    }
    JskpSpecialEnemyMaker& group = *lane.current;
    if (group.wave_enemy_index >= group.count) {
        lane.current.reset();
        return;
    }
    if (group.make_enemy_frame != now) return;
    const int32_t* door = DrawOne(lane.doors);
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(group.enemy_id);
    if (door && enemy) {
        MakeNormalEnemy({.enemy = *enemy,
                         .owner_session_id = group.session_id,
                         .door_index = *door,
                         .wave_group_count = group.count});
    }
    group.make_enemy_frame += group.interval;
    ++group.wave_enemy_index;
}

void JSKPMakeEnemyManager::PublishWaiting() {
    std::vector<std::string> waiting;
    for (const Lane& lane : lanes_) waiting.push_back(lane.next ? lane.next->enemy_id : "");
    waiting_enemies.Set(std::move(waiting));
}

void JSKPMakeEnemyManager::Clear() {
    ModeWaves::Clear();
    EVENT_DEFINE::JSKP_MAKE_SP_ENEMY_GROUP.Ignore(
        engine::Bind<&JSKPMakeEnemyManager::MakeSPEnemyGroup>(this));
    lanes_.clear();
    PublishWaiting();
}

void JSKPMakeEnemyManager::AddTo(StateDigest& digest) const {
    ModeWaves::AddTo(digest);
    for (const Lane& lane : lanes_) {
        for (const std::optional<JskpSpecialEnemyMaker>& group : {lane.current, lane.next}) {
            if (!group) continue;
            digest.AddAll(group->session_id, group->enemy_id, group->count, group->interval,
                          group->make_enemy_frame, group->wave_enemy_index);
        }
    }
}

}  // namespace game

INSTANCE(game::JSKPMakeEnemyManager)
