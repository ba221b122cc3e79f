#include "app/battles/local_battles.h"
#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/scripts/script_events.h"
#include "app/states/game_state_main.h"
#include "app/states/screen_state.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/tower/tower_db_manager.h"
#include "config/constants/chat_from_ui.h"
#include "config/constants/mode_type.h"
#include "net/messages/tower.h"
#include "ui/tower/tower_main_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

namespace {

// Base of the states for the tower and for that of an activity.
class TowerState : public ScreenState<TowerMainUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    // Arguments of the state: one of these, and the data for it. The settlement of a battle passes them, too.
    enum ChangeType {
        home = 0,
        team_climb = 1,
        rewards = 2,
        end_of_climb = 3,
        team_archive = 4,
        saved_climb = 5
    };

    void InitWith(const tolvi::StateData& data) override {
        change_type_ = data.Count() > 0 ? data.Get<int32_t>(0) : home;
        if (change_type_ == rewards) rewards_ = data.Get<S2C_TowerBattleRewards>(1);
        if (change_type_ == team_climb) team_ = data.Get<S2C_TeamTowerInfo>(1);
    }
    void Exit() override {
        BaseGameState::Exit();
        change_type_ = home;
    }
    void CloseUI() override { HallScreens::Held<TowerMainUI>()->Close(); }

    void ShowWhatCameFirst(TowerMainUI& screen) {
        switch (change_type_) {
            case team_climb:
                return screen.RefreshTeamTowerInfo(team_);
            case rewards:
                // Without a climb the battle was a trial, and has no rewards.
                if (TowerDBManager::Instance().towerInfo.difficulty == 0) return;
                screen.Open(TowerUI::BATTLE_RESULT);
                return screen.battleResultUI->BattleResult(rewards_);
            case home:  // he may have been called away before he has seen it
            case end_of_climb:
                return ShowEnd();
            case team_archive:
                return screen.GetBattleContinueArchive(TowerDBManager::Instance().team_archive_index);
            case saved_climb:
                return screen.GetBattleContinueArchive(-1);
            default:
                return;
        }
    }
    virtual void ShowEnd() = 0;

    // Battles of the tower run on this machine, without a battle server.
    static void TowerGetBattleInfo(const S2C_TowerEnterBattleNode& node) {
        BattleReadyManager& ready = BattleReadyManager::Instance();
        ready.tower_battle_info = node;
        ready.season_heroes = node.season_heroes;
        ready.SetStoryBossData(node.battle_id, node.random_seed);
        StartLocalBattle(C2S_MESSAGE_TYPE::TOWER_START_BATTLE);
    }

  private:
    int32_t change_type_ = home;
    S2C_TowerBattleRewards rewards_;
    S2C_TeamTowerInfo team_;
};

class GameStateTowerMain final : public TowerState {
  public:
    using TowerState::TowerState;

  protected:
    void Exit() override {
        ChatDataManager::Instance().QuitTowerCommonChannel();
        TowerState::Exit();
    }
    void DelayEnter(TowerMainUI& screen) override {
        TowerDBManager::Instance().is_activity = false;
        screen.Open(TowerUI::HOME);
        ShowWhatCameFirst(screen);
        Listen(screen.close_button, Bind<&GameStateTowerMain::Close>(this));
        Listen(EVENT_DEFINE::TOWER_BATTLE_FINISH, Bind<&GameStateTowerMain::ShowEnd>(this));
        Listen(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT, Bind<&GameStateTowerMain::ShowEnd>(this));
        Listen(S2C_MESSAGE_TYPE::TOWER_GET_BATTLE_INFO, Bind<&GameStateTowerMain::TowerGetBattleInfo>());
        TakeTempChats(TowerDBManager::Instance().towerInfo.is_team ? ChatFromUI::TOWER_COMMON
                                                                   : ChatFromUI::TOWER_SINGLE);
        LeadToPlayers();
        TellGuides();
    }
    void ShowEnd() override {
        const auto& end = TowerDBManager::Instance().challengeResultInfo;
        if (!end.is_result) return;
        const Widget<TowerMainUI> screen = HallScreens::Held<TowerMainUI>();
        screen->Open(TowerUI::BATTLE_FINISH);
        screen->battleFinishUI->BattleResult(end.challengeResult);
    }

  private:
    void Close() {
        BackToChoice({GameStateMain::back_to_mode, EModType::Tower});
        Server::Send(C2S_MESSAGE_TYPE::TOWER_TEAM_QUIT_ROOM, C2S_EmptyVO());
    }
};

// The tower of an activity. Its home is a screen of the activity.
class GameStateActivityTowerMain final : public TowerState {
  public:
    using TowerState::TowerState;

  protected:
    void DelayEnter(TowerMainUI& screen) override {
        TowerDBManager::Instance().is_activity = true;
        screen.OpenActivity();
        ShowWhatCameFirst(screen);
        Listen(EVENT_DEFINE::TOWER_BATTLE_FINISH, Bind<&GameStateActivityTowerMain::ShowEnd>(this));
        Listen(EVENT_DEFINE::YVK_STATE_BACK, Bind<&GameStateActivityTowerMain::Close>(this));
        Listen(EVENT_DEFINE::ACTIVITY_TOWER_CHALLENGE, Bind<&GameStateActivityTowerMain::Challenge>());
        using namespace S2C_MESSAGE_TYPE;
        Listen(ACTIVITY_TOWER_CHALLENGE_RESULT, Bind<&GameStateActivityTowerMain::ShowResult>(this));
        Listen(ACTIVITY_TOWER_DELEVE_ARCHIVE, Bind<&GameStateActivityTowerMain::ShowResult>(this));
        Listen(ACTIVITY_TOWER_GET_BATTLE_INFO, Bind<&GameStateActivityTowerMain::TowerGetBattleInfo>());
        LeadToPlayers();
        TellGuides();
    }
    void ShowEnd() override {
        const auto& end = TowerDBManager::Instance().activity_challengeResultInfo;
        if (end.is_result) ShowResult(end.challengeResult);
    }

  private:
    void Close() { self.SetState("GAME_STATE_MAIN"); }
    void ShowResult(const S2C_ActivityTowerChallengeResult& result) {
        const Widget<TowerMainUI> screen = HallScreens::Held<TowerMainUI>();
        screen->Open(TowerUI::BATTLE_FINISH);
        screen->battleFinishUI->ActivityBattleResult(result);
        EVENT_DEFINE::ACTIVITY_TOWER_CLOSE_HOME_UI.Raise();
    }
    static void Challenge(int32_t type) {
        using namespace C2S_MESSAGE_TYPE;
        constexpr Request<C2S_IntHolder> requests[] = {ACTIVITY_TOWER_CREATE_SINGLE_ROOM,
                                                       ACTIVITY_TOWER_CONTINUE_ARCHIVE,
                                                       ACTIVITY_TOWER_DELEVE_ARCHIVE};
        if (type < 0 || type >= static_cast<int32_t>(std::size(requests))) return;
        Server::Send(requests[type], {.int_value = TowerDBManager::Instance().activity_id});
    }
};

constexpr HallScreenRow screens[] = {
    HallScreen<TowerMainUI>("mainui/zhan_lue", "towerMainUIRoot"),
};
constexpr StateRow states[] = {
    GameState<GameStateTowerMain>("GAME_STATE_TOWER_MAIN"),
    GameState<GameStateActivityTowerMain>("GAME_STATE_ACTIVITY_TOWER_MAIN"),
};
constexpr Way ways[] = {
    {.widget = "choose_button", .in = "GAME_STATE_TOWER_MAIN"}};  // how hard a new climb is

}  // namespace

namespace features {
extern const Feature tower{.screens = screens, .states = states, .ways = ways};
}

}  // namespace game
