#include <gtest/gtest.h>

#include "app/battles/kept_line_ups.h"
#include "app/text/text_of.h"
#include "battle/modes/wave_core.h"
#include "engine/render/world/camera.h"
#include "engine/ui/text.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/bench/bench_tips_ui.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/story/enemies_to_come.h"
#include "ui/battle/story/story_battle_ui.h"
#include "ui/battle/story/story_maps.h"

namespace game {
namespace {

using engine::Vec2;
using engine::Vec3;

// Five heroes are on the field, and the enemies come.
struct StoryBattleTest : HudTest {
    StoryBattleTest() : HudTest(Recorded("story_won"), 300) {}

    static const StoryBattleUI& Hud() { return dynamic_cast<const StoryBattleUI&>(*BattleHud::Current()); }
};

// They are still to come.
struct StoryPreparationTest : HudTest {
    explicit StoryPreparationTest(const RecordedBattle& battle = Recorded("story_won"))
        : HudTest(battle, 8) {}

    static int32_t HeroOn(int32_t pad) { return PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad); }
};

// The player takes his time.
struct StoryEquipmentTest : StoryPreparationTest {
    StoryEquipmentTest() : StoryPreparationTest(Unbegun()) {}

    static RecordedBattle Unbegun() {
        RecordedBattle battle = Recorded("story_won");
        battle.commands.pop_back();
        return battle;
    }
};

TEST_F(StoryPreparationTest, WhoStandsThereCanBeTakenBack) {
    ASSERT_NE(HeroOn(2), -1);
    const auto& hud = dynamic_cast<const StoryBattleUI&>(*BattleHud::Current());
    hud.ShowHero(HeroOn(2));
    GoOn(2);
    EXPECT_FALSE(hud.smallmapUI.Active()) << "his panel needs its place";
    Press("take_back_button");
    GoOn();
    EXPECT_EQ(HeroOn(2), -1);
    EXPECT_TRUE(hud.smallmapUI.Active());
}

TEST_F(StoryEquipmentTest, HeroesPutOnWhatLiesInTheBackpack) {
    constexpr int32_t pad = 3;
    const auto& backpack = Me().equipment_backpack;
    const int32_t count = backpack.Count();
    ASSERT_GT(count, 0);
    Press("open_button");
    GoOn();
    while (backpack.Count() > 0) {
        const int32_t left = backpack.Count();
        Drag(PixelOf(engine::Concat("bigpackequip", backpack[0]->equipment_config_id)), PixelOf(pad));
        ASSERT_EQ(backpack.Count(), left - 1);
    }
    EXPECT_EQ(Seen("no_equipment_text")->Get<engine::Text>()->Value(), TextOf("NO_EQUIPMENT_IN_STORY"));
    Store<UserCurrentDBVO>().session_id = Me().session_id;
    KeepStoryLineUp(2);
    BattleHud::Current()->ShowHero(HeroOn(pad));
    GoOn(2);
    Press("take_back_button");
    GoOn();
    EXPECT_EQ(backpack.Count(), count);

    for (const D2D_CommondVO& back : StoryLineUp(2)) SendCommand(back);  // the next time
    GoOn();
    EXPECT_EQ(backpack.Count(), 0);
}

TEST_F(StoryPreparationTest, BondsStayOpenWhenTheFightBegins) {
    Press("fetter_button");
    GoOn(300);
    ASSERT_TRUE(StoryMakeEnemyManager::Instance().IsStartBattle());
    EXPECT_TRUE(Seen("fetter_ui"));
}

TEST_F(StoryPreparationTest, NobodyIsTakenBackWhenTheFightHasBegun) {
    BattleHud::Current()->ShowHero(HeroOn(2));
    GoOn(2);
    EXPECT_TRUE(Seen("take_back_button"));
    while (!StoryMakeEnemyManager::Instance().IsStartBattle()) GoOn();
    GoOn(2);
    EXPECT_TRUE(BattleHud::Current()->operationUI.Active());
    EXPECT_FALSE(Seen("take_back_button"));
}

TEST_F(StoryBattleTest, TellsWhoIsStillToCome) {
    const StoryEnemyBarUI& bar = *Hud().storyEnemyBarUI;
    const StoryMakeEnemyManager& enemies = StoryMakeEnemyManager::Instance();
    for (int wave = 0; wave < 2; ++wave) {
        const int32_t left = enemies.GetAllEnemyCount() - enemies.GetHasMakeEnemyCount();
        ASSERT_GT(left, 0);
        EXPECT_NE(bar.enemies_left_text->Value().find(std::to_string(left)), std::string::npos);
        GoOn(60);
    }
    EXPECT_FALSE(bar.wave_faces[2]->boss_gob.Active());
    EXPECT_TRUE(bar.wave_faces[3]->boss_gob.Active()) << "the yeti";
    EXPECT_FALSE(bar.wave_faces[4].Active()) << "there are four waves";
}

TEST_F(StoryBattleTest, TellsWhoHasDoneMostAndWhichBondsThereAre) {
    const BenchTipsUI& tips = *Hud().benchTipsUI;
    GoOn(60);
    EXPECT_TRUE(RowIn<DamageRow>(tips.Object())) << "since the enemies have come";
    Press(tips.btn_fetter);
    GoOn();
    EXPECT_FALSE(RowIn<DamageRow>(tips.Object()));
}

TEST_F(StoryBattleTest, OneOfTheMapsIsThere) {
    const auto seen = [] {
        return std::vector{Hud().smallmapUI.Active(), Hud().mapUI.Active(),
                           Hud().button_open_smallmap.Active()};
    };
    using Seen = std::vector<bool>;
    EXPECT_EQ(seen(), (Seen{true, false, false}));
    Press(Hud().smallmapUI->button_openmap);
    GoOn();
    EXPECT_EQ(seen(), (Seen{false, true, false}));
    Press(Hud().mapUI->button_close);
    GoOn();
    EXPECT_EQ(seen(), (Seen{true, false, false}));
    Press(Hud().smallmapUI->button_close);
    GoOn();
    EXPECT_EQ(seen(), (Seen{false, false, true}));
    Press(Hud().button_open_smallmap);
    GoOn();
    EXPECT_EQ(seen(), (Seen{true, false, false}));
}

TEST_F(StoryBattleTest, TheMapLeadsTheEye) {
    Press(Hud().smallmapUI->button_openmap);
    GoOn();
    const FieldView& land = *Hud().mapUI->down_parent;
    const engine::Rect area = engine::Area::Of(land.Object())->ScreenRect();
    const auto eye = [] { return engine::Camera::Main()->Object().Position(); };
    const auto pixel = [&](int32_t pad) {
        const Vec2 point = land.PointOf(BattleField::Instance().FindPad(pad)->place);
        return Vec2{area.x + point.x, area.Max().y - point.y};
    };
    constexpr int32_t west = 0, east = 5;
    Hold(pixel(west));
    Hover(pixel(west));
    GoOn(10);
    const Vec3 left = eye();
    Hold(pixel(east));
    Hover(pixel(east));
    GoOn(10);
    EXPECT_GT(eye().x, left.x + 3);
    EXPECT_NEAR(eye().y, left.y, 0.01f);
}

TEST_F(StoryBattleTest, TheRowOfHeroesIsPulledAndColoursStayBesideIt) {
    const StoryBenchList& bench = *Hud().storyHerosBasicListAdapter;
    const auto cards = [&] { return RowsIn<BenchHeroCard>(*bench.cards_gob); };
    const size_t all = cards().size();
    ASSERT_GT(all, 5u);
    const int32_t hero = cards()[3]->face->Skin();
    const auto place = [&] {
        const auto* card = RowIn<BenchHeroCard>(
            *bench.cards_gob, [&](const BenchHeroCard& each) { return each.face->Skin() == hero; });
        return card ? PixelOf(*card->face) : Vec2();
    };
    const Vec2 before = place();
    Drag(before, before + Vec2{-150, 30});
    EXPECT_LT(place().x, before.x);
    EXPECT_EQ(place().y, before.y);
    constexpr size_t red = 4;
    for (int time = 0; time < 2; ++time) {
        Press(bench.color_buttons[red]);
        GoOn();
        EXPECT_LT(cards().size(), 3u);
    }
    Press(bench.color_buttons[0]);
    GoOn();
    EXPECT_EQ(cards().size(), all);
    EXPECT_EQ(place(), before) << "the row begins anew";
}

}  // namespace
}  // namespace game
