#include "ui/base/tab_pages.h"

#include <gmock/gmock.h>

#include "config/constants/shared_events.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Style = Button::Style;

class TabPagesTest : public ScreenTest {
  protected:
    TabPagesTest() {
        Hear(EVENT_DEFINE::TIPS, Bind<&TabPagesTest::Note>(this));
        tabs->chosen = Bind<&TabPagesTest::Choose>(this);
        SetTabs();
    }

    void SetTabs() {
        const auto lock = [this] { return std::string(locked ? "SYSTEM_TIPS_26" : ""); };
        tabs->SetTabs({{.button = buttons[0], .mark = mark, .page = pages[0]},
                       {.button = buttons[1], .page = pages[1]},
                       {.button = buttons[2], .page = pages[1], .lock = lock, .lock_mark = lock_mark}});
    }
    void Note(const std::string& tip) { tips.push_back(tip); }
    void Choose(int page) { chosen.push_back(page); }
    Widget<Button> PutButton(float x) {
        return Put<Button>(root, "tab", {x, 600, 80, 44}, "tab", Style::Quiet);
    }

    std::vector<std::string> tips;
    std::vector<int> chosen;
    bool locked = true;
    const Widget<Button> buttons[3] = {PutButton(0), PutButton(100), PutButton(200)};
    const Widget<SceneObject> pages[2] = {SceneObject::Make("a", root), SceneObject::Make("b", root)};
    const Widget<SceneObject> mark = SceneObject::Make("mark", root);
    const Widget<SceneObject> lock_mark = SceneObject::Make("lock", root);
    const Widget<TabPages> tabs = TabPages::On(engine::Ref(root));
};

TEST_F(TabPagesTest, ShowsOnePageAtATime) {
    EXPECT_FALSE(mark.Active() || pages[0].Active() || pages[1].Active());
    tabs->Select(0);
    EXPECT_TRUE(mark.Active() && pages[0].Active() && !pages[1].Active());
    Press(buttons[1]);
    EXPECT_TRUE(!mark.Active() && !pages[0].Active() && pages[1].Active());
    EXPECT_EQ(buttons[1]->CurrentStyle(), Style::Chosen) << "it has no mark";
    Press(buttons[1]);
    EXPECT_THAT(chosen, ElementsAre(0, 1)) << "it's open already";
    Press(buttons[0]);
    EXPECT_EQ(buttons[1]->CurrentStyle(), Style::Quiet);
    tabs->Select(99);
    EXPECT_EQ(tabs->Selected(), TabPages::none);
    EXPECT_THAT(chosen, ElementsAre(0, 1, 0));
}

TEST_F(TabPagesTest, ALockedPageTellsWhy) {
    EXPECT_TRUE(lock_mark.Active());
    Press(buttons[2]);
    EXPECT_THAT(tips, ElementsAre("请注意"));
    EXPECT_THAT(chosen, IsEmpty());
    locked = false;
    Press(buttons[2]);
    EXPECT_THAT(chosen, ElementsAre(2));
    EXPECT_FALSE(lock_mark.Active());
    EXPECT_TRUE(pages[1].Active());
    locked = true;
    tabs->Select(0);
    tabs->Select(2);
    EXPECT_THAT(chosen, ElementsAre(2, 0, 2)) << "whoever leads there may open it";
}

TEST_F(TabPagesTest, IsPressedWheneverItsSeen) {
    tabs->Select(1);
    for (int round = 0; round < 3; ++round) {
        root.SetActive(false);
        EXPECT_EQ(buttons[0]->clicked.Count(), 0);
        root.SetActive(true);
        EXPECT_EQ(buttons[0]->clicked.Count(), 1);
        EXPECT_EQ(tabs->Selected(), 1);
        SetTabs();  // as most screens do when they open
        EXPECT_EQ(buttons[0]->clicked.Count(), 1);
        EXPECT_EQ(buttons[1]->CurrentStyle(), Style::Quiet);
        EXPECT_FALSE(pages[1].Active());
        tabs->Select(1);
    }
    EXPECT_THAT(chosen, ElementsAre(1, 1, 1, 1));
}

}  // namespace
}  // namespace game
