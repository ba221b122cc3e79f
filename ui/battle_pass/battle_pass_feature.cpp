#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/states/screen_state.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "net/messages/recharge.h"
#include "ui/battle_pass/battle_pass_events.h"
#include "ui/battle_pass/battle_pass_ui.h"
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

constexpr HallScreenRow screens[] = {HallScreen<BattlePassUI>("mainui/battle_pass", "battlePassUIRoot")};
constexpr HallButtonRow hall_buttons[] = {{.name = "battle_pass_button",
                                           .order = 4,
                                           .state = "GAME_STATE_BATTLE_PASS",
                                           .icon = "ticket",
                                           .text = "PASS_HALL",
                                           .has_news = [] { return Store<Offers>().HasRewardCanReceive(); }}};
constexpr EventRow events[] = {When<EVENT_DEFINE::UPDATE_BATTLE_PASS_INFO, RedDotManager::LookAgain>()};
constexpr StateRow states[] = {GameState<GameStateBattlePass>("GAME_STATE_BATTLE_PASS")};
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
                                 .events = events};
}

}  // namespace game
