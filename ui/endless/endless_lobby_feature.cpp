#include "app/feature.h"
#include "app/rooms/room_quit_time_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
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
namespace answer = S2C_MESSAGE_TYPE;

// The first argument is the level whose lobby opens at once; without one, or below 1, the map opens. The
// second one tells whether the player wants to ask for a place in a room there.
class GameStateEndlessMain final : public ScreenState<EndlessDifficultyUI> {
  public:
    using ScreenState::ScreenState;

    void CloseUI() override {
        HallScreens::Held<EndlessMainUI>()->Close();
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

// ---- to look at

// For --screen: a player who has been in the abyss for some weeks.
void ComeFar() {
    Store<CampaignProgress>().SetEndlessInfo({
        .level_infos = {{.level = 1, .received_stages = {5, 10, 20}, .max_stage = 47},
                        {.level = 2, .max_stage = 12},
                        {.level = 3, .max_stage = 21}},
        .unlock_level = {0b111},
        .passed_level = {0b1},
        .level_to_recevied_wave = {{1, 44}, {2, 0}, {3, 12}},
        .level_unlock_info = {{4, {.is_lock = {1}}}},
        .level_to_stage_info = {{1, 47}, {2, 12}, {3, 21}},
    });
}
S2C_GVERankListInfo SampleRanks() {
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    const auto run = [](int32_t player, const char* name, int32_t wave) {
        return S2C_GVERankPlayerInfo{.session_id = player,
                                     .name = name,
                                     .image = {.image_type = 1, .imageurl = "empty"},
                                     .gve_level = 1,
                                     .wave_index = wave,
                                     .waste_time = 1'402'000,
                                     .result_time = 1'790'000'000'000};
    };
    return {.info_list = {run(2, "云归处", 68), run(3, "飞白", 52), run(self, "晨星", 47),
                          run(4, "北辰有酒", 36), run(5, "小满", 22)},
            .self_info = run(self, "晨星", 47),
            .self_ranking = 3};
}
void ShowMap(EndlessDifficultyUI& map) {
    ComeFar();
    map.Open();
}
void ShowLobby(EndlessMainUI& lobby) {
    ComeFar();
    lobby.Open(1);
    Hear(answer::ENDLESS_SPAN_RANK_LIST, SampleRanks());
}
void ShowKeyLobby(EndlessMainUI& lobby) {
    ComeFar();
    lobby.use_key_id = 100434;
    lobby.Open(3);
}
void ShowRoomForm(EndlessMainUI& lobby) {
    ShowLobby(lobby);
    lobby.creatRoomUI->Open(1, false, false);
}
void ShowRanks(EndlessRankUI& ranks) {
    ranks.Open(1, runs_alone);
    Hear(answer::ENDLESS_SPAN_RANK_LIST, SampleRanks());
}
constexpr TrialRow lobby_trials[] = {
    Trial<EndlessDifficultyUI, ShowMap>("test/endless_map"),
    Trial<EndlessMainUI, ShowLobby>("test/endless"),
    Trial<EndlessMainUI, ShowKeyLobby>("test/endless_key"),
    Trial<EndlessMainUI, ShowRoomForm>("test/endless_room_form"),
    Trial<EndlessRankUI, ShowRanks>("test/endless_ranks"),
};
void OpenLobby(const std::string&) {
    Server::Send(ask::UNLOCK_ALL_BATTLE_LEVEL);
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_ENDLESS_MAIN");
}
constexpr DeveloperRow developer[] = {{"关卡", "无尽深渊", OpenLobby}};

}  // namespace

namespace features {
extern const Feature endless_lobby{.screens = lobby_screens,
                                   .states = lobby_states,
                                   .trials = lobby_trials,
                                   .ways = lobby_ways,
                                   .developer = game::developer};
}

}  // namespace game
