#include "battle/combat/buffs/buff_watch_manager_v2.h"

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/core/text.h"

namespace game {

using engine::Bind;

BuffWatcherV2::BuffWatcherV2(const AddRangeBuffVO& buff)
    : smid_(tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_BUFF_MANAGER)),
      buff_(buff) {
    buff_.range = engine::Abs(buff.range);
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    is_blue_team_ = players && players->IsBuleTeam(buff.player_session_id);
    if (buff.skill_target_is_hero) {
        WatchHeroes();
    } else {
        WatchEnemies();
    }
}

void BuffWatcherV2::WatchHeroes() {
    if (const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(buff_.player_session_id)) {
        for (const int32_t smid : player->heroInBattleSMID.GetReadOnlyArray()) {
            HeroInBattleGround(BasicHeroManager::Instance().GetHero(smid).Get());
        }
    }
    EVENT_DEFINE::HERO_IN_GROUND_CALL_BACK(buff_.player_session_id)
        .Listen(Bind<&BuffWatcherV2::HeroInBattleGround>(this));
    EVENT_DEFINE::HERO_OUT_GROUND_CALL_BACK(buff_.player_session_id)
        .Listen(Bind<&BuffWatcherV2::HeroOutBattleGround>(this));
}

void BuffWatcherV2::WatchEnemies() {
    EVENT_DEFINE::ON_COLLISION_BUFF(smid_).Listen(Bind<&BuffWatcherV2::OnCollision>(this));
    EVENT_DEFINE::ON_SEPARATION_BUFF(smid_).Listen(Bind<&BuffWatcherV2::OnSeparation>(this));
    MutltPhyicsManager::Instance().CreatorCircleBody(
        buff_.range, buff_.pos, {smid_, CustomUserData::TYPE_BUFF_MANAGER, is_blue_team_}, false);
}

void BuffWatcherV2::Clear() {
    if (buff_.skill_target_is_hero) {
        EVENT_DEFINE::HERO_IN_GROUND_CALL_BACK(buff_.player_session_id)
            .Ignore(Bind<&BuffWatcherV2::HeroInBattleGround>(this));
        EVENT_DEFINE::HERO_OUT_GROUND_CALL_BACK(buff_.player_session_id)
            .Ignore(Bind<&BuffWatcherV2::HeroOutBattleGround>(this));
    } else {
        EVENT_DEFINE::ON_COLLISION_BUFF(smid_).Ignore(Bind<&BuffWatcherV2::OnCollision>(this));
        EVENT_DEFINE::ON_SEPARATION_BUFF(smid_).Ignore(Bind<&BuffWatcherV2::OnSeparation>(this));
        MutltPhyicsManager::Instance().RemoveBody(smid_, is_blue_team_);
    }
    BuffManagerV2::Instance().RemoveBuff(smid_);
}

void BuffWatcherV2::HeroInBattleGround(engine::Ref<BasicHero> hero) {
    if (hero && buff_.IsInRange(hero->hero_2dpos())) OnCollision(hero->SMID());
}

void BuffWatcherV2::HeroOutBattleGround(engine::Ref<BasicHero> hero) {
    if (hero) OnSeparation(hero->SMID());
}

void BuffWatcherV2::OnCollision(int32_t target_smid) {
    BuffManagerV2::Instance().AddBuff(buff_.BuffFor(smid_, target_smid));
}

void BuffWatcherV2::OnSeparation(int32_t target_smid) {
    BuffManagerV2::Instance().RemoveBuff(smid_, target_smid);
}

void BuffWatchManagerV2::AddRangeBuff(const AddRangeBuffVO& buff) {
    auto watcher = std::make_unique<BuffWatcherV2>(buff);
    const int32_t smid = watcher->SMID();
    buff_caster_combat_buff_watch_[buff.source_id].insert(smid);
    buff_watcher_dict_[smid] = std::move(watcher);
}

void BuffWatchManagerV2::RemoveRangeBuff(int32_t source_id) {
    const auto watchers = buff_caster_combat_buff_watch_.extract(source_id);
    if (!watchers) return;
    for (const int32_t smid : watchers.mapped()) {
        if (const auto watcher = buff_watcher_dict_.extract(smid)) watcher.mapped()->Clear();
    }
}

void BuffWatchManagerV2::Clear() {
    for (const auto& [smid, watcher] : buff_watcher_dict_) watcher->Clear();
    buff_watcher_dict_.clear();
    buff_caster_combat_buff_watch_.clear();
}

void BuffWatchManagerV2::AddTo(StateDigest& digest) const {
    for (const auto& [caster, watchers] : buff_caster_combat_buff_watch_) {
        digest.Add(caster);
        digest.AddList(watchers);
    }
}

}  // namespace game
