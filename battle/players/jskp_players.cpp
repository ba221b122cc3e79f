#include "battle/players/jskp_players.h"

#include <algorithm>
#include <utility>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/draws.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/players/player_events.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/text.h"

namespace game {

namespace {

constexpr PlayerRules jskp_rules{
    .refreshes_soul_shop = true, .updates_soul = true, .tests_condition = true, .has_pets = true};

constexpr int32_t highest_colour = 2;  // of monsters

}  // namespace

void JSKPPlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player,
                                   const std::vector<std::string>& sent_monsters) {
    PlayerInGameVO::Construct(FullStartOf(level, mode, player));
    SetGold(FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::gold));
    same_hero_can_battle_count = 1;
    StatisticsManager::Instance().InitPlayerGold(session_id, gold().ToInt());
    AddAllHerosToBackpack(player);
    make_enemy_current_time_index_ = JSKPBattleConfigManager::Instance().GetMakeEnemyInterval(level, 0);
    monsters = sent_monsters;
}

const JSKPPhaseVO* JSKPPlayerInGameVO::Phase(int32_t phase_index) const {
    return JSKPBattleConfigManager::Instance().GetPhaseVO(battle_level, phase_index);
}

int32_t JSKPPlayerInGameVO::FullPopulationLevelLimit() {
    return FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::population_limit);
}

bool JSKPPlayerInGameVO::AddToHeroBackpack(int32_t skin_id) {
    if (!HandPlayerInGameVO::AddToHeroBackpack(skin_id)) hero_backpack.Add(skin_id);
    return true;
}

void JSKPPlayerInGameVO::UpdateSoul() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (now <= can_add_soul_time) return;
    can_add_soul_time = now + soul_interval;
    const int32_t phase_index = JSKPGameDataInBattleManager::Instance().phase_index();
    SetGold(gold() + FieldOf(PopulationRow(), &PopulationShop::add_soul_num) +
            FieldOf(Phase(phase_index), &JSKPPhaseVO::add_gold_by_time_index));
    RefreshScreen();
}

Refusal JSKPPlayerInGameVO::PopLevelUp() {
    const PopulationShop* row = PopulationRow();
    if (!row) return Refusal::not_allowed_in_level;
    if (!Pay(static_cast<int32_t>(BattleCurrencyType::gold), row->exp)) return Refusal::no_gold;
    SetPopulationLevel(population_level() + 1);
    ShowLive(EVENT_DEFINE::POPULATION_LEVEL_UP(session_id));
    RefreshScreen();
    return Refusal::none;
}

void JSKPPlayerInGameVO::UpdateTriggertDisplatch() {
    HandPlayerInGameVO::UpdateTriggertDisplatch();
    AddEnemyCard();
}

void JSKPPlayerInGameVO::AddEnemyCard() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const int32_t held = enemy_backpack.Count();
    if (make_enemy_current_time_index_ == -1 || now < make_enemy_current_time_index_ ||
        held >= most_enemy_cards) {
        return;
    }
    make_enemy_current_time_index_ =
        now + JSKPBattleConfigManager::Instance().GetMakeEnemyInterval(battle_level, held);
    const int32_t colour = DrawPlace(BattleConfigManager::Instance().GetHeroStep(population_level(), 0));
    if (const std::string* monster = monsters.empty() ? nullptr : DrawOne(monsters)) {
        enemy_backpack.Add(
            {next_enemy_smid_++, engine::Concat(*monster, '_', std::min(colour, highest_colour))});
    }
    RefreshScreen();
}

void JSKPPlayerInGameVO::DestroyCityAddGold(int32_t city_phase) {
    SetGold(gold() + FieldOf(Phase(city_phase), &JSKPPhaseVO::add_gold) +
            FieldOf(PopulationRow(), &PopulationShop::type));
    RefreshScreen();
}

void JSKPPlayerInGameVO::UpdateMaxGold(int32_t phase_index) {
    if (const JSKPPhaseVO* phase = Phase(phase_index)) max_gold = phase->max_gold;
}

void JSKPPlayerInGameVO::Clear() {
    HandPlayerInGameVO::Clear();
    monsters.clear();
    enemy_backpack.Clear();
    make_enemy_current_time_index_ = -1;
    next_enemy_smid_ = 1;
}

void JSKPPlayerInGameVO::AddTo(StateDigest& digest) const {
    HandPlayerInGameVO::AddTo(digest);
    digest.AddAll(make_enemy_current_time_index_, next_enemy_smid_);
    digest.AddList(enemy_backpack.GetReadOnlyArray(),
                   [&](const EnemyCard& card) { digest.AddAll(card.smid, card.enemy_id); });
}

JSKPPlayerInGameManager::JSKPPlayerInGameManager()
    : RoomPlayerInGameManager(jskp_rules,
                              [this](int32_t level, GameMode mode, const S2C_RoomPlayerState& player) {
                                  return engine::Shared<PlayerInGameVO>(
                                      tolvi::Make<JSKPPlayerInGameVO>(level, mode, player, monsters_));
                              }) {}

void JSKPPlayerInGameManager::InitData(int32_t battle_level, GameMode game_mode,
                                       const std::vector<S2C_ReadyFinishPlayerState>& players,
                                       std::vector<std::string> monsters) {
    monsters_ = std::move(monsters);
    RoomPlayerInGameManager::InitData(battle_level, game_mode, players);
}

}  // namespace game
