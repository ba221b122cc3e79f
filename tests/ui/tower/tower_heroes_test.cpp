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

TEST_F(TowerHeroesTest, WhoeverGoesIntoABattleTurnsToNoOtherClimbBefore) {
    screen->warHeroUI->Open(true);
    Press(screen->warHeroUI->start_button);
    EXPECT_FALSE(screen->warHeroUI->close_button->Interactable());
}

TEST_F(TowerHeroesTest, ARewardThatComesLateIsInTheBag) {
    screen->warHeroUI->Open(false);
    const Widget<Text>& nothing = screen->warHeroUI->heroBackPackUI->empty_text;
    EXPECT_TRUE(nothing.Active());
    TowerDBManager::Instance().towerInfo.UpdateTowerResource({.equips = {{102, 1}}});
    EXPECT_FALSE(nothing.Active());
}

// Also that in his second place, which is seen in the first.
TEST_F(TowerHeroesTest, EquipmentIsPulledOntoAHeroAndOffHim) {
    constexpr int32_t hero = 604100, other = 600100, wear = 1826, take_off = 1827;
    S2C_TowerInfo climb{.level = 6, .equips = {{102, 1}, {201, 1}, {301, 1}}, .difficulty = 1};
    climb.choosed_heroes[hero].star = 1;
    climb.choosed_heroes[hero].wearing_equips[1] = 101;
    climb.choosed_heroes[other] = {};
    for (const int32_t id : {hero, other}) climb.owned_heroes[id] = {.id = id};
    TowerDBManager::Instance().UpdateTowerInfo(climb);
    screen->warHeroUI->Open(false);
    screen->warHeroUI->ChooseHero(hero);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const Widget<TowerWarHeroBackPackUI>& bag = screen->warHeroUI->heroBackPackUI;
    const auto centre = [](const engine::SceneObject& object) {
        return engine::Area::Of(object)->ScreenRect().Center();
    };
    const engine::Vec2 worn = centre(bag->operationEquipItems[0]->Object());
    const engine::Vec2 free = centre(bag->operationEquipItems[1]->Object());
    const auto drop = [&](const TowerEquipItemModel& piece, engine::Vec2 place) {
        sent.clear();
        bag->Drop(piece, place);
        for (const auto answer : {S2C_MESSAGE_TYPE::TOWER_EQUIP_WEAR, S2C_MESSAGE_TYPE::TOWER_EQUIP_UNWEAR})
            game::Hear(answer, {});  // the next one is free
        TowerDBManager::Instance().UpdateTowerInfo(climb);
        bag->Open(hero);
        return sent;
    };
    const auto card = [&](int32_t id) {
        const auto& list = *screen->warHeroUI->heroGridAdapter->Object().Get<engine::ListView>();
        return centre(*list.RowOf(list.RowOf(0)->Get<TowerHeroItem>()->HeroId() == id ? 0 : 1));
    };
    const struct {
        int32_t equip;
        engine::Vec2 place;
        std::vector<int32_t> sent;
    } rows[] = {
        {102, worn, {wear}},  // the same kind, and better
        {102, free, {}},      // two of a kind
        {201, worn, {wear}},
        {201, free, {wear}},
        {101, worn, {}},
        {201, {1, 1}, {}},
        {201, centre(screen->warHeroUI->portrait->Object()), {wear}},
        {201, card(hero), {wear}},
        {201, card(other), {}},
    };
    for (const auto& row : rows)
        EXPECT_EQ(drop({.equip_config_id = row.equip}, row.place), row.sent) << row.equip;
    ASSERT_EQ(bag->operationEquipItems[0]->Piece().pos, 1);
    EXPECT_EQ(drop(bag->operationEquipItems[0]->Piece(), worn), std::vector<int32_t>{take_off})
        << "wherever it's let go";
    sent.clear();
    Press(bag->btn_open_synthesis);
    Hold(worn);
    Hold(free);
    Hover(free);
    EXPECT_EQ(sent, std::vector<int32_t>{take_off}) << "also to be melted with the others";
    game::Hear(S2C_MESSAGE_TYPE::TOWER_EQUIP_UNWEAR, {});
    EXPECT_TRUE(drop({.equip_config_id = 201}, free).empty()) << "nobody puts on what is to be melted";
    Press(bag->btn_close_synthesis);

    sent.clear();
    for (int time = 0; time < 2; ++time) bag->Drop({.equip_config_id = 201}, free);
    EXPECT_EQ(sent, std::vector<int32_t>{wear}) << "once";

    // Whoever pulls one sees before what would become of it.
    engine::SceneObject& row = *bag->equipmentGridAdapter->Object().Get<engine::ListView>()->RowOf(0);
    const TowerEquipBackItem& piece = *row.Get<TowerEquipBackItem>();
    const engine::Vec2 home = centre(row);
    Hold(home);
    Hold(worn);
    EXPECT_TRUE(piece.replace_jiantou.Active() && !piece.jiantou.Active());
    Hold(free);
    EXPECT_TRUE(!piece.replace_jiantou.Active() && piece.jiantou.Active());
    Hold(home);
    EXPECT_FALSE(piece.replace_jiantou.Active() || piece.jiantou.Active());
    Hover(home);
}

TEST_F(TowerHeroesTest, WhoeverLooksAtAnotherHeroIsNotAskedWhatToMeltAnyMore) {
    constexpr int32_t sword = 101;
    TowerDBManager::Instance().towerInfo.UpdateEquips({{sword, 3}});
    screen->warHeroUI->Open(false);
    const Widget<TowerWarHeroBackPackUI>& bag = screen->warHeroUI->heroBackPackUI;
    Press(bag->btn_open_synthesis);
    for (int32_t piece = 0; piece < 3; ++piece) bag->Choose({.equip_config_id = sword, .smid = piece});
    Press(bag->synthesis_button);
    ASSERT_TRUE(bag->autoSynthesisEquipmentUI.Active());
    screen->warHeroUI->ChooseHero(602000);
    EXPECT_FALSE(bag->autoSynthesisEquipmentUI.Active()) << "nothing is chosen by now";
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
