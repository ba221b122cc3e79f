/*
 * Gathers effects that enemies have on heroes and on each other, and carries them out in the order
 * in which they came. Each Add method stores a function with its arguments, and FrameUpdate runs
 * and then empties the queue. The functions look up soldiers, players and heroes by id only when
 * they run, so whoever has gone by then is left out. Heroes are reached through events, while
 * healing writes the health record directly.
 */
#include "battle/combat/soldiers/soldier_commonds.h"

#include <algorithm>

#include "base/fake_random.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/frozen_hero.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/guard.h"

namespace game {

using engine::BigInt;
using engine::Fixed;
using engine::Shared;

namespace {

template <class Heroes, class Call>
void ForEachHero(const Heroes& heroes, const Call& call) {
    for (const int32_t smid : heroes) {
        if (const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid)) call(*hero);
    }
}

// Different heroes of the player; all of them when there are fewer.
std::vector<int32_t> RandomHeroNum(int32_t session_id, int32_t min, int32_t max) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    // Leaves before Range is called, so a player without heroes uses up no random number.
    if (!player || player->heroInBattleSMID.Count() == 0) return {};
    const auto heroes = player->heroInBattleSMID.GetReadOnlyArray();
    const int32_t wanted = tolvi::FakeRandom::Range(min, max + 1);
    // With three heroes, a wish for five takes all three, and a negative one takes none.
    return tolvi::FakeRandom::NoRepeatRandom(std::clamp(wanted, 0, heroes.Count()), heroes);
}

}  // namespace

void SoldierCommonds::AddAbsorbHeroMpCommond(int32_t soldier_id, int32_t session_id, int32_t percent) {
    queue_.push_back({&AbsorbMp, soldier_id, session_id, percent});
}

void SoldierCommonds::AddRandomFreezeHeroCommond(int32_t session_id, int32_t freeze_time, int32_t min,
                                                 int32_t max) {
    // No soldier is noted, so this takes effect even if the enemy that caused it has gone.
    // AbsorbMp, in contrast, needs its soldier.
    queue_.push_back({&FreezeHeroes, -1, session_id, freeze_time, min, max});
}

void SoldierCommonds::AddRandomSilenceHeroCommond(int32_t session_id, int32_t silence_time, int32_t min,
                                                  int32_t max) {
    queue_.push_back({&SilenceHeroes, -1, session_id, silence_time, min, max});
}

void SoldierCommonds::AddSoldierHpCommond(int32_t target_smid, int32_t percent) {
    queue_.push_back({&AddHp, target_smid, -1, percent});
}

// One may cause another, which follows at once.
void SoldierCommonds::FrameUpdate() {
    // By index, with the size read anew each round, because a running commond may add to the
    // queue. For the same reason it is copied first: growing the vector would leave a reference
    // dangling.
    for (size_t i = 0; i < queue_.size(); ++i) {
        const Commond commond = queue_[i];
        engine::Guard("enemy commond", [&] { commond.run(commond); });
    }
    queue_.clear();
}

void SoldierCommonds::AbsorbMp(const Commond& commond) {
    constexpr int32_t flight = 4;  // frames of the ray
    const UnitTransform* soldier =
        ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(commond.soldier_smid);
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(commond.session_id);
    // The ray starts at the soldier, so without its transform no mp is taken either.
    if (!soldier || !player) return;
    const Fixed part = commond.value * Fixed::Of("0.01");
    ForEachHero(player->heroInBattleSMID.GetReadOnlyArray(), [&](const BasicHero& hero) {
        // The mp goes when the ray arrives: caused in frame 100, it is taken in 104. Id and part
        // are captured by value, since the hero reference does not outlast this call.
        DelayFrameManager::Instance().AddAction(
            TimeUtils::GetCurrentTimeIndex() + flight,
            [smid = hero.SMID(), part] { EVENT_DEFINE::ENEMY_AB_MP_HERO_CALL_BACK(smid).Raise(part); });
        // Only the ray depends on this setting; the loss of mp is already planned above.
        if (!BattleSettingManager::Instance().GetIsHasEffect()) return;
        ShowLive(EVENT_DEFINE::PLAY_LASER_EFFECT, "fx/enemy/xilan_jiguang/xilan_jiguang.prefab",
                 soldier->Position.Get(), hero.hero_pos.Get());
    });
}

void SoldierCommonds::FreezeHeroes(const Commond& commond) {
    ForEachHero(RandomHeroNum(commond.session_id, commond.min, commond.max),
                [&](const BasicHero& hero) { FreezeHero(hero, commond.value); });
}

void SoldierCommonds::SilenceHeroes(const Commond& commond) {
    ForEachHero(RandomHeroNum(commond.session_id, commond.min, commond.max), [&](const BasicHero& hero) {
        EVENT_DEFINE::EVENT_SILENCE_HERO_CALL_BACK(hero.SMID()).Raise(commond.value);
    });
}

void SoldierCommonds::AddHp(const Commond& commond) {
    HpComponentData* health =
        ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(commond.soldier_smid);
    if (!health) return;
    const BigInt total_hp = health->total_hp;
    // Never above the full health: of 1000, ten percent are 100, so 850 becomes 950, but 950
    // becomes 1000.
    health->hp = std::min(health->hp + total_hp / 100 * commond.value, total_hp);
}

void SoldierCommonds::AddTo(StateDigest& digest) const {
    // Covers only what is still waiting; right after FrameUpdate there is nothing to add.
    for (const Commond& commond : queue_) {
        digest.AddAll(commond.soldier_smid, commond.session_id, commond.value);
    }
}

}  // namespace game
