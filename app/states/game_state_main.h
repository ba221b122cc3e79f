#pragma once

#include <cstdint>

#include "app/states/base_game_state.h"
#include "app/states/login_road.h"
#include "config/constants/mode_type.h"
#include "net/messages/envelopes.h"

namespace game {

struct S2C_BattlePassInfo;
struct S2C_PVPSeasonInfos;
struct S2C_RecommondBattleArrays;

// The hall. Asked for with nothing by whoever comes back to it, or with one of the ways below.
class GameStateMain : public BaseGameState {
  public:
    static constexpr int32_t after_login = 1;
    static constexpr int32_t back_to_mode = 2;  // and an EModType, whose screen opens again

    // Of those that scripts show.
    static void OpenMode(EModType mode);
    // Whether the player has just signed in, and is only led back into a battle that he has left behind.
    static bool LeadsBack();

    using BaseGameState::BaseGameState;
    void CloseUI() override;

  protected:
    void InitWith(const tolvi::StateData& data) override;
    void Enter() override;
    void Update() override;
    void Exit() override;

  private:
    static constexpr double timer_off = -1;

    void IntoMain();
    // The battle with which a new player begins, before he sees the hall. False where there is none.
    bool IntoBaseBattle();
    void ShowMainUI();
    void AskForBattle();
    void AskForBattleAgain();
    void DontNeedReconnectBattle();
    void SetHistorySeasonData(const S2C_PVPSeasonInfos& seasons);
    void GetBattlePassInfoFinish(const S2C_BattlePassInfo& pass);
    void AskForTeams();
    void TakeTeams(const S2C_RecommondBattleArrays& teams);
    // Players who do nothing for a while are disconnected, and come back with a click.
    void ResetOfflineTime(bool runs);
    void CheckIdle(double seconds);
    void ReConnect();

    LoginRoad road_{LoginRoad::Place::Hall};
    bool is_frist_enter_state_ = true;  // since the login
    bool is_base_battle_due_ = true;    // once after each login: if it breaks, the hall is there
    double base_battle_timer_ = 0;      // seconds until the hall opens, as nothing has come of it
    EModType mod_type_ = EModType::None;
    bool is_need_get_battle_again_ = false;  // the server has not said whether a battle goes on
    double get_battle_timer_ = 0;            // seconds until it's asked once more
    double offline_time_ = timer_off;        // seconds left
    double OFFLINE_TIME_ = 300;              // seconds
};

}  // namespace game
