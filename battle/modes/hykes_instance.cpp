#include "battle/modes/hykes_instance.h"

#include <iterator>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"

namespace game {

namespace {

// What such a perk hears of the player's heroes.
enum Hears : uint32_t { comes = 1 << 0, goes = 1 << 1, star = 1 << 2, equipment = 1 << 3 };
constexpr uint32_t hears[] = {comes,        comes,        comes, comes | star, goes | equipment,
                              comes | goes, comes | goes, 0,     comes | goes};

template <class Call>
void ForEachEvent(HykesInGameInstance::Kind kind, int32_t session_id, const Call& call) {
    const uint32_t heard = hears[static_cast<size_t>(kind) - 1];
    if (heard & comes) call(EVENT_DEFINE::HERO_IN_GROUND_CALL_BACK(session_id));
    if (heard & goes) call(EVENT_DEFINE::HERO_OUT_GROUND_CALL_BACK(session_id));
    if (heard & star) call(EVENT_DEFINE::REFRESH_HERO_STAR(session_id));
    if (heard & equipment) call(EVENT_DEFINE::REFRESH_EQUIP(session_id));
}

}  // namespace

HykesInGameInstance::HykesInGameInstance(Kind kind, int32_t session_id, int32_t hykes_id)
    : kind_(kind),
      session_id_(session_id),
      hykes_id_(hykes_id),
      hykes_caster_id_(tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES)),
      perk_(HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id)) {
    ForEachEvent(kind_, session_id_, [this](const auto& event) {
        event.Listen(engine::Bind<&HykesInGameInstance::HeroChanged>(this));
    });
    if (kind_ == Kind::Enemy) {
        EVENT_DEFINE::UPDATE_ENEMY_COUNT.Listen(engine::Bind<&HykesInGameInstance::UpdateEnemyCount>(this));
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
        if (player) enemy_count_ = GVESoldierSystem::Instance().AliveEnemyCount(player->is_blue_team);
    }
    UpdateHykesBuff();
}

HykesInGameInstance::~HykesInGameInstance() {
    ForEachEvent(kind_, session_id_, [this](const auto& event) {
        event.Ignore(engine::Bind<&HykesInGameInstance::HeroChanged>(this));
    });
    EVENT_DEFINE::UPDATE_ENEMY_COUNT.Ignore(engine::Bind<&HykesInGameInstance::UpdateEnemyCount>(this));
}

void HykesInGameInstance::UpdateEnemyCount(int32_t blue, int32_t red) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    if (!player) return;
    enemy_count_ = player->is_blue_team ? blue : red;
    need_update_ = true;
}

void HykesInGameInstance::CheckUpdate() {
    if (!need_update_) return;
    need_update_ = false;
    UpdateHykesBuff();
    EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(session_id_).Queue();
    StatisticsManager::Instance().SetHykes(session_id_, hykes_id_, buff_id_);
}

void HykesInGameInstance::UpdateHykesBuff() {
    buff_id_ = kind_ == Kind::Enemy ? BuffFor(enemy_count_) : kind_ == Kind::HeroStyle ? BuffOfStyles() : -1;
}

int32_t HykesInGameInstance::BuffFor(int32_t count) const {
    if (!perk_) return -1;
    const std::vector<int32_t>& thresholds = perk_->number;
    for (size_t place = thresholds.size(); place-- > 0;) {
        if (count >= thresholds[place]) return place < perk_->buff_id.size() ? perk_->buff_id[place] : -1;
    }
    return -1;
}

// The last of the perk's styles that has enough heroes counts.
int32_t HykesInGameInstance::BuffOfStyles() const {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    if (!player || !perk_) return -1;
    int32_t buff_id = -1;
    for (const int32_t style : perk_->args) {
        int32_t count = 0;
        for (const int32_t smid : player->heroInBattleSMID.GetReadOnlyArray()) {
            const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
            const int32_t styles = hero ? FieldOf(hero->heroConfigData, &HeroDataVO::hero_style) : 0;
            count += styles >> (style & 31) & 1;
        }
        if (const int32_t of_style = BuffFor(count); of_style != -1) buff_id = of_style;
    }
    return buff_id;
}

}  // namespace game
