#include "ui/base/page_window.h"

#include <type_traits>

#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "engine/core/type_name.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "ui/base/text_dialog.h"
#include "ui/friends/cell_phone_ui.h"
#include "ui/friends/radar_ui.h"
#include "ui/payment/noble_ui.h"
#include "ui/players/choose_day_ui.h"

namespace game {
namespace {

class PageWindowTest : public ScreenTest {
  protected:
    SceneObject& page = SceneObject::Make("page", root);
    TextDialog& window = engine::MakeView<TextDialog>(SceneObject::Make("window", page));
};

TEST_F(PageWindowTest, ClosesWithItsPage) {
    const auto open = [&] {
        window.Open({.title = "name"}, {});
        EXPECT_TRUE(window.Visible());
    };
    open();
    page.SetActive(false);
    page.SetActive(true);
    EXPECT_FALSE(window.Visible()) << "the screen around it was left";

    CurrentState::Set("GAME_STATE_MAIL");
    open();
    EVENT_DEFINE::GAME_STATE_CHANAGED_EXIT("GAME_STATE_MAIL").Raise();
    EXPECT_FALSE(window.Visible()) << "and here the state of the game";
    CurrentState::Set("");

    SceneObject& opener = SceneObject::Make("opener", root);
    open();
    PageWindow::On(&window)->BelongTo(opener.Add<engine::Area>());
    runtime.Frame();
    EXPECT_TRUE(window.Visible());
    opener.SetActive(false);
    runtime.Frame();
    EXPECT_FALSE(window.Visible());
}

// An invitation, say, leads away from a page while such a window lies over it.
TEST_F(PageWindowTest, WhatLayOverAPageDoesntComeBackWithIt) {
    const auto expect_gone = [&]<class Window>(std::type_identity<Window>) {
        auto& over = engine::MakeView<Window>(SceneObject::Make("over", page));
        over.Object().SetActive(true);
        page.SetActive(false);
        page.SetActive(true);
        EXPECT_FALSE(over.Visible()) << engine::ShortTypeName(typeid(Window));
    };
    expect_gone(std::type_identity<NobleWelfareUI>());
    expect_gone(std::type_identity<NobleScoreSystemUI>());
    expect_gone(std::type_identity<RadarUI>());
    expect_gone(std::type_identity<CellPhoneUI>());
    expect_gone(std::type_identity<ChooseDayUI>());
}

}  // namespace
}  // namespace game
