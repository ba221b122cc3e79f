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
#include "config/constants/game_function.h"
#include "net/messages/developer.h"
#include "net/messages/gve.h"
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

// Unlocks all levels first, as a developer's player may not have come so far.
void OpenLobby(const std::string&) {
    Server::Send(ask::UNLOCK_ALL_BATTLE_LEVEL);
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_GVE_CREATROOM");
}
constexpr DeveloperRow developer[] = {{"关卡", "守护远征", OpenLobby}};
constexpr MessageHandler lobby_handlers[] = {
    On<S2C_MESSAGE_TYPE::GVE_MULTIPLE_REWARD_NUM_CHANGE, &RewardSelectTipUI::Take>()};

}  // namespace

namespace features {
extern const Feature gve_lobby{.screens = lobby_screens,
                               .states = lobby_states,
                               .handlers = lobby_handlers,
                               .developer = game::developer};
}

}  // namespace game
