#include <utility>

#include "app/feature.h"
#include "app/rooms/room_state.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/screen_state.h"
#include "app/states/state_events.h"
#include "app/stores/player/data_state_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/constants/chat_from_ui.h"
#include "config/constants/game_function.h"
#include "net/messages/developer.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "ui/base/ui_utils.h"
#include "ui/gve/gve_final_damage_award_ui.h"
#include "ui/gve/gve_lobby_events.h"
#include "ui/gve/gve_main_ui.h"
#include "ui/gve/room_replay_ui.h"
#include "ui/star_map/star_map_ui.h"

// The lobby for battles side by side.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

class GameStateGveCreatRoom final : public ScreenState<GveMainUI> {
  public:
    using ScreenState::ScreenState;

    // Remembers the level, for a player who comes back from the shop or his home.
    void CloseUI() override {
        if (const auto& levels = HallScreens::Held<GveMainUI>()->difficultySelectUI) {
            DataStateManager& before = DataStateManager::Instance();
            before.previousSelectChapter = levels->currentChapter;
            before.previousSelectLevel = levels->currentLevel;
        }
        ScreenState::CloseUI();
    }

  protected:
    void InitWith(const tolvi::StateData& data) override {
        constexpr int32_t star_map = 1;
        opens_star_map_ = data.Count() == 1 && data.Get<int32_t>(0) == star_map;
    }
    void DelayEnter(GveMainUI& lobby) override {
        const std::string& last = self.LastStateName();
        if (last != "GAME_STATE_MAIN_SHOP" && last != "GAME_STATE_HOME") {
            DataStateManager& before = DataStateManager::Instance();
            before.previousSelectChapter = before.previousSelectLevel = -1;
        }
        lobby.Open();
        Listen(EVENT_DEFINE::GVECHAPTER_CLOSE, Bind<&GameStateGveCreatRoom::Close>(this));
        Listen(lobby.difficultySelectUI->gotoShopButton, Bind<&GameStateGveCreatRoom::GotoMainShop>(this));
        Listen(EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS, engine::Bind<&ShowFriendApplications>());
        ShowFriendApplications();
        LeadToPlayers();
        TellGuides();
        const engine::Callback<void()> ask_for_progress([] { Server::Send(ask::GVE_INFO); });
        Listen(EVENT_DEFINE::RECONNECT_SUCCESS, ask_for_progress);
        ask_for_progress();
        if (std::exchange(opens_star_map_, false)) StarMapUI::EndLessBookOnClick();
    }

  private:
    void Close() { BackToChoice(); }
    void GotoMainShop() {
        std::string why_not;
        if (!Store<CampaignProgress>().IsOpenSpecialChannel &&
            !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::shop, why_not))
            return UIUtils::ShowTip(why_not);
        YVKBridgeManager::Instance().shopPage = 0;
        EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_MAIN_SHOP");
    }

    bool opens_star_map_ = false;
};

constexpr StateRow lobby_states[] = {GameState<GameStateGveCreatRoom>("GAME_STATE_GVE_CREATROOM")};
constexpr HallScreenRow lobby_screens[] = {
    HallScreen<GveMainUI>("mainui/gve_creat_room_ui_new_vol2", "gveMainUIRoot"),
    HallScreen<GVEFinalDamageAwardUI>("mainui/gve_final_damage_award", "gveFinalDamageAwardUIRoot"),
    HallScreen<RewardSelectTipUI>("mainui/reward_select_tip", "rewardSelectTipUIRoot"),
    HallScreen<GveRankUI>("mainui/gve_rank", "gveRankUIRoot"),
    HallScreen<GveRankPlayersPop>("mainui/gve_rank_players", "gveRankPlayersPopRoot"),
    HallScreen<RoomReplayUI>("mainui/room_replay_ui", "roomReplayUIRoot"),
};

// ---- to look at

// For --screen: a player in the middle of the first chapter.
void ShowLobby(GveMainUI& screen) {
    Store<CampaignProgress>().gveLevelInfo = {.level_infos = {{.level = 5, .received_stages = {5}}},
                                              .unlock_gve_level = {0b100'0001'1111},
                                              .offline_time_sum = 42 * 60'000,
                                              .energy = 86};
    Store<UserCurrentDBVO>().passed_gve_level = {0b1111};
    screen.Open();
}
void ShowHardLevels(GveMainUI& screen) {
    Store<CampaignProgress>().currentSelectLevel() = 11;
    ShowLobby(screen);
}
// Unlocks all levels first, as a developer's player may not have come so far.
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
    screen.Open(
        std::vector<S2C_GVERankPlayerRoomInfo>{
            {.session_id = 2, .name = "云归处", .level = 61, .damage = engine::BigInt(820'000)},
            {.session_id = 3, .name = "北辰有酒", .level = 48, .damage = engine::BigInt(96'000)}},
        13);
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
void ShowReplays(RoomReplayUI& screen) {
    const auto player = [](int32_t id, const char* name, std::vector<D2D_BattleEndUsingHero> heroes) {
        return S2C_GVEBattlePlayerInfo{.session_id = id,
                                       .name = name,
                                       .level = 40 + id,
                                       .guild_name = id % 2 == 0 ? "霜月公会" : "empty",
                                       .heroes = {std::move(heroes)}};
    };
    const S2C_GVEBattlePlayerInfo one = player(2, "云归处", {{600100, 4}, {600300, 2}, {601200, 0}});
    const S2C_GVEBattlePlayerInfo other =
        player(3, "北辰有酒", {{600500, 1}, {600700, 1}, {600900, 3}, {601500, 2}, {602000, 0}, {602500, 4}});
    const S2C_GVEBattleInfo won{.time = 1'790'000'000'000,
                                .battle_count_frame = 12'400,
                                .stage = 13,
                                .is_win = true,
                                .players = {one}};
    S2C_GVEBattleInfo lost = won, four = won;
    lost.is_win = false;
    lost.stage = 7;
    four.players = {one, other, player(4, "阿檀", {{600200, 2}}), player(5, "晨星", {{603000, 3}})};
    screen.Open(4);
    screen.TakeBattles(4, {.record_1p = {won, lost}, .record_4p = {four}});
}
constexpr MessageHandler lobby_handlers[] = {
    On<S2C_MESSAGE_TYPE::GVE_MULTIPLE_REWARD_NUM_CHANGE, &RewardSelectTipUI::Take>()};
constexpr TrialRow lobby_trials[] = {
    Trial<GveRankUI, ShowRanks>("test/gve_rank"),
    Trial<RoomReplayUI, ShowReplays>("test/room_replay"),
    Trial<GveRankPlayersPop, ShowRun>("test/gve_run"),
    Trial<RewardSelectTipUI, ShowMultiples>("test/reward_multiple"),
    Trial<GveMainUI, ShowLobby>("test/gve"),
    Trial<GveMainUI, ShowHardLevels>("test/gve_hard"),
    Trial<GVEFinalDamageAwardUI, ShowFinalDamage>("test/final_damage_award"),
};

}  // namespace

namespace features {
extern const Feature gve_lobby{.screens = lobby_screens,
                               .states = lobby_states,
                               .handlers = lobby_handlers,
                               .trials = lobby_trials,
                               .developer = game::developer};
}

}  // namespace game
