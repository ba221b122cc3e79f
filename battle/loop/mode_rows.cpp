#include <algorithm>
#include <span>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/command_tables.h"
#include "battle/loop/game_state_logic_instance.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/tower_players.h"

// The kinds of battles. A new one is a row in the table at the end: the fighting it shares with others, its
// own managers in the order in which they start, and the commands that it understands.
namespace game {

namespace {

constexpr ThreadFrame common_frame{[](const BattleStart& start) { GVESoldierSystem::Instance().Init(start); },
                                   battle_manager<GVESoldierSystem>, true, true};

void TowerThreadInit(const BattleStart&) {
    HykesInGameManager::Instance().TowerInitHykes();
    if (auto* players = PlayerInGameManager::GetInstance<TowerPlayerInGameManager>())
        players->CollectionsAddTrigger();
}

void StoneThreadInit(const BattleStart&) {
    if (auto* players = PlayerInGameManager::GetInstance<StonePlayerInGameManager>())
        players->CollectionsAddTrigger();
}

constexpr ModeRow tower{common_frame, TowerThreadInit, {}, command_tables::tower, false};
constexpr ModeRow stone{common_frame, StoneThreadInit, {}, command_tables::stone, false};

}  // namespace

const ModeRow* FindModeRow(GameMode mode) {
    switch (mode) {
        case GameMode::tower:
            return &tower;
        case GameMode::stone:
            return &stone;
        default:
            return nullptr;
    }
}

}  // namespace game
