#include <gmock/gmock.h>

#include "app/scripts/script_events.h"
#include "app/stores/player/function_opening.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/heroes/bonuses/equipment_bonus.h"
#include "ui/home/home_hero_info.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int32_t priest = 602200;

S2C_OthersHomeHeroInfo Dressed() {
    S2C_OthersHomeHeroInfo hero{
        .hero_info = {.hero_id = priest, .level = 28, .quality = 3, .wear_skin_id = priest},
        .hero_equip_map = {{1, {.id = 2000001}}, {2, {.id = 2000002}}},
        .accessory_infos = {{.site = 1, .config_id = 1900001, .star = 2}},
        .soul_info = {.pos_map = {{0,
                                   {.unlock = 1,
                                    .buffs = {{.id = 101, .val = 12000, .score = 250},
                                              {.id = 121, .val = 15000}}}}}},
        .rune_infos = {{.site = 2, .level = 3, .buffs = {2101, 9}}},
        .hero_cell_level_map = {{1, 99}}};
    return hero;
}
const S2C_HomeFunctionUnlockInfo everything{
    .soul_unlock_flag = true, .accessory_unlock_flag = {{true}}, .rune_unlock_flag = {{true}}};

class HomeHeroTest : public ScreenTest {
  protected:
    HomeHeroTest() : view(engine::MakeView<HomeHeroInfoUI>(SceneObject::Make("view", root))) {
        Store<FunctionOpening>().function_off = std::vector<int32_t>{66};
        view.Object().SetActive(false);
    }
    void Open(const S2C_OthersHomeHeroInfo& hero, const S2C_HomeFunctionUnlockInfo& unlocked = everything) {
        view.Open(hero, 2, unlocked);
        view.ShowHeroPreview();
        Draw();
    }
    void SeePage(const Widget<Button>& button) {
        WaitForNextTap();
        Press(button);
        Draw();
    }
    void Draw() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    }
    // What his things come to, as it's seen.
    std::vector<std::string> Bonuses() {
        std::vector<std::string> lines;
        for (const auto* row : RowsIn<HeroSoulBuffDetailItem>(view.soulBuffDetailUI->Object()))
            lines.push_back(row->desc_text->Value() + row->value_text->Value());
        return lines;
    }

    HomeHeroInfoUI& view;
};

TEST_F(HomeHeroTest, EachPageTellsWhatHeWearsAndWhatThatComesTo) {
    Open(Dressed());
    EXPECT_EQ(view.infoAttr->hero_level->Value(), "29");
    EXPECT_TRUE(view.skill_gob->Visible());
    EXPECT_FALSE(view.soulBuffDetailUI->Visible());

    SeePage(view.equip_button);
    EXPECT_FALSE(view.skill_gob->Visible());
    const auto places = RowsIn<HomeHeroEquipSiteItem>(view.equipUI->Object());
    ASSERT_EQ(places.size(), 4u);
    EXPECT_EQ(places[0]->part_level_text->Value(), "+99") << "beyond the highest level";
    EXPECT_TRUE(places[1]->equip_item->Visible());
    EXPECT_FALSE(places[2]->equip_item->Visible());
    EXPECT_THAT(Bonuses(), ElementsAre("伤害 +2%")) << "two pieces are a suit";

    SeePage(view.accessories_button);
    EXPECT_TRUE(view.accessoriesUI->items[0]->add_gob->Visible());
    EXPECT_EQ(view.accessoriesUI->items[1]->name_text->Value(), "熔金戒");
    SeePage(view.accessoriesUI->items[0]->btn_click);
    EXPECT_EQ(view.accessoriesUI->GetChooseSite(), 0);
    SeePage(view.accessoriesUI->items[1]->btn_click);
    EXPECT_EQ(view.accessoriesUI->GetChooseSite(), 1);
    SeePage(view.accessoriesUI->items[0]->btn_click);
    EXPECT_EQ(view.accessoriesUI->GetChooseSite(), 1) << "nothing is worn there";
    EXPECT_EQ(Bonuses().size(), 4u);

    SeePage(view.hero_soul_button);
    EXPECT_EQ(view.heroSoulUI->items[0]->score_text->Value(), "250");
    EXPECT_TRUE(view.heroSoulUI->items[2]->lock_gob->Visible()) << "opens at level 30";
    EXPECT_THAT(Bonuses(), testing::IsSupersetOf({"法术伤害 +1.2%", "普通攻击伤害 +1.5%"}));

    SeePage(view.rune_button);
    EXPECT_TRUE(view.runeUI->runeCells[0]->lockedGo->Visible());
    EXPECT_EQ(view.runeUI->runeCells[1]->tempProperty[0]->property->Value(), "攻击 +88");
    EXPECT_THAT(Bonuses(), ElementsAre("攻击+88"));
}

TEST_F(HomeHeroTest, NothingIsNextAfterTheHighestLevel) {
    S2C_OthersHomeHeroInfo hero = Dressed();
    Open(hero);
    EXPECT_TRUE(view.infoAttr->next_text->Visible());
    hero.hero_info.level = 60;
    hero.hero_info.quality = 5;
    Open(hero);
    EXPECT_FALSE(view.infoAttr->next_text->Visible());
}

// Somebody else has been looked at before.
TEST_F(HomeHeroTest, NothingStaysOfTheHeroBefore) {
    constexpr int32_t lion = 602000;
    Open(Dressed());
    for (const Widget<Button>& page :
         {view.equip_button, view.accessories_button, view.hero_soul_button, view.rune_button}) {
        SeePage(page);
        Open(Dressed());
        EXPECT_THAT(Bonuses(), testing::Not(IsEmpty())) << "the same page, of another hero";
        Open({.hero_info = {.hero_id = lion, .level = 0, .wear_skin_id = lion}});
        EXPECT_THAT(Bonuses(), IsEmpty());
    }
    EXPECT_TRUE(view.runeUI->runeCells[1]->lockedGo->Visible());
}

TEST_F(HomeHeroTest, TheListOfASoulIsOfTheHeroWhoIsLookedAt) {
    constexpr int32_t lion = 602000;
    Open(Dressed());
    SeePage(view.hero_soul_button);
    HomeHeroSoulUI& souls = *view.heroSoulUI;
    EXPECT_EQ(souls.soulInfoUI->score_text->Value(), "250");
    Press(souls.close_buff_button);
    Open({.hero_info = {.hero_id = lion, .level = 28, .wear_skin_id = lion}});
    SeePage(view.hero_soul_button);
    EXPECT_FALSE(souls.buff_list_gob.Active()) << "he has closed it";
    Press(souls.open_buff_button);
    EXPECT_EQ(souls.soulInfoUI->score_text->Value(), "0");
    EXPECT_EQ(souls.GetCurrentSoulIndex(), 0);
}

TEST_F(HomeHeroTest, TheOpenPlacesOfASoulAddToItBelowItsCard) {
    S2C_OthersHomeHeroInfo hero = Dressed();
    hero.soul_info.pos_map[0].unlock = 0b11;
    Open(hero);
    SeePage(view.hero_soul_button);
    EXPECT_EQ(view.heroSoulUI->items[0]->base_buff_text->Value(), "全属性 +10");
    EXPECT_EQ(view.heroSoulUI->soulInfoUI->base_buff_text->Value(), "全属性 +15");
}

TEST_F(HomeHeroTest, PagesThatItsOwnerHasNotOpenedAreClosed) {
    Open(Dressed());
    SeePage(view.hero_soul_button);
    Open(Dressed(), {.accessory_unlock_flag = {{false}, {true}}});
    for (const Widget<Button>& button : {view.accessories_button, view.hero_soul_button, view.rune_button})
        EXPECT_FALSE(button.Active());
    EXPECT_TRUE(view.infoAttr->Visible()) << "the page that was seen is gone";
}

TEST_F(HomeHeroTest, HisShelfHearsOfHim) {
    std::vector<std::pair<int32_t, bool>> heard;
    Hear(EVENT_DEFINE::HOME_SHOW_HERO_INFO, Callback<void(int32_t, bool)>([&](int32_t slot, bool is_shown) {
             heard.emplace_back(slot, is_shown);
         }));
    view.Close();
    EXPECT_THAT(heard, IsEmpty()) << "nobody is there";
    Open(Dressed());
    SeePage(view.equip_button);
    SeePage(view.close_button);
    EXPECT_THAT(heard, ElementsAre(std::pair(2, true), std::pair(2, false)));
    Open(Dressed());
    EXPECT_TRUE(view.infoAttr->Visible()) << "it begins anew";
}

TEST_F(HomeHeroTest, HeGrowsOutOfHisPlaceThere) {
    Open(Dressed());
    const engine::Area& hero = *engine::Area::Of(*view.hero_preview_parent);
    const engine::Rect at_last = hero.ScreenRect(), shelf = {700, 400, 60, 80};
    view.GrowFrom(shelf);
    EXPECT_NEAR(hero.ScreenRect().height, shelf.height, 1);
    const float pixels = at_last.width / hero.Size().x;  // a point
    EXPECT_LT(Distance(hero.ScreenRect().Center() + hero.Shift() * pixels, shelf.Center()), 1);
    for (int frame = 0; frame < 30; ++frame) runtime.Frame(1.0 / 60);
    EXPECT_EQ(hero.ScreenRect(), at_last);
    EXPECT_EQ(hero.Shift(), engine::Vec2());
}

TEST_F(HomeHeroTest, ScriptsDrawAccessoriesUnlessThatIsOff) {
    std::vector<int32_t> opened;
    Hear(EVENT_DEFINE::YVK_OPEN_UI,
         Callback<void(int32_t, int32_t)>([&](int32_t screen, int32_t) { opened.push_back(screen); }));
    Open(Dressed());
    SeePage(view.accessories_button);
    EXPECT_THAT(opened, IsEmpty());
    Store<FunctionOpening>().function_off = std::vector<int32_t>();
    SeePage(view.attr_button);
    SeePage(view.accessories_button);
    EXPECT_THAT(opened, ElementsAre(11));
    EXPECT_FALSE(view.accessoriesUI->Visible());
    EXPECT_FALSE(view.soulBuffDetailUI->Visible());
}

// A server may know more than this client.
TEST_F(HomeHeroTest, UnknownThingsAreLeftOut) {
    Open({.hero_info = {.hero_id = 1, .level = 500, .quality = 90, .wear_skin_id = 1},
          .hero_equip_map = {{1, {.id = 77, .buffs = {{.type = 1, .buf = 78, .val = 1}}}}},
          .accessory_infos = {{.site = 9, .config_id = 79, .star = -1}},
          .soul_info = {.pos_map = {{40, {.unlock = -1, .buffs = {{.id = 80}}}}}, .slot_unlock = -1},
          .rune_infos = {{.site = -1, .level = 81}},
          .wing_info = {.wing_id = 82}});
    for (const Widget<Button>& page : {view.level_up_button, view.equip_button, view.accessories_button,
                                       view.hero_soul_button, view.rune_button}) {
        SeePage(page);
        EXPECT_THAT(Bonuses(), IsEmpty());
    }
}

TEST_F(HomeHeroTest, EquipmentAddsUpByKind) {
    GvePetConfigVO table;
    const auto add = [&](int32_t id, std::vector<int32_t> types, int32_t val_type, int32_t value) {
        PetEquipBuffPoolVO& buff = table.buff_pool.Add();
        buff.id = id;
        buff.trigger_type = std::move(types);
        buff.val_type = val_type;
        buff.start_val = value;
        buff.desc = "TIP_STRENGTH";
        GveNewEquipVO& piece = table.gve_new_equip.Add(id);
        piece.id = id;
        piece.base_buff_id = id;
        piece.trigger_id = {40, 41};
        piece.buf_id = {2, 3};
        piece.suit_id = -1;
    };
    constexpr int32_t by_style = 1, two_kinds = 2, frames = 3;
    add(by_style, {99}, 1, 10);
    add(two_kinds, {5, 7}, 0, 25'000);
    add(frames, {15}, 1, 60);
    ASSERT_TRUE(ReplaceTable<PetConfigManager>(table));
    const auto sums = [](int32_t hero, const std::vector<S2C_GveEquip>& worn) {
        std::vector<std::string> told;
        const EquipmentBonus bonus = EquipmentBonus::Of(hero, worn);
        for (const BonusLine& line : bonus.base.All())
            told.push_back(engine::Concat(line.trigger_type, ' ', line.buff_value.ToFloat()));
        return told;
    };
    constexpr int32_t clever = 600100, quick = 600200, good_at_all = 600300;
    EXPECT_THAT(sums(clever, {{.id = by_style}}), ElementsAre("3 10"));
    EXPECT_THAT(sums(quick, {{.id = by_style}}), ElementsAre("2 10"));
    EXPECT_THAT(sums(good_at_all, {{.id = by_style}}), ElementsAre("1 5", "2 5", "3 5"));
    EXPECT_THAT(sums(quick, {{.id = two_kinds}, {.id = frames}, {.id = two_kinds}}),
                ElementsAre("5 5", "7 5", "15 2"))
        << "frames are told as seconds";

    // What was drawn for the pieces: the same adds up.
    const S2C_GveEquip drawn{.id = two_kinds, .trigger_id = 41}, none{.id = two_kinds, .trigger_id = -1};
    EXPECT_THAT(EquipmentBonus::Of(quick, {drawn, none, drawn}).texts, ElementsAre("力量 +4"));
}

}  // namespace
}  // namespace game
