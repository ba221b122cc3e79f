#include "battle/modes/challenge_groups.h"

#include <algorithm>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

namespace {

constexpr int32_t first_enemy = 60;  // frames after the purchase
constexpr int32_t levels_apart = 5;  // 1, 6, 11...
constexpr int32_t highest_level = 151;

// More enemies of some kinds come when the player has the buff.
int32_t CountOf(const ChanllengeVO& challenge, int32_t session_id) {
    constexpr TriggerBuffType more[] = {TriggerBuffType::add_gold_challenge_enemy_count,
                                        TriggerBuffType::add_alchemy_challenge_enemy_count,
                                        TriggerBuffType::add_soul_challenge_enemy_count};
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    const auto type = static_cast<uint32_t>(challenge.type);
    if (!player || type >= std::size(more)) return challenge.count;
    return challenge.count + player->GetBuffValue(more[type]).ToInt();
}

// The strongest one up to this level that there is.
const EnemyVO* FindEnemy(const ChanllengeVO& challenge, int32_t level) {
    for (level = std::min((level - 1) / levels_apart * levels_apart + 1, highest_level); level > 0;
         level -= levels_apart) {
        const EnemyVO* enemy =
            BattleConfigManager::Instance().FindEnemy(engine::Concat(challenge.enemy_id, "_", level));
        if (enemy) return enemy;
    }
    return nullptr;
}

}  // namespace

bool ChallengeGroups::SpecialEnemyMaker::no_more_enemys() const {
    return wave_enemy_index >= CountOf(*challenge, session_id);
}

void ChallengeGroups::Start() {
    EVENT_DEFINE::MAKE_SP_ENEMY_GROUP.Listen(engine::Bind<&ChallengeGroups::MakeSPEnemyGroup>(this));
}

void ChallengeGroups::MakeSPEnemyGroup(SpecialEnemyEventVO bought) {
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(bought.type);
    if (!challenge) {
        engine::LogError("no challenge of type ", bought.type);
        return;
    }
    groups_.push_back(
        {bought.session_id, bought.level, TimeUtils::GetCurrentTimeIndex() + first_enemy, challenge});
}

void ChallengeGroups::FrameUpdate(const std::function<void(const EnemyRelease&)>& release) {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    for (auto group = groups_.begin(); group != groups_.end();) {
        if (group->no_more_enemys()) {
            group = groups_.erase(group);
            continue;
        }
        if (group->make_enemy_frame == now) {
            const EnemyVO* enemy = FindEnemy(*group->challenge, group->level);
            if (enemy) {
                release({.enemy = *enemy,
                         .owner_session_id = group->session_id,
                         .index = group->wave_enemy_index});
            }
            group->make_enemy_frame += group->challenge->interval;
            ++group->wave_enemy_index;
        }
        ++group;
    }
}

void ChallengeGroups::Clear() {
    EVENT_DEFINE::MAKE_SP_ENEMY_GROUP.Ignore(engine::Bind<&ChallengeGroups::MakeSPEnemyGroup>(this));
    groups_.clear();
}

void ChallengeGroups::AddTo(StateDigest& digest) const {
    for (const SpecialEnemyMaker& group : groups_) {
        digest.AddAll(group.session_id, group.level, group.challenge->enemy_id, group.make_enemy_frame,
                      group.wave_enemy_index);
    }
}

}  // namespace game
