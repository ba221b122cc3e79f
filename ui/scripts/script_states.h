#pragma once

#include <cstdint>

#include "app/states/base_game_state.h"
#include "net/messages/pvp.h"

namespace game {

// A state that has nothing to show but what scripts bring. As long as they have nothing for it, the player is
// told that it's still to come, and stays in the hall.
class ScriptState : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
    void CloseUI() override;

  protected:
    void Enter() override;
    virtual void Open() {}
    // The player closes their screen.
    virtual void Back() { self.SetState("GAME_STATE_MAIN"); }
};

class GameStateAchieve final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void Open() override;
};

// Scripts hear when it's entered, and show what is on.
class GameStateActivity final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void Back() override {}  // they lead to another state themselves
};

class GameStateSeason final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void Back() override;
};

// A talk with a player, on a page of the chat.
class GameStateChat final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Back() override {}

  private:
    int32_t session_id_ = -1, chat_page_ = -1;
};

// Pets on the stage where they are drawn.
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

// How others have won a level: level, hero, player and server, as many as are known.
class GameStateRecommendBattle final : public ScriptState {
  public:
    using ScriptState::ScriptState;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Open() override;
    void Back() override {}  // they lead to another state themselves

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
    void Back() override;

  private:
    void SetWPvpRoomInfo(const S2C_PVPRoomInfo& room);

    S2C_PVPRoomInfo room_info_;
};

}  // namespace game
