#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "battle/commands/command_table.h"
#include "battle/loop/short_name.h"
#include "battle/loop/state_digest.h"
#include "config/constants/game_mode.h"
#include "config/constants/game_names.h"

namespace game {

class BaseGameDataInBattleManager;
struct BattleStart;
struct D2D_SyncFrameAction;
struct EnemyConfigComponent;
class GVESoldierSystem;
class ModeBattleConfig;
class Payload;
class PlayerInGameManager;
class SoldierSystem;
struct Verdict;
class WaveMaker;

// A manager as the battle sees it. Each is a singleton of the battle with Clear() and, when it has work in
// every frame, FrameUpdate() or Update(). AddTo(StateDigest&) const lets tests compare its state.
struct BattleManager {
    std::string_view name;
    void (*tick)();  // null: nothing to do in a frame
    void (*clear)();
    void (*digest)(StateDigest& digest);  // null: nothing that counts
};

namespace detail {

template <class Manager>
concept HasTick = requires(Manager& manager) {
    manager.FrameUpdate();
}
|| requires(Manager& manager) {
    manager.Update();
};
template <class Manager>
concept HasDigest = requires(const Manager& manager, StateDigest& digest) {
    manager.AddTo(digest);
};
template <class Manager>
constexpr auto TickOf() -> void (*)() {
    if constexpr (requires(Manager & manager) { manager.FrameUpdate(); }) {
        return [] { Manager::Instance().FrameUpdate(); };
    } else if constexpr (requires(Manager & manager) { manager.Update(); }) {
        return [] { Manager::Instance().Update(); };
    } else {
        return nullptr;
    }
}
template <class Manager>
constexpr auto DigestOf() -> void (*)(StateDigest&) {
    if constexpr (HasDigest<Manager>) {
        return [](StateDigest& digest) { Manager::Instance().AddTo(digest); };
    } else {
        return nullptr;
    }
}

}  // namespace detail

template <class Manager>
inline constexpr BattleManager battle_manager{ShortName<Manager>(), detail::TickOf<Manager>(),
                                              [] { Manager::Instance().Clear(); },
                                              detail::DigestOf<Manager>()};

// What the fighting part of a battle depends on in a mode.
struct ThreadFrame {
    void (*init_soldiers)(const BattleStart& start);
    SoldierSystem& (*soldier_system)();
    const BattleManager& soldiers;  // the same
    bool has_pets_and_robots;
    bool has_ban_list;  // of buffs
};

// What makes the battles of a mode run: who plays them, by which rules, and who sends the enemies. What a
// mode adds to the fighting are its own managers, in the order of their ticks.
struct BattleParts {
    const ThreadFrame& frame;
    PlayerInGameManager& (*players)();
    BaseGameDataInBattleManager& (*data)();
    WaveMaker& (*waves)();
    void (*init)(const BattleStart& start);
    std::span<const BattleManager* const> managers;
    // What follows from the death of an enemy, or from its way's end: combat/soldiers/enemy_deaths.h. Null
    // where two sides fight: modes/pvp_enemy_deaths.cpp.
    void (*enemy_dead)(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type);
    bool has_robot_queue;
};

// The state of the game that shows how a battle has ended. Until it is left, some of what the server tells
// has to wait.
struct Settlement {
    std::string_view state;
    bool holds_lobby_back = false;    // the way back to its server
    bool holds_captcha_back = false;  // the state shows it when it is left
};

// The record that brings the players of a battle. A recording has it as JSON, as its "start".
struct RecordedStart {
    Payload (*read)(std::string_view recording);
    // What BeginBattle takes.
    BattleStart (*begin)(GameMode mode, const Payload& start);
    // Makes the players. So many frames are over already, with these commands.
    void (*ready)(const Payload& start, const std::vector<D2D_SyncFrameAction>& played, int32_t frames);
};

using VerdictHandler = std::function<void(const Verdict& verdict)>;

// All that is known of a mode. Its row stands in the file of its family, battle/modes/rows/FAMILY.cpp, which
// the build finds.
struct ModeRow {
    GameMode mode;
    std::string_view name;  // that of its GameMode
    GameScene scene;
    Settlement settlement;
    const ModeBattleConfig& (*tables)();
    const RecordedStart& recorded;
    // Listens for the end of a battle, until somebody calls the answer.
    std::function<void()> (*hear_end)(VerdictHandler hear);
    Modes more_commands;        // beside those of its family: MoreCommands
    const BattleParts* battle;  // null: still to be built
};

using ModeRows = std::span<const ModeRow>;
// One for each family.
std::span<const ModeRows* const> AllModeRows();

// Null for what is no battle.
const ModeRow* FindModeRow(GameMode mode);
const ModeRow* FindModeRow(std::string_view name);
// Null for what can't be played, or not yet.
const BattleParts* FindBattleParts(GameMode mode);
// Null for other states of the game.
const Settlement* FindSettlement(std::string_view state);

}  // namespace game
