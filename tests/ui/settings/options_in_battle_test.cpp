#include "app/services/setting_manager.h"
#include "battle/modes/wave_events.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/notices/gold_boss_damage_ui.h"
#include "ui/battle/units/unit_figures.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settings/battle_setting_ui.h"
#include "ui/settings/set_mp_bar_ui.h"

namespace game {
namespace {

// What the player changes in the middle of a battle is seen there at once.
class OptionsInBattleTest : public HudTest {
  protected:
    OptionsInBattleTest() : HudTest(Recorded("gve_won"), 30) {}

    SettingManager& settings = SettingManager::Instance();
};

TEST_F(OptionsInBattleTest, TheCameraComesNearer) {
    const auto height = [&] {
        GoOn(60);
        return CameraMove::Current()->Object().Position().y;
    };
    settings.Change(Option::camera_distance_type, 0);
    const float far = height();
    settings.Change(Option::camera_distance_type, 2);
    EXPECT_LT(height(), far - 3);
}

TEST_F(OptionsInBattleTest, FiguresTakeLessToDraw) {
    struct Drawn {
        size_t corners = 0, groups = 0;
    };
    const auto draw = [] {
        engine::DrawQueue world;
        engine::PaintList above;
        StageTexts texts;
        const StageFrame frame(world, above, texts, engine::Camera::Main()->Sight(), 0.01f);
        UnitFigures& figures = UnitFigures::Instance();
        figures.Draw(frame, {{.figure = figures.Find("enemy/moss"),
                              .place = BattleField::Instance().Pads().front().place}});
        Drawn drawn;
        for (const engine::DrawQueue::Group& group : world.Groups()) {
            if (group.instances.empty()) continue;
            drawn.corners += group.mesh->Vertices().size() * group.instances.size();
            ++drawn.groups;
        }
        return drawn;
    };
    size_t corners = 0;
    for (const int32_t quality : {0, 1, 2}) {
        settings.Change(Option::image_quality, quality);
        EXPECT_GT(draw().corners, std::exchange(corners, draw().corners)) << quality;
    }
    settings.Change(Option::is_requires_depth_texture, 1);
    EXPECT_EQ(draw().groups, 2u) << "and a shadow";
    settings.Change(Option::is_requires_depth_texture, 0);
    EXPECT_EQ(draw().groups, 1u);
}

TEST_F(OptionsInBattleTest, TheBoardOfTheGoldenStatueGoes) {
    EVENT_DEFINE::GOLD_BOSS_COMMING.Raise();
    GoOn();
    EXPECT_TRUE(RowIn<GoldBossDamageItem>(BattleHud::Current()->Object()));
    settings.Change(Option::is_show_gold_boss_damage_tpye, 0);
    GoOn();
    EXPECT_FALSE(RowIn<GoldBossDamageItem>(BattleHud::Current()->Object()));
}

TEST_F(OptionsInBattleTest, ManaBarsAreChosenThereToo) {
    BattleSettingUI& window = *BattleHud::Current()->settingUI;
    window.Open(1);
    window.SetChooseObj(static_cast<int32_t>(OptionPage::Fighting));
    const auto row = [&] {
        return RowIn<OptionView>(window.Object(), [](const OptionView& view) {
            return view.Object().Name() == "OPTION_MANA_HEROES";
        });
    };
    ASSERT_TRUE(Wait([&] { return row() != nullptr; }));
    Touch(row()->row_button);
    EXPECT_TRUE(Wait([] { return HallScreens::Held<SetMPBarPopUI>().Active(); }));
    Touch(HallScreens::Held<SetMPBarPopUI>()->button_close);
}

}  // namespace
}  // namespace game
