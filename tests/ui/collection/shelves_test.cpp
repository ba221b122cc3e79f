#include <gmock/gmock.h>

#include "app/scripts/script_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/pet_collection.h"
#include "engine/templates/view_template.h"
#include "engine/ui/drop_down.h"
#include "net/messages/heroes_records.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/ui/lists/fresh_rows.h"
#include "ui/base/tab_pages.h"
#include "ui/collection/collection_main_ui.h"
#include "ui/collection/collection_page_ui.h"
#include "ui/collection/illustrated/illustrated_page_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

class ShelvesTest : public ScreenTest {
  protected:
    template <class Screen>
    Screen& Make() {
        return engine::MakeView<Screen>(SceneObject::Make("screen", root));
    }
};

template <class Row>
std::vector<std::string> Notes(const std::vector<Row>& rows) {
    std::vector<std::string> notes;
    for (const Row& row : rows) notes.push_back((row.is_owned ? "" : "no ") + row.name);
    return notes;
}

TEST_F(ShelvesTest, EachTellsWhatThereIsAndWhatIsThere) {
    const Collected collected{.equipment = {{1, 99}},
                              .formulas = {{{1, 2}}},
                              .pieces = {{2000001, 2000003, 2000004, 2000005}},
                              .enemies = {{"enemy/moss", "enemy/nobody"}}};
    const std::vector<BookEntry> kinds = CollectionEquipPageUI::Cards(collected);
    EXPECT_EQ(kinds.size(), 10u) << "none of those for a single hero";
    EXPECT_TRUE(kinds[0].is_owned);
    EXPECT_FALSE(kinds[1].is_owned);
    EXPECT_THAT(Notes(CollectionEquipPageUI::Tell(1, collected).rows),
                ElementsAre("1 级", "2 级", "3 级", "4 级", "5 级"));

    EXPECT_EQ(CollectionEquipFormulaUI::Cards(collected)[0].note, "3 级");
    EXPECT_THAT(
        Notes(CollectionEquipFormulaUI::Tell(1, collected).rows),
        ElementsAre("5 级，占 3 点熔炼点数", "4 级，占 2 点熔炼点数", "3 级，占 1 点熔炼点数", "2 级"));
    EXPECT_THAT(Notes(CollectionEquipFormulaUI::Tell(2, collected).rows),
                ElementsAre("3 级，占 1 点熔炼点数", "2 级"))
        << "as it begins";

    // Of the second suit three parts of four: the first bonus holds, the second one is grey.
    for (const int32_t own : {1, 2})
        Store<PetCollection>().hero_equip_map[own] = PetEquipInfo(own, S2C_GveEquip{.id = 2000004});
    const BookNote suit = CollectionPetSuitPageUI::Tell(2, collected);
    EXPECT_EQ(suit.about, "3/4");
    EXPECT_EQ(suit.text, "2 件: 攻速 +10\n<color=#808080>4 件: 攻速共 +20</color>\n");
    EXPECT_THAT(Notes(suit.rows), ElementsAre("远征盔 ×0", "远征甲 ×2", "远征护手 ×0", "no 远征胫甲 ×0"))
        << "of whomever they are, the player's own are counted";

    const std::vector<BookEntry> enemies = HomeEnemyPageUI::Cards(collected);
    EXPECT_EQ(enemies[0].name, "苔石怪");
    EXPECT_EQ(enemies[1].name, "????");
    EXPECT_EQ(HomeEnemyPageUI::Tell(1, collected).name, "苔石怪");
    EXPECT_EQ(HomeEnemyPageUI::Tell(99, collected).name, "");

    Store<Backpack>().formation_package_dict.Remove(2300002);
    EXPECT_FALSE(CollectionMagicFormationUI::Cards(collected)[1].is_owned);
}

TEST_F(ShelvesTest, WhatIsUnknownCannotBeReadAbout) {
    constexpr Shelf enemies =
        Shelf::Of<HomeEnemyPageUI>("SHELF_ENEMIES", "SHELF_ENEMIES_ABOUT", "ENEMY_TIPS_01");
    ShelfUI& shelf = Make<ShelfUI>();
    shelf.Open(enemies, 812);
    EXPECT_FALSE(shelf.noteUI.Active()) << "the server hasn't told yet";
    EXPECT_FALSE(shelf.nothing_text.Active());
    shelf.TakeEnemies({});
    EXPECT_TRUE(shelf.nothing_text.Active()) << "who is new has met nobody";
    shelf.TakeEnemies({.strs = {"enemy/goblin", "enemy/rat"}});
    EXPECT_EQ(shelf.noteUI->name_text->Value(), "哥布林矛兵") << "the first one that he knows";
    EXPECT_FALSE(shelf.nothing_text.Active());
    shelf.Choose(1);
    EXPECT_EQ(shelf.noteUI->name_text->Value(), "哥布林矛兵");
    shelf.Choose(6);
    EXPECT_EQ(shelf.noteUI->name_text->Value(), "啮墙鼠");
    // Another player's, of whom nothing is known.
    shelf.Open(enemies, 90001);
    EXPECT_FALSE(shelf.noteUI.Active());
}

TEST_F(ShelvesTest, FormulasAreChosenByTheirHeroes) {
    CollectionPageUI& page = Make<CollectionPageUI>();
    page.Open(812);
    page.formula_button->clicked.Raise();
    ShelfUI& shelf = *page.shelfUI;
    shelf.TakeFormulas({.equip_combine_info = {{.id = 2, .level = 1}}});
    EXPECT_EQ(shelf.slot_text->Value(), "") << "the heroes aren't known yet";
    S2C_GveHeroesInfo heroes;
    for (int32_t hero = 1; hero <= 4; ++hero) heroes.heroes.gve_card_package[hero].quality = 5;
    shelf.TakeHeroes(heroes);
    EXPECT_EQ(shelf.count_text->Value(), "1 / 4");
    EXPECT_EQ(shelf.slot_text->Value(), "每位英雄 3 点熔炼点数");
    shelf.dropdown->SetValue(1);
    EXPECT_EQ(shelf.count_text->Value(), "0 / 1") << "of the physical ones";
    page.equip_button->clicked.Raise();
    EXPECT_FALSE(shelf.dropdown.Active());
}

TEST_F(ShelvesTest, TheWindowOpensWhereTheWayLeads) {
    CollectionMainUI& window = Make<CollectionMainUI>();
    const auto is_seen = [&] {
        return window.illustratedPageUI.Active()  ? "book"
               : window.collectionPageUI.Active() ? "collection"
               : window.enemyPageUI.Active()      ? "enemies"
                                                  : "scripts";
    };
    std::vector<int32_t> screens;
    Hear(EVENT_DEFINE::YVK_CLOSE_UI,
         Callback<void(int32_t)>([&](int32_t screen) { screens.push_back(-screen); }));
    window.Open(812, 26);
    EXPECT_STREQ(is_seen(), "book");
    window.Open(812, 28);
    EXPECT_STREQ(is_seen(), "collection") << "without scripts the achievements are a window before it";
    window.collectionPageUI->formula_button->clicked.Raise();
    TabPages::On(&window)->Select(static_cast<int>(CollectionMainPage::Achieve));
    EXPECT_TRUE(window.collectionPageUI->shelfUI->dropdown.Active()) << "he still reads about formulas";
    window.enemy_button->clicked.Raise();
    EXPECT_STREQ(is_seen(), "enemies");
    screens.clear();
    window.enemy_button->clicked.Raise();
    EXPECT_THAT(screens, testing::IsEmpty()) << "it's there already";
    window.Close();
    EXPECT_THAT(screens, ElementsAre(-7, -14));

    const RunningTestScripts scripts;
    Hear(EVENT_DEFINE::YVK_OPEN_UI,
         Callback<void(int32_t, int32_t)>([&](int32_t screen, int32_t) { screens.push_back(screen); }));
    screens.clear();
    window.Open(812, 28);
    EXPECT_THAT(screens, ElementsAre(-7, -14, 7));
    EXPECT_STREQ(is_seen(), "scripts");
}

TEST_F(RowTest, CardsOfTheBookForgetWhatTheyShowed) {
    const engine::Color red = engine::Hex(0xff4b3e);
    ExpectNothingLeft<BookCard>(std::vector<BookCard::Shown>{
        {{.id = 1,
          .name = "凌霄",
          .picture = "hero/600300/icon",
          .color = red,
          .is_figure = true,
          .gain = "+60",
          .can_be_entered = true},
         {}},
        {{.id = 2,
          .name = "铁剑",
          .picture = "equipment/sword",
          .color = red,
          .note = "2/4",
          .is_chosen = true},
         {}},
        {{.id = 3, .name = "????", .picture = "enemy/moss/icon", .is_owned = false, .is_figure = true}, {}},
    });
}

}  // namespace
}  // namespace game
