#include <algorithm>
#include <gmock/gmock.h>
#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/growth/quality_effect_row.h"
#include "ui/heroes/hero_skill_and_fetter_tips_ui.h"
#include "ui/heroes/skill_row.h"
#include "ui/heroes/team_fetters.h"
#include "ui/heroes/traits/hero_info_skill_fetter_detail_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

class TraitsTest : public ScreenTest {
  protected:
    static engine::Widget<HeroSkillAndFetterTipsUI> Tips() {
        return HallScreens::Held<HeroSkillAndFetterTipsUI>();
    }
};

// Wherever a skill or a bond is shown, a touch tells all of it.
TEST_F(TraitsTest, ATouchTellsMore) {
    LoadScene("main");
    auto& skill = engine::MakeView<SkillRow>(SceneObject::Make("skill", root));
    skill.SetData({"fireball", 602400, 0});
    skill.btn_click->clicked.Raise();
    ASSERT_TRUE(Wait([] { return Tips().Active(); }));
    EXPECT_EQ(Tips()->skillTipsUI->skill_name->Value(), skill.name_text->Value());
    EXPECT_FALSE(Tips()->fetterTipsUI.Active());

    auto& bond = engine::MakeView<FetterItem>(SceneObject::Make("bond", root));
    bond.SetData(Bond::Of("alley"));
    bond.btn_open_tips->clicked.Raise();
    ASSERT_TRUE(Wait([] { return Tips()->fetterTipsUI.Active(); }));
    EXPECT_FALSE(Tips()->skillTipsUI.Active());
    Tips()->Close();
    EXPECT_FALSE(Tips().Active());
}

TEST_F(TraitsTest, EachSkillIsReadToItsEndInANarrowRow) {
    auto& skill = engine::MakeView<SkillRow>(SceneObject::Make("skill", root));
    engine::Area& row = *engine::Area::Of(skill.Object());
    row.SetSize({248, 0});
    skill.SetData({"fireball", 602400, 0});
    const float usual = row.Size().y;
    float highest = usual;
    for (int32_t hero = 600100; hero <= 604800; hero += 100) {
        const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(hero);
        ASSERT_TRUE(look) << hero;
        skill.SetData({look->skill_id, hero, 0});
        EXPECT_EQ(skill.desc_text->FittingBytes(), skill.desc_text->Value().size())
            << skill.desc_text->Value();
        highest = std::max(highest, row.Size().y);
    }
    EXPECT_GT(highest, usual);
    skill.SetData({"fireball", 602400, 0});
    EXPECT_EQ(row.Size().y, usual);
}

TEST_F(TraitsTest, AllOfABondAreSeenInANarrowRow) {
    auto& bond = engine::MakeView<FetterItem>(SceneObject::Make("bond", root));
    engine::Area& row = *engine::Area::Of(bond.Object());
    for (const float width : {248.0f, 332.0f}) {
        row.SetSize({width, row.Size().y});
        bond.SetData(Bond::Of("elements"));
        runtime.Frame();
        const std::vector<FetterNameItem*> heroes = RowsIn<FetterNameItem>(bond.Object());
        ASSERT_EQ(heroes.size(), 5u);
        for (const FetterNameItem* hero : heroes) {
            const engine::Rect face = engine::Area::Of(hero->color_icon->Object())->ScreenRect();
            EXPECT_LE(face.x + face.width, row.ScreenRect().x + width) << width;
            EXPECT_FLOAT_EQ(face.width, face.height) << width;
        }
    }
}

// A bond that can't be formed this season isn't shown, and the others are numbered without it.
TEST_F(TraitsTest, ATeamSeesWhoWouldCompleteABond) {
    auto& panel = engine::MakeView<TeamRightDownInfo>(SceneObject::Make("panel", root));
    HeroCollection& heroes = Store<HeroCollection>();
    const std::vector<int32_t> season = std::exchange(heroes.all_hero_list, {603800});
    panel.Refresh(603800, {603800});
    EXPECT_FALSE(panel.heroFetterItems[0].Active()) << "603900 isn't of this season";
    heroes.all_hero_list = {603800, 603900};
    panel.is_there = [](int32_t hero) { return hero == 603900; };
    std::vector<int32_t> touched;
    panel.hero_touched = [&](int32_t hero) { touched.push_back(hero); };
    panel.Refresh(603800, {603800});
    ASSERT_TRUE(panel.heroFetterItems[0].Active());
    EXPECT_FALSE(panel.heroFetterItems[1].Active());
    for (const FetterNameItem* hero : RowsIn<FetterNameItem>(panel.heroFetterItems[0]->Object()))
        hero->btn_open_hero_info->clicked.Raise();
    EXPECT_THAT(touched, ElementsAre(603900)) << "the other one can't join";
    panel.Refresh(TeamRightDownInfo::nobody, {});
    EXPECT_FALSE(panel.heroFetterItems[0].Active());
    heroes.all_hero_list = season;
}

TEST_F(TraitsTest, AllOfAHeroStandsBesideTheChosenOne) {
    constexpr int32_t sorceress = 601900, partner = 601200;
    HeroCollection& heroes = Store<HeroCollection>();
    const std::vector<int32_t> season = std::exchange(heroes.all_hero_list, {sorceress, partner});
    auto& window = engine::MakeView<HeroInfoSkillFetterDetailUI>(SceneObject::Make("window", root));
    window.Open(sorceress, false, "starlight");
    EXPECT_TRUE(window.fetter_info.Active());
    const auto rows = RowsIn<HeroInfoFetterDetailItem>(window.Object());
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_TRUE(rows[1]->choose_gob.Active());
    rows[0]->btn_click->clicked.Raise();
    EXPECT_TRUE(window.skill_info.Active());
    EXPECT_FALSE(window.fetter_info.Active());
    EXPECT_TRUE(rows[0]->choose_gob.Active());
    heroes.all_hero_list = season;
}

// In somebody's home he is another player's.
TEST_F(TraitsTest, AQualityIsToldForTheHeroWhoIsLookedAt) {
    constexpr int32_t hero = 600100, quality = 3;
    LoadScene("main");
    ASSERT_LT(Store<HeroCollection>().GetHeroCardQuality(hero), quality);
    auto& row = engine::MakeView<QualityEffectRow>(SceneObject::Make("row", root));
    row.SetData(QualityEffectRow::EffectsOf(hero, quality).front());
    EXPECT_EQ(row.name_text->FittingBytes(), row.name_text->Value().size()) << "on two lines";
    row.btn_click->clicked.Raise();
    const auto window = [] { return HallScreens::Held<HeroInfoLevelSkillDetail>(); };
    ASSERT_TRUE(Wait([&] { return window().Active(); }));
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    std::vector<std::string> marks;
    for (const QualityEffectRow* one : RowsIn<QualityEffectRow>(window()->Object()))
        marks.push_back(one->reached_icon->CurrentSprite().name);
    EXPECT_EQ(std::ranges::count(marks, "check-mark"), 2) << "those of the qualities 0 and 3";
}

}  // namespace
}  // namespace game
