#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/battle_start.h"
#include "engine/scene/routine.h"

namespace game {

struct S2C_StartBattleInfo;

// Who sends the frames of a battle: this machine, or a server that the message names. Those who fight side by
// side leave the lobby before they go there.
enum class BattleServer { Here, ItsOwn, ItsOwnAlone };

// How the battles of a mode begin.
struct BattleStartRow {
    int32_t ask_ready;  // the request for its players, once it can be seen
    GameMode mode;
    BattleServer server = BattleServer::Here;
    int32_t room_id = 0;  // for which this row counts; 0: for all others
};

// The way into a battle: a message says that one begins, then come its waves, its map, its scene and its
// units, and at last the players, with whom GAME_STATE_PLAYING begins. One at a time. What is missing leads
// back into the hall, where the player reads why. Main thread only.
class BattleEntry : public tolvi::Singleton<BattleEntry> {
  public:
    // In place of an earlier one whose scene does not load yet.
    void Start(const BattleStartRow& row, const S2C_StartBattleInfo& info, int32_t random_event = 0);
    // The next level, on the field of the one before, whose battle is cleared: `ask_ready` brings its
    // players.
    void GoOn(GameMode mode, int32_t battle_level, int32_t ask_ready);
    // The players are made ready (battle/modes/ready_battle.h).
    void Enter(const std::vector<int32_t>& season_heroes);
    // Whether somebody waits for that.
    bool IsWaitingForPlayers() const { return waits_for_players_; }

  private:
    struct Files;

    // Null when there is no such level.
    std::shared_ptr<Files> Load(const BattleStart& start);
    engine::Routine Run(BattleStartRow row, std::shared_ptr<Files> files);
    engine::Routine RunNext(int32_t ask_ready, std::shared_ptr<Files> files);
    // Answers when somebody has to have come.
    double AskForPlayers(const BattleStartRow& row);
    // As soon as there is a connection. What was lost with one is asked again on the next.
    void AskServer(const BattleStartRow& row);
    // Without a reason when the player has wanted it.
    engine::Routine LeaveField(const char* reason);
    void GiveUp(const char* reason);
    // In the moment in which its leader has begun: nobody waits for him there.
    bool HasLeftRoom() const;

    BattleStart start_;
    int64_t routine_ = 0;
    int64_t asked_on_ = 0;  // the connection
    bool waits_for_players_ = false;
    bool is_from_room_ = false;
};

}  // namespace game
