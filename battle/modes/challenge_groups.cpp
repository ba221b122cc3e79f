#include "battle/modes/challenge_groups.h"

#include <algorithm>
#include <utility>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

using engine::Bind;

namespace {

constexpr const tolvi::Event<SpecialEnemyEventVO>* purchases[] = {&EVENT_DEFINE::MAKE_SP_ENEMY_GROUP,
                                                                  &EVENT_DEFINE::ENDLESS_MAKE_SP_ENEMY_GROUP};

constexpr int32_t first_enemy = 60;  // frames after the purchase
constexpr int32_t levels_apart = 5;  // 1, 6, 11...

// More enemies of some kinds come when the player has the buff.
int32_t CountWithBuffs(const ChanllengeVO& challenge, int32_t session_id) {
    constexpr TriggerBuffType more[] = {TriggerBuffType::add_gold_challenge_enemy_count,
                                        TriggerBuffType::add_alchemy_challenge_enemy_count,
                                        TriggerBuffType::add_soul_challenge_enemy_count};
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    const auto type = static_cast<uint32_t>(challenge.type);
    if (!player || type >= std::size(more)) return challenge.count;
    return challenge.count + player->GetBuffValue(more[type]).ToInt();
}

// The strongest one up to this level that there is.
const EnemyVO* FindEnemy(const ChanllengeVO& challenge, int32_t level, int32_t highest_level) {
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
    return wave_enemy_index >= CountWithBuffs(*challenge, session_id) + enemy_extra_count;
}

int32_t ChallengeGroups::CountOf(int32_t type, int32_t session_id) {
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(type);
    return challenge ? CountWithBuffs(*challenge, session_id) : 0;
}

void ChallengeGroups::Start(Release release, bool has_super_enemies, int32_t highest_level) {
    release_ = std::move(release);
    has_super_enemies_ = has_super_enemies;
    highest_level_ = highest_level;
}

void ChallengeGroups::HearPurchases() {
    for (const auto* bought : purchases) bought->Listen(Bind<&ChallengeGroups::MakeSPEnemyGroup>(this));
}

void ChallengeGroups::MakeSPEnemyGroup(SpecialEnemyEventVO bought) {
    const ChanllengeVO* challenge = BattleConfigManager::Instance().GetChanllengeConfigVO(bought.type);
    if (!challenge) {
        engine::LogError("no challenge of type ", bought.type);
        return;
    }
    groups_.push_back(std::make_shared<SpecialEnemyMaker>(
        SpecialEnemyMaker{bought.session_id, bought.level,
                          first_frame_ == -1 ? TimeUtils::GetCurrentTimeIndex() + first_enemy : first_frame_,
                          challenge, bought.enemy_extra_count}));
}

void ChallengeGroups::FrameUpdate() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    groups_.remove_if([](const Group& group) { return group->no_more_enemys(); });
    for (const Group& group : groups_) {
        if (group->make_enemy_frame != now) continue;
        const EnemyVO* enemy = FindEnemy(*group->challenge, group->level, highest_level_);
        if (enemy) {
            release_({.enemy = *enemy,
                      .owner_session_id = group->session_id,
                      .index = group->wave_enemy_index,
                      .challenge_level = group->level});
        }
        group->make_enemy_frame += group->challenge->interval;
        ++group->wave_enemy_index;
        if (enemy && MakeSuperEnemy(group, *enemy)) group->make_enemy_frame += group->challenge->interval;
    }
}

bool ChallengeGroups::MakeSuperEnemy(const Group& group, const EnemyVO& enemy) const {
    constexpr int32_t with_equipment = 3;  // type
    constexpr int32_t behind = 150;        // frames
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(group->session_id);
    const bool comes = has_super_enemies_ && group->challenge->type == with_equipment && player &&
                       player->IsInBuffChance(TriggerBuffType::equip_challenge_make_super_enemy);
    if (!comes) return false;
    const EnemyVO* super_enemy =
        BattleConfigManager::Instance().FindEnemy(engine::Concat(enemy.id, "_super"));
    if (!super_enemy) return true;
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + behind, [this, group,
                                                                                        super_enemy] {
        if (!release_) return;
        release_(
            {.enemy = *super_enemy, .owner_session_id = group->session_id, .index = group->wave_enemy_index});
    });
    return true;
}

void ChallengeGroups::Clear() {
    for (const auto* bought : purchases) bought->Ignore(Bind<&ChallengeGroups::MakeSPEnemyGroup>(this));
    groups_.clear();
    release_ = nullptr;
    first_frame_ = -1;
}

void ChallengeGroups::AddTo(StateDigest& digest) const {
    for (const Group& group : groups_) {
        digest.AddAll(group->session_id, group->level, group->challenge->enemy_id, group->make_enemy_frame,
                      group->wave_enemy_index, group->enemy_extra_count);
    }
    digest.Add(first_frame_);
}

}  // namespace game
