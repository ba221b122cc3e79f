#include "ui/developer/buff_manager_test.h"

#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

struct BuffTrialTest : ScreenTest {};

TEST_F(BuffTrialTest, ShowsHowBuffsAddUpAndEnd) {
    auto& screen = engine::MakeView<BuffManagerTest>(
        SceneObject::Make("screen", engine::Canvas::All().front()->Object()));
    screen.buffType->SetValue("5");
    screen.buffValue->SetValue("7");
    screen.duration->SetValue("20");
    Press(screen.add_button);
    Press(screen.add_button);
    EXPECT_TRUE(Wait([&] { return screen.totals_text->Value() == "5 = 14\n"; }))
        << screen.totals_text->Value();
    EXPECT_TRUE(Wait([&] { return screen.totals_text->Value() != "5 = 14\n"; }));
}

}  // namespace
}  // namespace game
