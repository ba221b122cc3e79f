#include <array>
#include <string>
#include <vector>

#include "app/trials/hear.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/ui/list_view.h"
#include "net/messages/tower.h"
#include "tests/ui/tower/tower_screen_test.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/tower/heroes/tower_hero_item.h"
#include "ui/tower/tower_ui_events.h"

namespace game {
namespace {

struct TowerHeroesTest : TowerScreenTest {
    TowerHeroesTest() {
        S2C_TowerInfo climb{.gold = 50, .level = 1, .battle_array = {604100, 603600}, .difficulty = 1};
        for (const int32_t hero : {604100, 603600, 602800, 602000}) climb.choosed_heroes[hero] = {};
        for (const int32_t hero : {604100, 603600, 602800, 602000, 604300, 604000})
            climb.owned_heroes[hero] = {.id = hero};
        TowerDBManager::Instance().UpdateTowerInfo(climb);
    }
};

TEST_F(TowerHeroesTest, TheLineUpIsSavedOrForgotten) {
    screen->warHeroUI->Open(false);
    const Widget<TowerWarHeroTeamUI>& editor = screen->warHeroUI->heroTeamUI;
    editor->Open();
    editor->ChooseHero(602000);
    EXPECT_EQ(editor->GetAllPopulation(), 1 + 1 + 3);
    // Who is sent away leaves the one before him to be looked at, the first one the next.
    editor->ChooseRightHero(602000);
    editor->CancelChooseHero(602000);
    EXPECT_FALSE(editor->IsChoose(602000));

    // Nothing has changed in the end.
    Press(editor->close_button);
    EXPECT_FALSE(editor.Active());

    editor->Open();
    editor->CancelChooseHero(604100);
    Press(editor->close_button);
    EXPECT_TRUE(editor->poolSavePopUI.Active());
    sent.clear();
    Press(editor->poolSavePopUI->btn_confirm);
    EXPECT_EQ(sent, std::vector<int32_t>{1845});
    EXPECT_FALSE(editor.Active());
}

// A piece that is dropped on a worn one takes its place; elsewhere on the hero it needs a free one.
TEST_F(TowerHeroesTest, EquipmentIsExchangedWhereItFalls) {
    S2C_TowerInfo climb{.level = 1, .equips = {{101, 1}, {102, 1}, {201, 1}}, .difficulty = 1};
    climb.choosed_heroes[604100].wearing_equips[0] = 101;
    climb.owned_heroes[604100] = {.id = 604100};
    TowerDBManager::Instance().UpdateTowerInfo(climb);
    screen->warHeroUI->Open(false);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const Widget<TowerWarHeroBackPackUI>& bag = screen->warHeroUI->heroBackPackUI;
    const auto drop = [&](int32_t equip, size_t place) {
        sent.clear();
        bag->Drop({.equip_config_id = equip},
                  engine::Area::Of(bag->operationEquipItems[place]->Object())->ScreenRect().Center());
        return sent;
    };
    constexpr int32_t wear = 1826;
    const int64_t bare = TowerHeroAttack(604100, {}), armed = TowerHeroAttack(604100, std::array{101});
    ASSERT_GT(armed, bare);

    // He can't wear two of a kind: the button exchanges them, and one reads before what that changes.
    const auto tells = [&](int64_t before, int64_t after) {
        return bag->equip_desc->Value().find(engine::Concat(before, " → ", after)) != std::string::npos;
    };
    bag->Choose({.equip_config_id = 102});
    EXPECT_TRUE(tells(armed, TowerHeroAttack(604100, std::array{102})));
    sent.clear();
    Press(bag->wear_button);
    EXPECT_EQ(sent, std::vector<int32_t>{wear});
    bag->Choose({.equip_config_id = 401});
    EXPECT_FALSE(tells(armed, TowerHeroAttack(604100, std::array{101, 401}))) << "his only place is taken";

    EXPECT_EQ(drop(102, 0), std::vector<int32_t>{wear});  // the same kind, and better
    EXPECT_EQ(drop(102, 1), std::vector<int32_t>{wear}) << "wherever it falls";
    EXPECT_EQ(drop(201, 0), std::vector<int32_t>{wear});
    EXPECT_TRUE(drop(101, 0).empty());  // what is there already
    EXPECT_TRUE(drop(201, 1).empty());  // his only place is taken
    const SceneObject& tips = MainSceneCanvasUI::Instance()->tipUI->Object();
    const int before = tips.ChildCount();
    Press(bag->operationEquipItems[1]->face->item_button);
    EXPECT_EQ(tips.ChildCount(), before + 1) << "the next one says what opens it";

    // A chosen one tells how much harder he would hit, or less hard without it.
    bag->Choose(bag->operationEquipItems[0]->Piece());
    EXPECT_TRUE(tells(armed, bare));
    bag->Choose({});

    // Whoever pulls one sees before what would become of it.
    const auto centre = [](const engine::SceneObject& object) {
        return engine::Area::Of(object)->ScreenRect().Center();
    };
    engine::SceneObject& row = *bag->equipmentGridAdapter->Object().Get<engine::ListView>()->RowOf(0);
    const TowerEquipBackItem& piece = *row.Get<TowerEquipBackItem>();
    const engine::Vec2 home = centre(row);
    Hold(home);
    Hold(centre(bag->operationEquipItems[0]->Object()));
    EXPECT_TRUE(piece.replace_jiantou.Active() && !piece.jiantou.Active());
    Hold(centre(bag->operationEquipItems[1]->Object()));
    EXPECT_TRUE(piece.replace_jiantou.Active()) << "one of a kind, wherever it falls";
    Hold(home);
    EXPECT_FALSE(piece.hero_name.Active() || piece.jiantou.Active()) << "nobody gets it there";
    Hover(home);
}

// After a lost connection, whose answers are lost, too.
TEST_F(TowerHeroesTest, AClimbThatIsToldAgainIsSeenOnTheHeroesBeforeIt) {
    constexpr int32_t hero = 604100, sword = 101;
    S2C_TowerInfo climb{.level = 1, .equips = {{sword, 1}}, .difficulty = 1};
    climb.choosed_heroes[hero] = {};
    climb.owned_heroes[hero] = {.id = hero};
    TowerDBManager::Instance().UpdateTowerInfo(climb);
    screen->warHeroUI->Open(false);
    climb.equips = {};
    climb.choosed_heroes[hero].wearing_equips[0] = sword;
    TowerDBManager::Instance().UpdateTowerInfo(climb);
    game::Hear(S2C_MESSAGE_TYPE::TOWER_CONTINUE_ARCHIVE, climb);
    EXPECT_EQ(screen->warHeroUI->heroBackPackUI->operationEquipItems[0]->Piece().equip_config_id, sword);
}

TEST_F(TowerHeroesTest, EquipmentThatFallsOnACardIsWornByThatHero) {
    S2C_TowerInfo climb{.level = 1, .equips = {{101, 1}}, .difficulty = 1};
    for (const int32_t hero : {602000, 604100}) {
        climb.choosed_heroes[hero] = {};
        climb.owned_heroes[hero] = {.id = hero};
    }
    TowerDBManager::Instance().UpdateTowerInfo(climb);
    screen->warHeroUI->Open(false);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const Widget<TowerWarHeroBackPackUI>& bag = screen->warHeroUI->heroBackPackUI;
    ASSERT_EQ(bag->Hero(), 602000);
    sent.clear();
    const auto* cards = screen->warHeroUI->heroGridAdapter->Object().Get<engine::ListView>();
    bag->Drop({.equip_config_id = 101}, engine::Area::Of(*cards->RowOf(1))->ScreenRect().Center());
    EXPECT_EQ(bag->Hero(), 604100);
    EXPECT_EQ(sent, std::vector<int32_t>{1826});
}

TEST_F(TowerHeroesTest, EachPlaceOfACouponTakesOneHero) {
    screen->prepareUI->Open();
    EVENT_DEFINE::TOWER_PREPARE_CHOOSE_RECRUIT_COUPON.Raise(1);  // two of one kind, one of another
    ASSERT_EQ(screen->prepareUI->couponUseUI->Count(), 3);
    EXPECT_FALSE(screen->prepareUI->start_battle_button.Active());
    const std::pair<int32_t, int32_t> picks[] = {{604300, 0}, {604000, 0}, {602900, 1}};
    int32_t place = 0;
    for (const auto& [hero, kind] : picks) {
        EVENT_DEFINE::TOWER_USE_RECRUIT_HERO.Raise(place++, kind);
        EVENT_DEFINE::TOWER_RECRUIT_HERO.Raise(kind, hero);
    }
    EXPECT_TRUE(screen->prepareUI->start_battle_button.Active());
}

// Whoever can exchange one hero only means the one he has raised.
TEST_F(TowerHeroesTest, TheStrongestIsTheFirstWhoComesForSomebodyElse) {
    S2C_TowerInfo climb{.level = 1, .difficulty = 1};
    climb.choosed_heroes[604100] = {};
    for (const int32_t hero : {604100, 603600, 604000, 604300}) climb.owned_heroes[hero] = {.id = hero};
    climb.owned_heroes[604000].max_level = 5;
    TowerDBManager::Instance().UpdateTowerInfo(climb);
    screen->prepareUI->Open();
    TowerReplaceHeroUI& exchange = *screen->prepareUI->initHeroUI->replaceHeroUI;
    exchange.Open(604100);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const auto* list = exchange.towerReplaceHeroGridAdapter->Object().Get<engine::ListView>();
    ASSERT_GT(list->Count(), 1);
    EXPECT_EQ(list->RowOf(0)->Get<TowerHeroItem>()->hero_level->Value(), "6 级");
}

// Tables of others tell styles and colours apart.
TEST_F(TowerScreenTest, AHeroIsExchangedForOneOfHisColourWhateverHisStyle) {
    constexpr int32_t sent_away = 604100, other = 603600;
    S2C_TowerInfo climb{.hp = 20, .chapter = 1, .level = 1, .difficulty = 1};
    climb.choosed_heroes[sent_away] = {.star = 1};
    for (const int32_t hero : {sent_away, other})
        climb.owned_heroes[hero] = {.id = hero, .max_level = 3, .quality = 1};
    climb.hero_substitution_times = {{0, 2}, {1, 2}, {2, 1}, {3, 1}};
    TowerDBManager::Instance().UpdateTowerInfo(climb);
    const HeroConfigManager& table = HeroConfigManager::Instance();
    ASSERT_EQ(table.GetHeroData(sent_away)->colour, table.GetHeroData(other)->colour);
    auto& hero = const_cast<HeroDataVO&>(*table.GetHeroData(other));
    const auto style = std::exchange(hero.hero_style, 1 << 4);
    screen->prepareUI->Open();
    const TowerInitHeroUI& heroes = *screen->prepareUI->initHeroUI;
    EXPECT_EQ(heroes.replace_nums[0]->Value(), "2/2");
    EXPECT_EQ(heroes.replace_nums[2]->Value(), "1/1") << "of all colours, whoever is chosen";
    TowerReplaceHeroUI& exchange = *heroes.replaceHeroUI;
    exchange.Open(sent_away);
    EXPECT_FALSE(exchange.empty_gob.Active());
    hero.hero_style = style;
}

}  // namespace
}  // namespace game
