#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "net/messages/recharge.h"
#include "ui/battle_pass/battle_pass_events.h"
#include "ui/battle_pass/battle_pass_ui.h"
#include "ui/battle_pass/unfilled_popups.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

namespace {

class GameStateBattlePass final : public ScreenState<BattlePassUI> {
  public:
    using ScreenState::ScreenState;

  protected:
    void DelayEnter(BattlePassUI& pass) override {
        using namespace S2C_MESSAGE_TYPE;
        pass.Open();
        Listen(pass.close_button, Bind<&GameStateBattlePass::Close>(this));
        ShowRefusals({BATTLEPASS_BUY_ERROR, BATTLEPASS_RECEIVE_ERROR, BATTLEPASS_WEEKLY_REWARD_ERROR,
                      BATTLEPASS_LEVEL_BUY_ERROR, BATTLEPASS_QUESTS_REFRESH_ERROR,
                      BATTLEPASS_ONE_KEY_RECEIVE_ERROR});
        TellGuides();
    }

  private:
    void Close() {
        if (HeroPreviewManager* stage = HeroPreviewManager::Instance()) stage->ShowPet(false);
        BackToChoice();
    }
};

void ReceiveRewardFinish(const S2C_BattlePassSimpleInfo& info) {
    Store<Offers>().user_battle_pass_info.simple_info.SetData(info);
}
void SetBattlePassSeniorLock() {
    EVENT_DEFINE::UPDATE_BATTLE_PASS_RECHARGE.Raise();
}
void BuyBattlaPassFinish(const S2C_BattlePassSimpleInfo& info) {
    ReceiveRewardFinish(info);
    SetBattlePassSeniorLock();
}

// For --screen: the middle of a season, with something of everything.
template <bool is_senior>
void ShowPass(BattlePassUI& screen) {
    Store<UserCurrentDBVO>().resources[1] = 2310;
    Store<Offers>().user_battle_pass_info.simple_info.SetData(
        {.is_senior = is_senior,
         .exp = 1240,
         .receive_states = {is_senior ? 0x3ffff : 0x55555},
         .every_day_exp = 60,
         .self_selected_hero = is_senior ? 1 : -1});
    screen.Open();
}
// As scripts fill these two.
void ShowSeason(BattlePassSeasonChallengeUI& pop_up) {
    pop_up.Open();
    pop_up.txt_season_num->SetValue(TextOf("PASS_SEASON", {"霜"}));
    pop_up.season_progress->SetValue(0.4f);
    pop_up.battle_pass_level->SetValue(TextOf("SETTLEMENT_LEVEL", {"12"}));
    pop_up.current_exp->SetValue("40 / 100");
    pop_up.exp_bar->SetValue(0.4f);
}
void ShowGifts(BattlePassGiftInfoUI& pop_up) {
    pop_up.Open();
    for (const ItemAnyInfo& info : {ItemAnyInfo::OfResource(1, 60), ItemAnyInfo::OfItem(100'001, 3)})
        pop_up.reward_template.Copy().SetData(info);
}
void ShowShop(BattlePassUI& screen) {
    ShowPass<false>(screen);
    screen.rewardUI->battlePassShopUI->Open();
}
void ShowCrowns(BattlePassUI& screen) {
    ShowPass<false>(screen);
    screen.rewardUI->goldCrownTipUI->Open(60);
}
void ShowHeroes(BattlePassUI& screen) {
    ShowPass<false>(screen);
    screen.rewardUI->selectHeroUI->Open();
}

constexpr HallScreenRow screens[] = {HallScreen<BattlePassUI>("mainui/battle_pass", "battlePassUIRoot")};
constexpr HallButtonRow hall_buttons[] = {{.name = "battle_pass_button",
                                           .order = 4,
                                           .state = "GAME_STATE_BATTLE_PASS",
                                           .icon = "ticket",
                                           .text = "PASS_HALL",
                                           .has_news = [] { return Store<Offers>().HasRewardCanReceive(); }}};
constexpr EventRow events[] = {When<EVENT_DEFINE::UPDATE_BATTLE_PASS_INFO, RedDotManager::LookAgain>()};
constexpr StateRow states[] = {GameState<GameStateBattlePass>("GAME_STATE_BATTLE_PASS")};
constexpr TrialRow trials[] = {
    Trial<BattlePassUI, ShowPass<false>>("test/battle_pass"),
    Trial<BattlePassUI, ShowPass<true>>("test/battle_pass_senior"),
    Trial<BattlePassUI, ShowShop>("test/battle_pass_shop"),
    Trial<BattlePassUI, ShowCrowns>("test/battle_pass_crowns"),
    Trial<BattlePassUI, ShowHeroes>("test/battle_pass_heroes"),
    Trial<BattlePassSeasonChallengeUI, ShowSeason>("test/battle_pass_season"),
    Trial<BattlePassGiftInfoUI, ShowGifts>("test/battle_pass_gift"),
};
namespace answer = S2C_MESSAGE_TYPE;
constexpr tolvi::Event<> changed = EVENT_DEFINE::UPDATE_BATTLE_PASS_INFO;
constexpr MessageHandler handlers[] = {
    On<answer::BATTLEPASS_INFO, &Offers::SetBattlePass>(changed),
    On<answer::BATTLEPASS_BUY, BuyBattlaPassFinish>(changed),
    On<answer::BATTLEPASS_RECEIVE, ReceiveRewardFinish>(changed),
    On<answer::BATTLEPASS_WEEKLY_REWARD, &Offers::SetBattlePass>(changed),
    On<answer::BATTLEPASS_LEVEL_BUY, ReceiveRewardFinish>(changed),
    On<answer::BATTLEPASS_ONE_KEY_RECEIVE, ReceiveRewardFinish>(changed),
    On<answer::BATTLEPASS_UPDATE_INFO, &Offers::SetBattlePass>(changed),
    On<answer::BATTLEPASS_SIGN, ReceiveRewardFinish>(changed),
    On<answer::BATTLEPASS_PUSH, ReceiveRewardFinish>(changed),
};

}  // namespace

namespace features {
extern const Feature battle_pass{.screens = screens,
                                 .hall_buttons = hall_buttons,
                                 .states = states,
                                 .handlers = handlers,
                                 .trials = trials,
                                 .events = events};
}

}  // namespace game
