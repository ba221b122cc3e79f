#include "app/feature.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/store.h"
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

void ShowManyThings(BackpackUI& backpack) {
    constexpr int32_t ids[] = {100001, 100002, 100003, 100013, 100101, 100822};
    std::vector<PackageItemInfo>& items = Store<Backpack>().items;
    items.clear();
    for (int32_t count = 1; count < 4'000'000; count *= 3) {
        for (const int32_t id : ids) items.push_back({.pid = id, .num = count});
    }
    backpack.Open();
    EVENT_DEFINE::REFRESH_USER_CARDBACKPACK.Raise();
}

constexpr HallScreenRow screens[] = {HallScreen<BackpackUI>("mainui/backpack", "backpackUIRoot")};
constexpr HallButtonRow hall_buttons[] = {{.name = "backpack_button",
                                           .place = HallButtonRow::Place::Menu,
                                           .order = 2,
                                           .state = "GAME_STATE_GVE_BACK_PACK",
                                           .has_news = RedDotManager::HasDot<RedDotType::BACKPACK>}};
constexpr EventRow events[] = {When<EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, BackpackUI::MarkNewBags>()};
constexpr StateRow states[] = {GameState<GameStateGveBackPack>("GAME_STATE_GVE_BACK_PACK")};
constexpr TrialRow trials[] = {Trial<BackpackUI, ShowManyThings>("test/backpack")};

}  // namespace

namespace features {
extern const Feature backpack{
    .screens = screens, .hall_buttons = hall_buttons, .states = states, .trials = trials, .events = events};
}

}  // namespace game
