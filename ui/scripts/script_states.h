#pragma once

#include <cstdint>

#include "app/states/base_game_state.h"
#include "net/messages/pvp_records.h"

namespace game {

// A state that only scripts can show. Without a script for it the player stays in the hall, and reads that
// it's still to come.
class ScriptState : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
    void CloseUI() override;

  protected:
    void Enter() override;
    virtual void Open() {}
    // Called when the player closes the screen.
    virtual void Back() { self.SetState("GAME_STATE_MAIN"); }
};

class GameStateAchieve final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void Open() override;
};

// Lists what is going on in the game. Scripts hear when it's entered.
class GameStateActivity final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void Back() override {}  // the scripts lead to another state themselves
};

class GameStateSeason final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void Back() override;
};

// A chat with a player, on a page that scripts have.
class GameStateChat final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Back() override {}

  private:
    int32_t session_id_ = -1, chat_page_ = -1;
};

// Pets, on the stage where they are drawn.
class GameStatePet final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void Init() override { page_index_ = 0; }
    void InitWith(const tolvi::StateData& data) override;
    void Open() override;
    void Back() override { self.SetState(self.LastStateName()); }

  private:
    int32_t page_index_ = 0;
};

class GameStateActivityModPrepare final : public ScriptState {
  public:
    using ScriptState::ScriptState;
};

class GameStateUpGacha final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void Open() override;
    void Back() override;
    void Exit() override;
};

// Shows how others have won a level. Arguments: level, hero, player and server, as many as are known.
class GameStateRecommendBattle final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Open() override;
    void Back() override {}  // the scripts lead to another state themselves

  private:
    int32_t level_ = -1, hero_id_ = -1, session_id_ = -1, server_type_ = -1;
};

// The room of a duel between servers.
class GameStateWPVPPrepare final : public ScriptState {
  public:
    using ScriptState::ScriptState;
    void RefreshRoomInfo(const S2C_PVPRoomInfo& room) { room_info_ = room; }

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Open() override;
    void Exit() override;
    void Back() override;

  private:
    void SetWPvpRoomInfo(const S2C_PVPRoomInfo& room);

    S2C_PVPRoomInfo room_info_;
};

}  // namespace game
