#include "app/services/setting_manager.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/stage_texts.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {
namespace {

// A raid with heroes on nearly every pad.
class HeroNamesTest : public HudTest {
  protected:
    HeroNamesTest() : HudTest(Recorded("raid_won"), Recorded("raid_won").frames - 1) {}
};

// Where all of them look alike.
TEST_F(HeroNamesTest, OthersAreNamedInRaidsOnlyWherePicturesAreSimple) {
    const auto drawn = [&](int32_t quality) {
        SettingManager::Instance().Change(Option::image_quality, quality);
        HeroModeManager::Instance().Clear();
        GoOn(1);
        engine::DrawQueue world;
        engine::PaintList above;
        StageTexts texts;
        HeroModeManager::Instance().Draw(
            StageFrame(world, above, texts, engine::Camera::Main()->Sight(), 1.0f / 30));
        size_t count = 0;
        for (const engine::PaintList::Run& run : above.Runs()) count += run.count;
        return count;
    };
    constexpr int32_t simple = 1, best = 2;
    EXPECT_GT(drawn(simple), drawn(best));
}

}  // namespace
}  // namespace game
