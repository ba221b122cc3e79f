#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "battle/commands/command_table.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/mode_rows.h"
#include "config/constants/game_mode.h"
#include "net/messages/battle_records.h"

namespace game {

struct BattleCalls;

struct ManagerDigest {
    std::string_view name;
    uint64_t digest;
};

// Runs a battle frame by frame. One for each battle.
class GameStateLogicInstance {
  public:
    // Null, and an error in the log, for a mode that has no battles.
    static std::unique_ptr<GameStateLogicInstance> Make(GameMode mode);
    GameStateLogicInstance(const BattleParts& mode, const CommandTable& commands)
        : mode_(mode), commands_(commands) {}

    // When the battle's state is entered and left, on the main thread.
    void Enter();
    void Exit() {}

    // On the thread that starts the battle, which then belongs to its own.
    void BattleThreadInit(const BattleStart& start);
    void MessageProgress(int32_t current_frame, const std::vector<D2D_PlayerActionsVO>& actions);
    Refusal DoCommond(int32_t session_id, const D2D_CommondVO& commond);
    void BattleThreadFrameUpdate();
    void BattleThreadClear();

    // All of these, for BattleSyncFrameManager::InitData. The instance outlives the battle.
    BattleCalls Calls(const BattleStart& start);

    // All that decides the battle, as one number, and as one for each manager that takes part in it.
    uint64_t Digest() const;
    std::vector<ManagerDigest> DigestByManager() const;
    // The manager whose step it is on this thread, or "command"; empty between them.
    static std::string_view AtWork();

  private:
    void InitFrame(const BattleStart& start);

    void HandleRobotAction(D2D_PlayerActionsVO robot_action);
    void DoRobotActions();
    void AddRobotActions(StateDigest& digest) const;

    static constexpr int32_t robot_delay = 3;  // frames

    const BattleParts& mode_;
    const CommandTable commands_;
    std::map<int32_t, std::vector<D2D_PlayerActionsVO>> robot_actions_;  // by frame
};

}  // namespace game
