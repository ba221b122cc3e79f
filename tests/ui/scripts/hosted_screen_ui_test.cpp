#include "ui/scripts/hosted_screen_ui.h"

#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"

namespace game {
namespace {

struct HostedScreenTest : ScreenTest {
    HostedScreenUI& Open(HostedPage page) {
        LoadScene("main");
        HallScreens::Open<HostedScreenUI>([&](HostedScreenUI& screen) { screen.Open(std::move(page)); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<HostedScreenUI>().Active(); }));
        runtime.Frame();
        runtime.Frame();
        return *HallScreens::Held<HostedScreenUI>();
    }
    static const HostedItem& Row(const HostedScreenUI& screen, int index) {
        return *screen.hosted_list->Object().Get<engine::ListView>()->RowOf(index)->Get<HostedItem>();
    }
};

TEST_F(HostedScreenTest, BeginsWhatWasChosen) {
    std::string begun;
    const auto row = [&](std::string name, HostedRow::State state) {
        return HostedRow{.state = state, .name = name, .start = [&begun, name] { begun += name; }};
    };
    using State = HostedRow::State;
    HostedScreenUI& screen =
        Open({.rows = {row("a", State::Done), row("b", State::Open), row("c", State::Locked)}, .chosen = 1});
    EXPECT_EQ(screen.name_text->Value(), "b");
    Press(screen.start_button);
    Press(Row(screen, 0).row_button);
    runtime.Frame();
    EXPECT_EQ(screen.name_text->Value(), "a");
    EXPECT_TRUE(Row(screen, 0).done_icon.Active());
    Press(screen.start_button);
    EXPECT_FALSE(Row(screen, 2).row_button->Interactable());
    EXPECT_EQ(begun, "ba");
}

TEST_F(HostedScreenTest, KeepsWhatThePlayerHasChosenWhenItsDataComes) {
    const auto page = [](int chosen, int option) {
        return HostedPage{.rows = {{.name = "a"}, {.name = "b"}, {.name = "c"}},
                          .chosen = chosen,
                          .options = {{}, {}},
                          .option = option};
    };
    HostedScreenUI& screen = Open(page(1, 0));
    const auto chosen_after = [&](int chosen, int option) {
        screen.Refresh(page(chosen, option));
        runtime.Frame();
        runtime.Frame();
        return screen.name_text->Value();
    };
    EXPECT_EQ(chosen_after(2, 0), "c") << "nobody has chosen yet";
    Press(Row(screen, 0).row_button);
    EXPECT_EQ(chosen_after(2, 0), "a");
    EXPECT_EQ(chosen_after(1, 0), "a");
    EXPECT_EQ(chosen_after(2, 1), "c") << "another list";
}

// Both have room side by side.
TEST_F(HostedScreenTest, BeginsTheSameInAnotherWay) {
    std::string begun;
    HostedScreenUI& screen =
        Open({.rows = {{.start = [&] { begun += "one "; }, .other = [&] { begun += "other"; }},
                       {.start = [] {}}}});
    const auto width = [&] { return engine::Area::Of(screen.start_button->Object())->ScreenRect().width; };
    Press(screen.start_button);
    Press(screen.other_button);
    EXPECT_EQ(begun, "one other");
    const float narrow = width();
    screen.Choose(1);
    EXPECT_FALSE(screen.other_button.Active());
    EXPECT_GT(width(), 2 * narrow);
}

TEST_F(HostedScreenTest, HasNothingToBeginWithoutRows) {
    HostedScreenUI& screen = Open({.title = "empty"});
    EXPECT_FALSE(screen.start_button.Active());
}

}  // namespace
}  // namespace game
