#include "battle/combat/heroes/basic_hero_manager.h"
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

TEST_F(HeroNamesTest, LongNamesOfPlayersLieBesideEachOther) {
    for (const int32_t hero : BasicHeroManager::Instance().GetHeroes()) {
        const int32_t owner = BasicHeroManager::Instance().GetHero(hero)->player_session_id;
        PlayerInGameManager::GetPlayer(owner)->name = "一二三四五六七八九十甲乙丙丁";
    }
    HeroModeManager::Instance().Clear();
    GoOn(1);
    engine::DrawQueue world;
    engine::PaintList above;
    StageTexts texts;
    const StageFrame frame(world, above, texts, engine::Camera::Main()->Sight(), 1.0f / 30);
    HeroModeManager::Instance().Draw(frame);

    std::vector<engine::Rect> plates;
    for (const engine::PaintList::Run& run : above.Runs()) {
        if (run.kind != engine::QuadKind::Box) continue;
        for (const engine::Quad& quad : above.Quads(run)) {
            const engine::Rect plate = {quad.min.x, quad.min.y, quad.max.x - quad.min.x,
                                        quad.max.y - quad.min.y};
            constexpr float longest_of_heroes = 60;
            if (plate.width <= longest_of_heroes) continue;
            for (const engine::Rect& other : plates) {
                const engine::Rect common = Intersection(plate, other);
                constexpr float soft_edges = 4;
                EXPECT_TRUE(common.width <= soft_edges || common.height <= soft_edges)
                    << "at " << common.x << ", " << common.y;
            }
            plates.push_back(plate);
        }
    }
    EXPECT_GT(plates.size(), 5u);
}

}  // namespace
}  // namespace game
