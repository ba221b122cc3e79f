#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/game_state_logic_instance.h"
#include "battle/modes/base_defence_data.h"
#include "battle/modes/coop_data.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pve_data.h"
#include "battle/modes/wave_core.h"
#include "battle/players/tower_players.h"

// The kinds of battles. A new one is a row in the table at the end: the fighting it shares with others, its
// own managers in the order in which they start, and the commands that it understands.
namespace game {

namespace {

constexpr ThreadFrame common_frame{[](const BattleStart& start) { GVESoldierSystem::Instance().Init(start); },
                                   battle_manager<GVESoldierSystem>, true, true};

template <class Data, class Waves>
void InitTower(const BattleStart& start) {
    Data::Instance().Init(start, BattleUserDBManager::Instance().current_session_id);
    Waves::Instance().Init(start);
}

void StartRelics() {
    if (auto* players = PlayerInGameManager::GetInstance<TowerPlayerInGameManager>())
        players->CollectionsAddTrigger();
}

void TowerThreadInit(const BattleStart& start) {
    InitTower<TowerGameDataInBattleManager, TowerMakeEnemyManager>(start);
    HykesInGameManager::Instance().TowerInitHykes();
    StartRelics();
}

void StoneThreadInit(const BattleStart& start) {
    InitTower<StoneGameDataInBattleManager, StoneMakeEnemyManager>(start);
    StartRelics();
}

constexpr const BattleManager* tower_managers[] = {&battle_manager<TowerGameDataInBattleManager>,
                                                   &battle_manager<TowerMakeEnemyManager>};
constexpr ModeRow tower{common_frame, TowerThreadInit, tower_managers, false};

template <class Data, class Waves>
void InitWaves(const BattleStart& start) {
    Data::Instance().Init(start);
    Waves::Instance().Init(start);
}

constexpr const BattleManager* story_managers[] = {&battle_manager<StoryGameDataInBattleManager>,
                                                   &battle_manager<StoryMakeEnemyManager>};
constexpr ModeRow story{common_frame, InitTower<StoryGameDataInBattleManager, StoryMakeEnemyManager>,
                        story_managers, false};

constexpr const BattleManager* pve_managers[] = {&battle_manager<PveGameDataInBattleManager>,
                                                 &battle_manager<PveMakeEnemyManager>};
constexpr ModeRow pve{common_frame, InitWaves<PveGameDataInBattleManager, PveMakeEnemyManager>, pve_managers,
                      false};

constexpr const BattleManager* prologue_managers[] = {&battle_manager<SinglePrologueGameDataInBattleManager>,
                                                      &battle_manager<SinglePrologueMakeEnemyManager>};
constexpr ModeRow prologue{common_frame,
                           InitWaves<SinglePrologueGameDataInBattleManager, SinglePrologueMakeEnemyManager>,
                           prologue_managers, false};

constexpr const BattleManager* stone_managers[] = {&battle_manager<StoneGameDataInBattleManager>,
                                                   &battle_manager<StoneMakeEnemyManager>};
constexpr ModeRow stone{common_frame, StoneThreadInit, stone_managers, false};

}  // namespace

const ModeRow* FindModeRow(GameMode mode) {
    switch (mode) {
        case GameMode::tower:
            return &tower;
        case GameMode::stone:
            return &stone;
        case GameMode::story:
            return &story;
        case GameMode::pve:
            return &pve;
        case GameMode::single_prologue:
        case GameMode::single_prologue_guide:
            return &prologue;
        default:
            return nullptr;
    }
}

}  // namespace game
