#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "battle/loop/battle_start.h"
#include "battle/loop/command_table.h"
#include "battle/loop/state_digest.h"
#include "config/constants/game_mode.h"
#include "net/messages/battle.h"

namespace game {

struct BattleCalls;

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
constexpr std::string_view ManagerName() {
    std::string_view name = __PRETTY_FUNCTION__;  // "... [with Manager = game::TowerMakeEnemyManager; ..."
    name.remove_prefix(name.find("Manager = ") + 10);
    name = name.substr(0, name.find_first_of(";]"));
    return name.substr(name.rfind(':') + 1);
}
template <class Manager>
concept HasTick = requires(Manager& manager) {
    manager.FrameUpdate();
}
|| requires(Manager& manager) {
    manager.Update();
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
    if constexpr (requires(const Manager& manager, StateDigest& digest) { manager.AddTo(digest); }) {
        return [](StateDigest& digest) { Manager::Instance().AddTo(digest); };
    } else {
        return nullptr;
    }
}

}  // namespace detail

template <class Manager>
inline constexpr BattleManager battle_manager{detail::ManagerName<Manager>(), detail::TickOf<Manager>(),
                                              [] { Manager::Instance().Clear(); },
                                              detail::DigestOf<Manager>()};

// What the fighting part of a battle depends on in a mode.
struct ThreadFrame {
    void (*init_soldiers)(const BattleStart& start);
    const BattleManager& soldiers;
    bool has_pets_and_robots;
    bool has_ban_list;  // of buffs
};

// A kind of battle. What a mode adds to the fighting are its own managers, in the order of their ticks.
struct ModeRow {
    const ThreadFrame& frame;
    void (*init)(const BattleStart& start);
    std::span<const BattleManager* const> managers;
    bool has_robot_queue;
};

// How battles of this mode work: mode_rows.cpp. Null for what is no battle.
const ModeRow* FindModeRow(GameMode mode);

// Runs a battle frame by frame. One for each battle.
class GameStateLogicInstance {
  public:
    // Null, and an error in the log, for a mode that has no battles.
    static std::unique_ptr<GameStateLogicInstance> Make(GameMode mode);
    GameStateLogicInstance(const ModeRow& mode, const CommandTable& commands)
        : mode_(mode), commands_(commands) {}

    // When the battle's state is entered and left, on the main thread.
    void Enter();
    void Exit() {}

    // On the thread that starts the battle, which then belongs to its own.
    void BattleThreadInit(const BattleStart& start);
    void MessageProgress(int32_t current_frame, const std::vector<D2D_PlayerActionsVO>& actions);
    int32_t DoCommond(int32_t session_id, const D2D_CommondVO& commond);
    void BattleThreadFrameUpdate();
    void BattleThreadClear();

    // All of these, for BattleSyncFrameManager::InitData. The instance outlives the battle.
    BattleCalls Calls(const BattleStart& start);

    // All that decides the battle, as one number.
    uint64_t Digest() const;

  private:
    void InitFrame(const BattleStart& start);
    void TickFrame();
    void ClearFrame();

    void HandleRobotAction(D2D_PlayerActionsVO robot_action);
    void DoRobotActions();

    static constexpr int32_t robot_delay = 3;  // frames

    const ModeRow& mode_;
    const CommandTable commands_;
    std::map<int32_t, std::vector<D2D_PlayerActionsVO>> robot_actions_;  // by frame
};

}  // namespace game
