#include "app/feature.h"
#include "app/rooms/room_quit_time_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/server.h"
#include "engine/core/log.h"
#include "net/messages/developer.h"
#include "net/messages/endless.h"
#include "ui/endless/endless_difficulty_ui.h"
#include "ui/endless/endless_enter_ui.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_main_ui.h"

// The state in which players choose a level of the abyss, see how far they have come, and look for others.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

// The first argument is the level whose lobby opens at once; without one, or below 1, the map opens. The
// second one tells whether the player wants to ask for a place in a room there.
class GameStateEndlessMain final : public ScreenState<EndlessDifficultyUI> {
  public:
    using ScreenState::ScreenState;

    void CloseUI() override {
        HallScreens::Close<EndlessMainUI>();
        ScreenState::CloseUI();
    }

  protected:
    void InitWith(const tolvi::StateData& data) override {
        into_id_ = data.Count() > 0 ? data.Get<int32_t>(0) : 0;
        const bool is_apply_join = data.Count() > 1 && data.Get<bool>(1);
        if (is_apply_join) engine::LogInfo("apply join room");
    }
    void DelayEnter(EndlessDifficultyUI& map) override {
        map.Open();
        // If the lobby can't be loaded, the player goes back to the hall, as the map leads nowhere without
        // it.
        HallScreens::OpenPage<EndlessMainUI>([this](EndlessMainUI& lobby) { OnLobby(lobby); }, {},
                                             [this] { self.SetState("GAME_STATE_MAIN"); });
    }
    void Exit() override {
        ScreenState::Exit();
        into_id_ = 0;
    }

  private:
    void OnLobby(EndlessMainUI& lobby) {
        const Widget<EndlessDifficultyUI> map = HallScreens::Held<EndlessDifficultyUI>();
        lobby.Close();
        if (into_id_ >= 1) map->OpenDifficulty(into_id_);
        Listen(map->close_button, Bind<&GameStateEndlessMain::Close>(this));
        Listen(lobby.close_button, Bind<&GameStateEndlessMain::CloseMain>(this));
        LeadToPlayers();
        TakeTempChats(ChatFromUI::ENDLESS_COMMON);
        TellGuides();
        RoomQuitTimeManager::Instance().Stop();
    }
    // Goes back to the map.
    void CloseMain() {
        const Widget<EndlessMainUI> lobby = HallScreens::Held<EndlessMainUI>();
        lobby->Close();
        EVENT_DEFINE::ENDLESS_SECRET_ROOM_QUIT.Raise(lobby->currentLevel);
        HallScreens::Held<EndlessDifficultyUI>()->ResetPosition();
    }
    void Close() {
        BackToChoice();
        Server::Send(ask::ENDLESS_GVE_QUIT_ROOM, {.room_id = BattleReadyManager::Instance().room_id});
    }

    int32_t into_id_ = 0;
};

constexpr StateRow lobby_states[] = {GameState<GameStateEndlessMain>("GAME_STATE_ENDLESS_MAIN")};
constexpr HallScreenRow lobby_screens[] = {
    HallScreen<EndlessDifficultyUI>("mainui/wj_xg", "endlessDifficultyRoot"),
    HallScreen<EndlessMainUI>("mainui/gve_creat_room_wu_jin", "endlessMainRoot"),
    HallScreen<EndlessKeyRewardPreviewUI>("mainui/endless_key_rewards", "endlessKeyRewardPreviewUIRoot"),
    HallScreen<EndlessEnterUI>("mainui/endless_enter", "endlessEnterUIRoot"),
};
constexpr Way lobby_ways[] = {
    {.widget = "creat_room_button", .towards = "GAME_STATE_ENDLESS_PREPARE"},
    {.widget = "creat_button", .towards = "GAME_STATE_ENDLESS_PREPARE"},
    {.widget = "pad_0", .towards = "GAME_STATE_ENDLESS_PREPARE", .in = "GAME_STATE_ENDLESS_MAIN"},
};

void OpenLobby(const std::string&) {
    Server::Send(ask::UNLOCK_ALL_BATTLE_LEVEL);
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_ENDLESS_MAIN");
}
constexpr DeveloperRow developer[] = {{"关卡", "无尽深渊", OpenLobby}};

}  // namespace

namespace features {
extern const Feature endless_lobby{
    .screens = lobby_screens, .states = lobby_states, .ways = lobby_ways, .developer = game::developer};
}

}  // namespace game
