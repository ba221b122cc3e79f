#include "ui/battle/field/field_view.h"

#include "base/storage/download_manager.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/ui/look.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/support/http_server.h"
#include "tests/support/temporary_folder.h"
#include "tools/pack_content/sample_content.h"
#include "ui/base/drag_item.h"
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

TEST_F(FieldViewTest, WhoStandsOnAPadIsPulledOntoAnother) {
    field.Show(FieldPlan::Winding(4), {});
    runtime.Frame();
    const auto stone_of = [&](size_t pad) {
        const Rect place = Area::Of(field.Pad(pad)->Object())->ScreenRect();
        return Vec2{place.Center().x, place.y + place.height * 0.2f};
    };
    const Vec2 from = stone_of(0), to = stone_of(2);
    int over = -1, dropped = -1;
    const auto drag = DragItem::On(field.Pad(0));
    drag->OnOver = [&](Vec2 point) {
        over = field.PadAt(point);
        field.Hold("hero/600100", point);
    };
    drag->OnDrop = [&](Vec2 point) { dropped = field.PadAt(point); };
    drag->OnEnd = [&] { field.LetGo(); };
    Hold(from);
    Hold(from + Vec2{0, 40});
    Hold(to);
    EXPECT_EQ(over, 2);
    Hover(to);
    EXPECT_EQ(dropped, 2);
    runtime.Frame();
    EXPECT_EQ(stone_of(0), from) << "the pad itself stays";
}

// Whoever leafs through the levels sees the last one that he has asked for.
TEST_F(FieldViewTest, AMapComesLaterAndOnlyTheLatestCounts) {
    static const test::TemporaryFolder folder;
    engine::SetPersistentFolder(folder.Path());
    test::HttpServer server;
    std::vector<FileVO> files;
    for (const std::string name : {"m1", "m4"}) {
        const std::string file = engine::Concat("map/", name, ".bytes");
        server.Serve("/" + file, {.body = std::string(engine::AsText(SampleContent().Resource(file)))});
        files.push_back({.path = file, .url = server.Url("/" + file)});
    }
    MapDataConfigManager& maps = MapDataConfigManager::Instance();
    maps.Clear();
    maps.LoadDataFromURL(files);
    int shown = 0;
    field.ShowMap("m1", {}, [&] { ++shown; });
    field.ShowMap("m4", {}, [&] { ++shown; });
    EXPECT_EQ(field.PadCount(), 0);
    EXPECT_TRUE(Await([&] {
        tolvi::DownLoadManager::Instance().MainThreadUpdate();
        engine::MainThread::Pump();
        return maps.GetMap("m1") && maps.GetMap("m4") && shown > 0;
    }));
    EXPECT_EQ(shown, 1);
    EXPECT_EQ(field.PadCount(), maps.GetMap("m4")->map.di_tai->diTaiConfigVOs.Count());
    maps.Clear();
    maps.LoadDataFromURL({});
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
