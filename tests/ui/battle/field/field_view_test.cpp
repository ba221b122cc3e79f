#include "ui/battle/field/field_view.h"

#include "engine/ui/look.h"
#include "tests/engine/ui/ui_test.h"
#include "ui/battle/field/field_colors.h"

namespace game {
namespace {

using engine::Area;
using engine::AreaLayout;
using engine::Rect;
using engine::Vec2;

class FieldViewTest : public engine::UiTest {
  protected:
    FieldView& field = engine::AddWidget<FieldView>(canvas.Object(), "field", AreaLayout::Fill());
};

TEST_F(FieldViewTest, AllPadsAreSeenBetweenThePanels) {
    runtime.Frame();
    for (const int count : {1, 4, 7, 15}) {
        field.Show(FieldPlan::Winding(count), {.top = 132, .right = 520, .bottom = 60});
        runtime.Frame();
        ASSERT_EQ(field.PadCount(), static_cast<size_t>(count));
        for (size_t pad = 0; pad < field.PadCount(); ++pad) {
            const Rect place = Area::Of(field.Pad(pad)->Object())->ScreenRect();
            EXPECT_GE(place.x, -1) << pad;
            EXPECT_LE(place.Max().x, 761) << pad;
            EXPECT_GE(place.y, 59) << pad;
            EXPECT_LE(place.Max().y, 720 - 131) << pad;
            EXPECT_GE(std::min(place.width, place.height), 43.9f) << "it can be touched";
        }
    }
}

TEST_F(FieldViewTest, APadIsPressedAndTakesWhatIsPulledOntoIt) {
    field.Show(FieldPlan::Winding(7), {});
    runtime.Frame();
    int pressed = -1;
    for (int pad = 0; pad < 7; ++pad) {
        field.Pad(static_cast<size_t>(pad))->clicked.Add([&pressed, pad] { pressed = pad; });
    }
    const Rect place = Area::Of(field.Pad(3)->Object())->ScreenRect();
    Tap(place.Center());
    EXPECT_EQ(pressed, 3);
    const Vec2 stone = {place.Center().x, place.y + place.height * 0.2f};
    EXPECT_EQ(field.PadAt(stone), 3);
    EXPECT_EQ(field.PadAt({5, 5}), -1);
}

TEST_F(FieldViewTest, ThePictureIsThereInTheFirstFrame) {
    field.Show(FieldPlan::Winding(3), {.colors = "snow"});
    field.Put(1, {.figure = "enemy/colossus", .ring = engine::look::gold});
    runtime.Frame();
    const engine::Pixel ground = Screen().Capture().At(1200, 40);
    EXPECT_GT(ground.b, ground.r) << "snow is blue";
    EXPECT_GT(ground.b, 100);
}

}  // namespace
}  // namespace game
