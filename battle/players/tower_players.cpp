#include "battle/players/tower_players.h"

#include <algorithm>
#include <utility>

#include "base/make.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/hero_config_manager.h"

namespace game {

namespace {

constexpr PlayerRules tower_rules{.card = PlayerRules::Card::Skin, .tests_pad_side = true};

template <class Value>
int32_t ValueOr(const std::map<int32_t, Value>& values, int32_t key, int32_t otherwise) {
    const auto found = values.find(key);
    return found == values.end() ? otherwise : found->second;
}

}  // namespace

void TowerPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_TowerBattlePlayerInfo& info,
                                    const TowerRules& rules) {
    PlayerInGameVO::Construct({.battle_level = level,
                               .game_mode = mode,
                               .session_id = info.session_id,
                               .name = info.name,
                               .player_level = info.level,
                               .image = info.image,
                               .ornament_map = info.ornament_map});
    hp = info.hp;
    buffs = info.buffs;
    for (const auto& [relic, count] : info.collections) collections[relic] = count;
    full_population_level_limit_ = ValueOr(rules.population, info.tower_level, 0);
    SetPopulationData();

    hero_backpack.Clear();
    std::vector<int32_t> seats = info.battle_array.Keys();
    std::sort(seats.begin(), seats.end());
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    for (const int32_t seat : seats) {
        S2C_TowerBattleHeroInfo hero = info.battle_array.At(seat);
        hero.id = heroes.GetSpecialHeroBattleId(hero.id);
        hero_backpack.Add(hero.id);
        const SkinDataVO* skin = heroes.GetSkinData(hero.id);
        hero_dict[skin ? skin->hero_original_id : 0] = hero;
    }
    StatisticsManager::Instance().InitPlayerGold(session_id, gold().ToInt());
}

void TowerPlayerInGameVO::SetPopulationData() {
    int32_t free = full_population_level_limit_;
    population_limit = free;
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        const HeroDataVO* row = hero ? HeroConfigManager::Instance().GetHeroData(hero->skin_id) : nullptr;
        if (row) free -= row->population;
    }
    population = free;
}

void TowerPlayerInGameVO::CollectionsAddTrigger(const TowerRules& rules) {
    for (const auto& [relic, count] : collections) {
        const int32_t trigger = ValueOr(rules.relic_trigger, relic, -1);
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
    digest.Add(hp);
}

TowerPlayerInGameManager::TowerPlayerInGameManager() : PlayerInGameManager(tower_rules) {}

void TowerPlayerInGameManager::InitData(int32_t battle_level, GameMode game_mode,
                                        const std::vector<S2C_TowerBattlePlayerInfo>& players,
                                        TowerRules tower) {
    is_init_ = true;
    tower_ = std::move(tower);
    for (const S2C_TowerBattlePlayerInfo& info : players) {
        AddPlayer(tolvi::Make<TowerPlayerInGameVO>(battle_level, game_mode, info, tower_),
                  {.session_id = info.session_id,
                   .map_skin = {.id = 1200001, .level = 0},
                   .is_blue_team = true,
                   .ornament_map = info.ornament_map,
                   .image = info.image,
                   .name = info.name});
    }
    StartPlayers();
}

void TowerPlayerInGameManager::CollectionsAddTrigger() {
    ForEachPlayer([&](PlayerInGameVO& player) {
        if (auto* climber = dynamic_cast<TowerPlayerInGameVO*>(&player))
            climber->CollectionsAddTrigger(tower_);
    });
}

}  // namespace game
