#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/belongings_events.h"
#include "ui/backpack/backpack_ui.h"
#include "ui/scripts/hosted_state.h"

namespace game {

namespace {

class GameStateGveBackPack final : public ScriptedState<BackpackUI> {
  public:
    using ScriptedState::ScriptedState;

  protected:
    void Enter() override {
        ScriptedState::Enter();
        YVKBridgeManager::Instance().OpenBackpack();
    }
    void DelayEnter(BackpackUI& backpack) override {
        backpack.Open(ComesBack());
        GoBackWith(backpack.close_button);
        TellGuides();
    }
};

constexpr HallScreenRow screens[] = {HallScreen<BackpackUI>("mainui/backpack", "backpackUIRoot")};
constexpr HallButtonRow hall_buttons[] = {{.name = "backpack_button",
                                           .place = HallButtonRow::Place::Menu,
                                           .order = 2,
                                           .state = "GAME_STATE_GVE_BACK_PACK",
                                           .has_news = RedDotManager::HasDot<RedDotType::BACKPACK>}};
constexpr EventRow events[] = {When<EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, BackpackUI::MarkNewBags>()};
constexpr StateRow states[] = {GameState<GameStateGveBackPack>("GAME_STATE_GVE_BACK_PACK")};

}  // namespace

namespace features {
extern const Feature backpack{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .events = events};
}

}  // namespace game
