#include "app/feature.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/constants/chat_from_ui.h"
#include "net/messages/developer.h"
#include "net/messages/gve.h"
#include "ui/base/ui_utils.h"
#include "ui/gve/gve_final_damage_award_ui.h"
#include "ui/gve/gve_lobby_events.h"
#include "ui/gve/gve_main_ui.h"

// Where players choose a level to fight side by side.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

class GameStateGveCreatRoom final : public ScreenState<GveMainUI> {
  public:
    using ScreenState::ScreenState;

    // Who only looks at the shop comes back to the same level.
    void CloseUI() override {
        if (const auto& levels = HallScreens::Held<GveMainUI>()->difficultySelectUI) {
            DataStateManager& before = DataStateManager::Instance();
            before.previousSelectChapter = levels->currentChapter;
            before.previousSelectLevel = levels->currentLevel;
        }
        ScreenState::CloseUI();
    }

  protected:
    void OnScreen(GveMainUI& lobby) override {
        if (self.LastStateName() != "GAME_STATE_MAIN_SHOP" && self.LastStateName() != "GAME_STATE_HOME") {
            DataStateManager& before = DataStateManager::Instance();
            before.previousSelectChapter = before.previousSelectLevel = -1;
        }
        lobby.Open();
        Listen(EVENT_DEFINE::GVECHAPTER_CLOSE, Bind<&GameStateGveCreatRoom::Close>(this));
        Listen(lobby.difficultySelectUI->gotoShopButton, Bind<&GameStateGveCreatRoom::GotoMainShop>(this));
        Listen(answer::BUY_ENERGY_HOT, [] { UIUtils::ShowTip("GVE_WARNING_02"); });
        LeadToPlayers();
        TakeTempChats(ChatFromUI::MAIN);
        ShowRefusals({answer::BUY_ENERGY_HOT_ERROR});
        TellGuides();
        Server::Send(ask::GVE_INFO);
    }

  private:
    void Close() { self.SetState("GAME_STATE_MAIN"); }
    void GotoMainShop() {
        constexpr int32_t shop = 1;
        std::string why_not;
        if (!Store<CampaignProgress>().IsOpenSpecialChannel &&
            !Store<FunctionOpening>().IsFunctionTipsOpen(shop, why_not))
            return UIUtils::ShowTip(why_not);
        YVKBridgeManager::Instance().shopPage = 0;
        self.SetState("GAME_STATE_MAIN_SHOP");
    }
};

constexpr StateRow states[] = {GameState<GameStateGveCreatRoom>("GAME_STATE_GVE_CREATROOM")};
constexpr HallScreenRow screens[] = {
    HallScreen<GveMainUI>("mainui/gve_creat_room_ui_new_vol2", "gveMainUIRoot"),
    HallScreen<GVEFinalDamageAwardUI>("mainui/gve_final_damage_award", "gveFinalDamageAwardUIRoot"),
    HallScreen<RewardSelectTipUI>("mainui/reward_select_tip", "rewardSelectTipUIRoot"),
    HallScreen<GveRankUI>("mainui/gve_rank", "gveRankUIRoot"),
    HallScreen<GveRankPlayersPop>("mainui/gve_rank_players", "gveRankPlayersPopRoot"),
};

// ---- to look at

// In the middle of the first chapter.
void ShowLobby(GveMainUI& screen) {
    Store<CampaignProgress>().gveLevelInfo = {.level_infos = {{.level = 5, .received_stages = {5}}},
                                              .unlock_gve_level = {0b11111},
                                              .offline_time_sum = 42 * 60'000,
                                              .energy = 86};
    Store<UserCurrentDBVO>().passed_gve_level = {0b1111};
    screen.Open();
}
// For whoever hasn't come so far.
void OpenLobby(const std::string&) {
    Server::Send(ask::UNLOCK_ALL_BATTLE_LEVEL);
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_GVE_CREATROOM");
}
constexpr DeveloperRow developer[] = {{"关卡", "守护远征", OpenLobby}};
void ShowFinalDamage(GVEFinalDamageAwardUI& screen) {
    Store<CampaignProgress>().gveLevelInfo.level_infos = {
        {.level = 4, .drawn_damage = engine::BigInt(60'000)}};
    screen.Open(4);
}
void ShowMultiples(RewardSelectTipUI& screen) {
    Store<CampaignProgress>().gveLevelInfo = {
        .offline_time_sum = 42 * 60'000, .energy = 86, .multiple_reward_num = 2};
    screen.Open(4);
}
void ShowRun(GveRankPlayersPop& screen) {
    screen.Open({{.session_id = 2, .name = "云归处", .level = 61, .damage = engine::BigInt(820'000)},
                 {.session_id = 3, .name = "北辰有酒", .level = 48, .damage = engine::BigInt(96'000)}});
}
void ShowRanks(GveRankUI& screen) {
    screen.Open(4);
    screen.GetedRankList({.info_list = {{.session_id = 2,
                                         .name = "云归处",
                                         .gve_level = 4,
                                         .wave_index = 13,
                                         .waste_time = 402'000,
                                         .player_arr = {{.session_id = 2, .damage = engine::BigInt(820'000)}},
                                         .result_time = 1'790'000'000'000}}});
}
constexpr TrialRow trials[] = {
    Trial<GveRankUI, ShowRanks>("test/gve_rank"),
    Trial<GveRankPlayersPop, ShowRun>("test/gve_run"),
    Trial<RewardSelectTipUI, ShowMultiples>("test/reward_multiple"),
    Trial<GveMainUI, ShowLobby>("test/gve"),
    Trial<GVEFinalDamageAwardUI, ShowFinalDamage>("test/final_damage_award"),
};

}  // namespace

namespace features {
extern const Feature gve_lobby{
    .screens = screens, .states = states, .trials = trials, .developer = game::developer};
}

}  // namespace game
