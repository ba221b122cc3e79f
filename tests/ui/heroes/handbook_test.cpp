#include <gmock/gmock.h>

#include "app/scripts/script_events.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/trials/hear.h"
#include "engine/templates/view_template.h"
#include "net/messages/gve.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/heroes/attribute_panel.h"
#include "ui/heroes/detail/hero_preview_ui.h"
#include "ui/heroes/detail/script_pages.h"
#include "ui/heroes/growth/growth_effects.h"
#include "ui/heroes/growth/hero_info_attr.h"
#include "ui/heroes/growth/hero_level_up_ui.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/main/main_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr int32_t blue = 603600, purple = 602800, orange = 601900, red = 600300, missing = 600400;

class HandbookTest : public ScreenTest {
  protected:
    HandbookTest() {
        heroes.all_hero_list = {blue, purple, orange, red, missing};
        heroes.heroStateInfo = {};
        heroes.heroStateInfo.ordinary_hero_list = {missing};
        heroes.gve_card_package = {};
        heroes.gve_card_num_map = {};
        heroes.hero_exp_pool = 0;
        for (const int32_t id : {blue, purple, orange, red}) heroes.gve_card_package[id].count = -1;
    }
    ~HandbookTest() override { heroes = HeroCollection(); }

    HeroCollection& heroes = Store<HeroCollection>();
};

TEST_F(HandbookTest, ThoseComeFirstForWhomSomethingCanBeDone) {
    EXPECT_THAT(HandbookFilter::Known(), ElementsAre(blue, purple, orange, red, missing));
    heroes.heroStateInfo.ordinary_hero_list.clear();
    EXPECT_THAT(HandbookFilter::Known(), ElementsAre(blue, purple, orange, red));

    const std::vector<int32_t> all = heroes.all_hero_list;
    EXPECT_THAT(HandbookFilter().Apply(all), ElementsAre(red, orange, purple, blue, missing));
    heroes.gve_card_package[blue].level = 60;  // the highest one
    heroes.hero_exp_pool = 90;                 // enough for the purple one
    EXPECT_EQ(HandbookFilter().Apply(all).front(), purple);
    const struct {
        HandbookFilter filter;
        std::vector<int32_t> shown;
    } cases[] = {
        {{.colour = 3}, {red, missing}},
        {{.colour = 3, .only_owned = true}, {red}},
        {{.attribute = 1}, {purple, blue}},
        {{.type = 3}, {red, missing}},
        {{.order = HandbookFilter::high_levels}, {blue, purple, red, orange, missing}},
    };
    for (const auto& c : cases) EXPECT_EQ(c.filter.Apply(all), c.shown);
}

// The levels of beginners are cheap: without this the hall would always be red.
TEST_F(HandbookTest, TheHallMarksMoreThanALevel) {
    heroes.hero_exp_pool = 60;
    EXPECT_EQ(heroes.GetState(blue), 1);
    EXPECT_FALSE(MainUI::IsHasHeroLevelUp());
    heroes.gve_card_num_map[blue] = 20;
    EXPECT_EQ(heroes.GetState(blue), 3);
    EXPECT_TRUE(MainUI::IsHasHeroLevelUp());
}

TEST_F(HandbookTest, AStepTellsWhatItCostsAndWhatIsInTheWay) {
    using To = HeroStep::To;
    EXPECT_EQ(HeroStep::ToLevel(missing).to, To::Nothing);
    EXPECT_EQ(HeroStep::ToLevel(blue).experience, 60);
    EXPECT_EQ(HeroStep::ToLevel(blue).Missing()->item_id, HeroStep::experience_item);
    EXPECT_EQ(HeroStep::ToBreak(blue).level, 5);

    heroes.gve_card_package[blue].level = 4;
    const HeroStep step = HeroStep::ToLevel(blue);
    EXPECT_EQ(step.to, To::Break);
    Store<Backpack>().items = {{.pid = 100004, .num = 6}, {.pid = 100003, .num = 1}};
    EXPECT_EQ(step.Missing(0)->item_id, 100003);
    EXPECT_EQ(step.Missing(0)->item_count, 3) << "of four";
    EXPECT_FALSE(step.Missing()) << "the other kind will do";
    auto& price = engine::MakeView<GrowthCost>(SceneObject::Make("price", root));
    price.Show(step);
    EXPECT_FALSE(price.growthButton->btn_break->Interactable());
    runtime.Frame();
    Tap(engine::Area::Of(price.item_checks[1]->Object())->ScreenRect().Center());
    EXPECT_TRUE(price.growthButton->btn_break->Interactable());
    EXPECT_TRUE(price.cost_items[0].Active());

    heroes.gve_card_package[blue].level = 10;
    EXPECT_EQ(HeroStep::ToLevel(blue).needed_quality, 1);
    EXPECT_FALSE(HeroStep::ToLevel(blue).IsOpen());
    price.Show(HeroStep::ToLevel(blue));
    EXPECT_FALSE(price.cost_items[0].Active()) << "he needs another quality first";
    heroes.gve_card_num_map[blue] = 20;
    EXPECT_EQ(HeroStep::Best(blue).to, To::Quality);
    heroes.gve_card_package[blue].quality = 5;
    EXPECT_EQ(HeroStep::ToQuality(blue).to, To::Nothing);
    heroes.gve_card_package[blue].hero_resonance = true;
    heroes.gve_card_package[blue].reality_level = 10;
    EXPECT_FALSE(HeroStep::ToLevel(blue).is_lent) << "nobody lifts him higher than he is";
    heroes.gve_card_package[blue].reality_level = 9;
    EXPECT_TRUE(HeroStep::ToLevel(blue).is_lent);
    EXPECT_FALSE(HeroStep::ToLevel(blue).IsOpen());
    price.Show(HeroStep::ToLevel(blue));
    EXPECT_EQ(price.title_text->Value(), "等级来自共鸣");
}

TEST_F(HandbookTest, AHeroShowsWhatHeHasLearned) {
    heroes.gve_card_package[blue].exp = 15;
    heroes.hero_exp_pool = 100;
    auto& page = engine::MakeView<HeroInfoAttr>(SceneObject::Make("page", root));
    page.Open(blue);
    EXPECT_EQ(page.hero_exp_text->Value(), "15 / 60");
    EXPECT_FLOAT_EQ(page.exp_bar->Value(), 0.25F);
    EXPECT_EQ(page.lvup_exp_text->Value(), "100 / 45");
}

TEST_F(HandbookTest, APressForALevelNeverPaysABreak) {
    heroes.gve_card_package[blue].level = 2;
    heroes.hero_exp_pool = 100'000;
    Store<Backpack>().items = {{.pid = 100003, .num = 60}};
    Store<UserCurrentDBVO>().resources[0] = 1'000'000;
    auto& button = engine::MakeView<GrowthButton>(SceneObject::Make("growth", root));
    const auto presses = [&](int count) {
        sent.clear();
        for (int press = 0; press < count; ++press) button.btn_levelUp->clicked.Raise();
        return sent.size();
    };
    button.Show(HeroStep::ToLevel(blue));
    EXPECT_EQ(presses(5), 2u) << "the third would be a break";
    for (const int32_t level : {3, 4}) {
        heroes.gve_card_package[blue].level = level;
        button.Show(HeroStep::ToLevel(blue));
        game::Hear(S2C_MESSAGE_TYPE::GVE_HERO_LEVEL_UP);
    }
    ASSERT_EQ(button.Step().to, HeroStep::To::Break);
    const auto tap = [&](const Widget<Button>& one) {
        sent.clear();
        Tap(engine::Area::Of(one->Object())->ScreenRect().Center());
        return sent.size();
    };
    EXPECT_EQ(tap(button.btn_levelUp), 0u) << "he may still be tapping";
    EXPECT_EQ(tap(button.btn_break), 1u);
}

// Also when he has tapped before, and the answers take longer than that.
TEST_F(HandbookTest, WhoHoldsTheButtonRaisesOneLevelAfterTheOther) {
    heroes.gve_card_package[blue].level = 5;
    heroes.hero_exp_pool = 10'000'000;
    auto& button = engine::MakeView<GrowthButton>(SceneObject::Make("growth", root));
    button.Show(HeroStep::ToLevel(blue));
    runtime.Frame();
    const engine::Vec2 place = engine::Area::Of(button.btn_levelUp->Object())->ScreenRect().Center();
    const auto hold = [&](int frames) {
        sent.clear();
        for (int frame = 0; frame < frames; ++frame) Hold(place);
        return sent.size();
    };
    for (int tap = 0; tap < 2; ++tap) button.btn_levelUp->clicked.Raise();
    EXPECT_EQ(hold(40), 1u);
    for (int32_t level = 6; level <= 8; ++level) {
        heroes.gve_card_package[blue].level = level;
        button.Show(HeroStep::ToLevel(blue));
        game::Hear(S2C_MESSAGE_TYPE::GVE_HERO_LEVEL_UP);
    }
    EXPECT_EQ(hold(12), 1u);
    sent.clear();
    Hover(place);
    EXPECT_EQ(sent.size(), 1u) << "letting go is a click";
}

TEST_F(HandbookTest, ALevelBringsAsMuchAsItHasPromised) {
    auto& panel = engine::MakeView<AttributePanel>(SceneObject::Make("attributes", root));
    const auto number = [&](const char* row, const Widget<Text> AttributeRow::*text) {
        const AttributeRow* shown = RowIn<AttributeRow>(
            panel.Object(), [&](const AttributeRow& one) { return one.Object().Name() == row; });
        std::string digits = shown ? (shown->*text)->Value() : "";
        std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
        return digits.empty() ? 0 : std::stoi(digits);
    };
    for (const char* row : {"attack", "strength", "agility", "ntelligence"}) {
        int promised = 0;
        for (int32_t level = 0; level < 20; ++level) {
            panel.Show({.skin = red, .level = level, .has_next = true});
            const int value = number(row, &AttributeRow::value_text);
            if (level > 0) EXPECT_EQ(value, promised) << row << " at level " << level;
            EXPECT_GT(value, 0);
            promised = value + number(row, &AttributeRow::add_text);
        }
    }
    EXPECT_EQ(number("crit_chance", &AttributeRow::value_text), 10) << "a tenth, which the tables promise";
}

TEST_F(HandbookTest, WhatALevelBringsEndsWithTheAttack) {
    LoadScene("main");
    heroes.gve_card_package[orange].level = 2;
    GrowthEffects::ShowLevel(orange);
    std::vector<std::string> told;
    const auto is_told = [&] {
        for (SceneObject* label : MainSceneCanvasUI::Instance()->tipUI->Object().Children()) {
            if (!label->Active()) continue;
            const std::string text = label->GetBelow<engine::Text>(true)->Value();
            if (std::find(told.begin(), told.end(), text) == told.end()) told.push_back(text);
        }
        return !told.empty() && told.back().starts_with("攻击 +");
    };
    EXPECT_TRUE(Wait(is_told));
    EXPECT_EQ(told.size(), 4u);
}

TEST_F(HandbookTest, TheWindowHasAPageForEachTab) {
    SceneObject& object = SceneObject::Make("view", root);
    HeroHandbookUI& handbook = engine::MakeView<HeroHandbookUI>(object);
    handbook.Open(orange);
    runtime.Frame();
    handbook.Choose(orange);
    HeroInfoPopUI& window = *handbook.heroInfoPopUI;
    ASSERT_TRUE(window.Visible());
    const auto page = [&](const char* name) {
        const SceneObject* found = window.pages_gob->Find(name);
        return found && found->Active();
    };
    EXPECT_TRUE(page("HeroInfoAttr"));
    window.SetPage(HeroPages::quality);
    EXPECT_TRUE(page("HeroLevelUpUI"));
    EXPECT_FALSE(page("HeroInfoAttr"));

    // On the same page to the next one of the list, and not beyond its ends.
    for (int presses = 0; presses < 7; ++presses) {
        runtime.Frame();
        window.right_button->clicked.Raise();
    }
    EXPECT_EQ(window.GetSelectHeroId(), handbook.choose_card_list.back());
    EXPECT_TRUE(page("HeroLevelUpUI"));
    handbook.OnOpenHeroInfo(orange, HeroPages::souls);
    EXPECT_TRUE(page("HeroInfoAttr")) << "he doesn't have the other one";

    // However the player leaves, no window in it waits for his return.
    handbook.gveHeroCrownUI->Open();
    handbook.Close();
    handbook.Open(orange);
    EXPECT_FALSE(handbook.gveHeroCrownUI.Active());
    handbook.OnOpenHeroInfo(orange, HeroPages::attributes);
    window.close_button->clicked.Raise();
    EXPECT_FALSE(window.Visible());
    EXPECT_TRUE(handbook.hero_list_gob->Active());
}

// With scripts their pages take the place of ours: one for the best heroes, another one for all others.
TEST_F(HandbookTest, ScriptsDrawTheirOwnPagesOfAHero) {
    EXPECT_FALSE(ScriptPages::Draw(HeroPages::accessories));
    const RunningTestScripts scripts;
    TestScripts::calls.clear();
    EXPECT_TRUE(ScriptPages::Draw(HeroPages::accessories));
    EXPECT_FALSE(ScriptPages::Draw(HeroPages::souls));
    ScriptPages::Show(HeroPages::accessories, 601900);
    ScriptPages::Show(HeroPages::accessories, 600300);
    ScriptPages::Show(HeroPages::equipment, 601900);
    ScriptPages::Show(HeroPages::souls, 601900);
    EXPECT_THAT(TestScripts::calls,
                testing::ElementsAre("screens.10 601900", "screens.18 600300", "screens.6 601900"));
}

TEST_F(HandbookTest, AModelTurnsWithTheFingerThatPullsIt) {
    HeroPreviewUI& preview = engine::MakeView<HeroPreviewUI>(SceneObject::Make("view", root));
    preview.hero_model = &SceneObject::Make("model", *preview.preview_parent);
    runtime.Frame();
    const engine::Vec2 finger = engine::Area::Of(*preview.preview_parent)->ScreenRect().Center();
    Hold(finger);
    Hold(finger + engine::Vec2{60, 0});
    Hover(finger + engine::Vec2{60, 0});
    EXPECT_NE(preview.hero_model->Forward().x, 0);
}

}  // namespace
}  // namespace game
