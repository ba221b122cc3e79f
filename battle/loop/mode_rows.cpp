#include "battle/loop/mode_rows.h"

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/base_defence_data.h"
#include "battle/modes/coop_data.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pve_data.h"
#include "battle/modes/wave_core.h"
#include "battle/players/room_players.h"
#include "battle/players/tower_players.h"
#include "engine/core/world.h"

// The kinds of battles. A new one is a row here: the fighting it shares with others, its own managers, what
// starts them, and the commands that it understands (command_tables.cpp).
namespace game {

namespace {

constexpr ThreadFrame common_frame{[](const BattleStart& start) { GVESoldierSystem::Instance().Init(start); },
                                   battle_manager<GVESoldierSystem>, true, true};

template <class Data, class Waves>
constexpr const BattleManager* rules_and_waves[] = {&battle_manager<Data>, &battle_manager<Waves>};

template <class Players, class Data, class Waves>
constexpr ModeRow CommonMode(void (*init)(const BattleStart& start)) {
    return {.frame = common_frame,
            .players = []() -> PlayerInGameManager& { return engine::World::Own<Players>(); },
            .data = []() -> BattleData& { return Data::Instance(); },
            .waves = []() -> WaveMaker& { return Waves::Instance(); },
            .init = init,
            .managers = rules_and_waves<Data, Waves>,
            .has_robot_queue = false};
}

template <class Data, class Waves>
void InitWaves(const BattleStart& start) {
    Data::Instance().Init(start);
    Waves::Instance().Init(start);
}
template <class Data, class Waves>
void InitDefence(const BattleStart& start) {
    Data::Instance().Init(start, BattleUserDBManager::Instance().current_session_id);
    Waves::Instance().Init(start);
}

void StartRelics() {
    if (auto* players = PlayerInGameManager::GetInstance<TowerPlayerInGameManager>())
        players->CollectionsAddTrigger();
}

void TowerThreadInit(const BattleStart& start) {
    InitDefence<TowerGameDataInBattleManager, TowerMakeEnemyManager>(start);
    HykesInGameManager::Instance().TowerInitHykes();
    StartRelics();
}

void StoneThreadInit(const BattleStart& start) {
    InitDefence<StoneGameDataInBattleManager, StoneMakeEnemyManager>(start);
    StartRelics();
}

constexpr ModeRow tower =
    CommonMode<TowerPlayerInGameManager, TowerGameDataInBattleManager, TowerMakeEnemyManager>(
        TowerThreadInit);
constexpr ModeRow stone =
    CommonMode<StonePlayerInGameManager, StoneGameDataInBattleManager, StoneMakeEnemyManager>(
        StoneThreadInit);
constexpr ModeRow story =
    CommonMode<StoryPlayerInGameManager, StoryGameDataInBattleManager, StoryMakeEnemyManager>(
        InitDefence<StoryGameDataInBattleManager, StoryMakeEnemyManager>);
constexpr ModeRow pve = CommonMode<PvePlayerInGameManager, PveGameDataInBattleManager, PveMakeEnemyManager>(
    InitWaves<PveGameDataInBattleManager, PveMakeEnemyManager>);
constexpr ModeRow prologue =
    CommonMode<SingleProloguePlayerInGameManager, SinglePrologueGameDataInBattleManager,
               SinglePrologueMakeEnemyManager>(
        InitWaves<SinglePrologueGameDataInBattleManager, SinglePrologueMakeEnemyManager>);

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
