/*
 * Sets up players whose heroes, hit points, buffs and relics come from the server's record of a
 * climb. The manager's InitData makes each player with a TowerTable, which answers for population
 * and relic triggers, so both managers share all code and differ only in the config behind that
 * table. CollectionsAddTrigger is a separate step that needs the relics which Construct has
 * stored.
 */
#include "battle/players/tower_players.h"

#include <algorithm>
#include <utility>

#include "base/make.h"
#include "battle/commands/soul_shop.h"
#include "battle/players/hero_info_vo.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/levels/stone_story_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

namespace {

constexpr PlayerRules tower_rules{.card = PlayerRules::Card::Skin, .tests_pad_side = true};

// The lambdas capture nothing and ask the config manager only when called. A missing row gives a
// population of 0, or the trigger -1, which CollectionsAddTrigger passes over.
template <class Manager>
constexpr TowerTable table_of{[](int32_t tower_level) {
                                  const auto* row = Manager::Instance().GetBattleExpVO(tower_level);
                                  return row ? row->population : 0;
                              },
                              [](int32_t relic) {
                                  const auto* row = Manager::Instance().GetCollectConfig(relic);
                                  return row ? row->trigger_id : -1;
                              }};

}  // namespace

void TowerPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_TowerBattlePlayerInfo& info,
                                    const TowerTable& table) {
    PlayerInGameVO::Construct({.battle_level = level,
                               .game_mode = mode,
                               .session_id = info.session_id,
                               .name = info.name,
                               .player_level = info.level,
                               .image = info.image,
                               .ornament_map = info.ornament_map,
                               .vip_privilege = SystemConfigManager::Instance().IsShowVipShopItem()});
    hp = info.hp;
    buffs = info.buffs;
    for (const auto& [relic, count] : info.collections) collections[relic] = count;
    // Must be set before SetPopulationData, which only hands this field on.
    full_population_level_limit_ = table.population(info.tower_level);
    SetPopulationData();

    hero_backpack.Clear();
    std::vector<int32_t> seats = info.battle_array.Keys();
    // The backpack follows the seat numbers, not the order in which the keys are listed: seats 5,
    // 1, 3 are added as 1, 3, 5.
    std::sort(seats.begin(), seats.end());
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    for (const int32_t seat : seats) {
        // A copy, because the id is replaced by the one for battle, and everything below must use
        // the new one.
        S2C_TowerBattleHeroInfo hero = info.battle_array.At(seat);
        hero.id = heroes.GetSpecialHeroBattleId(hero.id);
        hero_backpack.Add(hero.id);
        const SkinDataVO* skin = heroes.GetSkinData(hero.id);
        // Keyed by the original hero, so of two skins of one hero the later seat stays here, while
        // the backpack has both. Heroes without skin data share the key 0.
        hero_dict[skin ? skin->hero_original_id : 0] = hero;
    }
    StatisticsManager::Instance().InitPlayerGold(session_id, gold().ToInt());
    GrownHeroes grown_heroes;
    // Runs over hero_dict and not the seats, so there is one entry for each original hero. The map
    // is handed over whole once all are ready.
    for (const auto& [original_id, hero] : hero_dict) {
        auto grown = std::make_shared<HeroInfoVO>(hero.id, hero.max_level, hero.quality);
        grown->SetHeroAccessoriesInfo(hero.property_additions);
        grown->SetHeroSoulBaseInfo(info.hero_soul_unlock, hero.soul_info.slot_unlock);
        grown->SetHeroSoulInfo(info.hero_soul_unlock, hero.soul_info);
        grown->SetHeroTriggers(hero.element_card_triggers);
        grown_heroes[original_id] = std::move(grown);
    }
    gve_hero_map.Set(std::move(grown_heroes));
}

// The limit is fixed by the tower level in Construct; it is 0 before that and after Clear.
void TowerPlayerInGameVO::SetPopulationData() {
    SetPopulationLimit(full_population_level_limit_);
}

// The new skin takes the same place, so the order of the others holds. Nothing happens if the old
// one isn't there.
void TowerPlayerInGameVO::ChangeCardPool(int32_t remove_skin_id, int32_t new_skin_id) {
    const int32_t place = hero_backpack.IndexOf(remove_skin_id);
    if (place != -1) hero_backpack.Set(place, new_skin_id);
}

void TowerPlayerInGameVO::CollectionsAddTrigger(const TowerTable& table) {
    for (const auto& [relic, count] : collections) {
        const int32_t trigger = table.relic_trigger(relic);
        // The count doesn't matter: a relic held three times adds its trigger once. 0 is a valid
        // trigger.
        if (trigger >= 0) trigger_dispatch.AddTriggerRunTime(session_id, session_id, trigger);
    }
}

void TowerPlayerInGameVO::Clear() {
    PlayerInGameVO::Clear();
    hp = 0;
    buffs.clear();
    full_population_level_limit_ = 0;
    collections.clear();
    hero_dict.Clear();
}

void TowerPlayerInGameVO::AddTo(StateDigest& digest) const {
    PlayerInGameVO::AddTo(digest);
    // Of the fields that Construct fills here, only the hit points are added to the base digest.
    digest.Add(hp);
}

TowerPlayerInGameManager::TowerPlayerInGameManager()
    : TowerPlayerInGameManager(table_of<TowerConfigManager>) {}
TowerPlayerInGameManager::TowerPlayerInGameManager(const TowerTable& table)
    : PlayerInGameManager(tower_rules), table_(table) {}
StonePlayerInGameManager::StonePlayerInGameManager()
    : TowerPlayerInGameManager(table_of<StoneStoryConfigManager>) {}

void TowerPlayerInGameManager::InitData(int32_t battle_level, GameMode game_mode,
                                        const std::vector<S2C_TowerBattlePlayerInfo>& players) {
    is_init_ = true;
    for (const S2C_TowerBattlePlayerInfo& info : players) {
        const auto player = tolvi::Make<TowerPlayerInGameVO>(battle_level, game_mode, info, table_);
        InGameShopManager::RefreshSoulShop(*player);
        AddPlayer(player, {.session_id = info.session_id,
                           .map_skin = {.id = 1200001, .level = 0},
                           .is_blue_team = true,
                           .ornament_map = info.ornament_map,
                           .image = info.image,
                           .name = info.name});
    }
    // Once, after the whole list has been added.
    StartPlayers();
}

void TowerPlayerInGameManager::CollectionsAddTrigger() {
    ForEachPlayer([&](PlayerInGameVO& player) {
        // Players of another type are passed over.
        if (auto* climber = dynamic_cast<TowerPlayerInGameVO*>(&player))
            climber->CollectionsAddTrigger(table_);
    });
}

}  // namespace game
