#include "battle/modes/game_mechanics.h"

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/frozen_hero.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_maker.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/lookup.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;
using tolvi::FakeRandom;

namespace {

tolvi::FixedArray<int32_t> Everybody() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return players ? players->player_session_ids.GetReadOnlyArray() : tolvi::FixedArray<int32_t>();
}

// Things on the map are enemies who neither walk nor bring anything.
struct Thing {
    std::string_view enemy_id;
    int32_t session_id;
    int32_t frames;  // that it stays
    int32_t hp;
    FixedVec3 pos;
    Fixed dist;
};
int32_t Make(const Thing& thing) {
    const int32_t smid =
        tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_GAME_MECHANICS);
    const EnemyVO* enemy = BattleConfigManager::Instance().GetEnemyDataByID(thing.enemy_id);
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (enemy) {
        InstantiateEcsManager::Instance().InstantiateVirtualEnemy({.config = enemy,
                                                                   .owner_session_id = thing.session_id,
                                                                   .init_frame = now,
                                                                   .start_pos = thing.pos,
                                                                   .dist = thing.dist,
                                                                   .total_hp = thing.hp,
                                                                   .smid = smid,
                                                                   .last_frame = now + thing.frames});
    }
    return smid;
}

// As long as nobody has broken it.
void ShowThing(int32_t smid, const std::string& effect, const std::string& at_the_end, FixedVec3 pos) {
    ShowWhile([smid] { return ECSDataManager::Instance().soliderConfigDataDict.ContainsKey(smid); },
              [smid, effect, at_the_end, pos] {
                  EVENT_DEFINE::EFFECT_FREEZE_TARGET_VIRTUAL_ENEMY.Queue(smid, effect, at_the_end, pos);
              });
}

// One for each player, on the way of his enemies. What it does is up to its triggers.
void PutOnTheWay(std::string_view enemy_id, int32_t frames, int32_t hp, const MechanicsPlace& place) {
    const MapPaths& paths = GVESoldierSystem::Instance().Paths();
    const WaveMaker* waves = WaveMaker::Of(place.game_mode);
    for (const int32_t session_id : Everybody()) {
        const Fixed dist = FakeRandom::Range(place.min, place.max);
        const MakeEnemyDoorData* door = waves ? waves->GetDoorData(session_id, place.door_index) : nullptr;
        if (!door) continue;
        const int32_t once = paths.GetCustomPathKey(door->oncePath_name);
        const auto loops = static_cast<int32_t>(door->loopPaths_names.size());
        const int32_t loop =
            loops == 0 ? -1 : paths.GetCustomPathKey(ItemAt(door->loopPaths_names, 1 % loops));
        const FixedVec3 pos = paths.GetMapPathPoint(once, loop, paths.IsDistInLoop(once, dist), dist);
        ShowThing(Make({enemy_id, session_id, frames, hp, pos, dist}), IceEffect("chixu"), "empty", pos);
    }
}

void Freeze(const BasicHero& hero, const std::string& enemy_config_id, int32_t frames, int32_t hp) {
    const FixedVec3 pos = hero.hero_pos;
    const int32_t ice = Make({enemy_config_id, hero.player_session_id, frames, hp, pos, 0});
    EVENT_DEFINE::ENEMY_FREEZE_HERO_CALL_BACK(hero.SMID()).Raise(ice);
    ShowIce("chuxian", pos, 1);
    ShowThing(ice, IceEffect("chixu"), IceEffect("xiaoshi"), pos);
}

}  // namespace

void GameMechanicsFreezeHeroManager::SetRandomHero(int32_t freeze_time, int32_t freeze_hp, int32_t count,
                                                   const std::string& enemy_config_id) {
    for (const int32_t session_id : Everybody()) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
        if (!player) continue;
        const auto field = player->heroInBattleSMID.GetReadOnlyArray();
        std::vector<int32_t> heroes(field.begin(), field.end());
        if (count < field.Count()) heroes = FakeRandom::NoRepeatRandom(std::max(count, 0), heroes);
        for (const int32_t smid : heroes) {
            const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            if (hero) Freeze(*hero, enemy_config_id, freeze_time, freeze_hp);
        }
    }
}

void GameMechanicsTransferDoorManager::InstantiateDoor(int32_t duration_time, int32_t freeze_hp,
                                                       const MechanicsPlace& place) {
    PutOnTheWay("virtual_enemy_door", duration_time, freeze_hp, place);
}

void GameMechanicsTransferDoorManager::InstantiateBurrow(int32_t duration_time, int32_t freeze_hp,
                                                         const MechanicsPlace& place) {
    PutOnTheWay("virtual_enemy_tunnel", duration_time, freeze_hp, place);
}

void GameMechanicsCureTrapManager::Instantiate(int32_t duration_time, int32_t freeze_hp,
                                               const MechanicsPlace& place) {
    PutOnTheWay("virtual_enemy_heal", duration_time, freeze_hp, place);
}

void GameMechanicsInstantiateEnemyManager::InstantiateEnemy(const std::string& enemy_id,
                                                            const MechanicsPlace& place) {
    const WaveMaker* waves = WaveMaker::Of(place.game_mode);
    GVESoldierSystem& soldiers = GVESoldierSystem::Instance();
    for (const int32_t session_id : Everybody()) {
        const Fixed dist = FakeRandom::Range(place.min, place.max);
        const MakeEnemyDoorData* door = waves ? waves->GetDoorData(session_id, place.door_index) : nullptr;
        if (!door) continue;
        const bool is_loop =
            soldiers.Paths().IsDistInLoop(soldiers.Paths().GetCustomPathKey(door->oncePath_name), dist);
        soldiers.SummonEnemyNode(session_id, enemy_id, place.door_index, dist, is_loop, -1, "empty");
    }
}

}  // namespace game

INSTANCE(game::GameMechanicsCureTrapManager)
INSTANCE(game::GameMechanicsFreezeHeroManager)
INSTANCE(game::GameMechanicsInstantiateEnemyManager)
INSTANCE(game::GameMechanicsTransferDoorManager)
