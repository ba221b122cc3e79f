#include <gmock/gmock.h>

#include "battle/commands/heroes/hero_shop_commands.h"
#include "config/managers/heroes/hero_utils.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/shops/special_shop_ui.h"

namespace game {
namespace {

TEST_F(SiegeTest, HeroesWhoCostNothingHaveNoPrice) {
    DrawCards();
    const ShopItem& offer = *BattleHud::Current()->shop_new_ui->shopItems[0];
    ASSERT_TRUE(offer.Visible());
    EXPECT_FALSE(offer.cost.Active());
    constexpr int32_t hero = 600100;
    const BattleHud& hud = *BattleHud::Current();
    hud.ShowHeroDetail(hero, ShopOperationOpenType::none);
    EXPECT_TRUE(hud.shopOperationUI.Active());
    EXPECT_FALSE(hud.shopOperationUI->cost_text.Active());
}

TEST_F(WorkshopTest, AHeroOfTheOwnShopIsLeftToTheMates) {
    DrawCards();
    const std::vector<int32_t> bench = Bench();
    const ShopItem& offer = *Hud().shop_new_ui->shopItems[1];
    Press(offer.share_button);
    GoOn();
    ASSERT_GE(Me().shop_share_index, 0);
    EXPECT_EQ(Me().hero_shop[Me().shop_share_index].hero_skin_id, offer.face->Skin());
    EXPECT_EQ(Bench(), bench) << "the touch isn't one on the card, which buys him";
}

TEST_F(WorkshopTest, NobodyBuysAHeroWhoHasComeUnderHisFinger) {
    DrawCards();
    const std::vector<int32_t> bench = Bench();
    const engine::Vec2 card = PixelOf(*Hud().shop_new_ui->shopItems[0]);
    GoOnAt(card, true);
    Player().hero_shop.Set(0, Me().hero_shop[1]);
    Player().RefreshScreen();
    for (const bool is_held : {true, false}) GoOnAt(card, is_held);
    EXPECT_EQ(Bench(), bench);
}

// The mouse stays there.
TEST_F(WorkshopTest, WhoDrawsWithAKeyBuysInTheSamePlaceAtOnce) {
    DrawCards();
    const engine::Vec2 card = PixelOf(*Hud().shop_new_ui->shopItems[0]);
    for (int draw = 0; draw < 2; ++draw) {
        const std::vector<int32_t> bench = Bench();
        Tap(card);
        GoOnAt(card, false);
        EXPECT_NE(Bench(), bench) << draw;
        for (int i = 0; i < 2; ++i) {
            SendCommand(command::refresh_hero_shop, false, false);
            GoOnAt(card, false);
        }
    }
}

TEST_F(WorkshopTest, CardsMakeWayForTheFieldUntilThePlayerWantsThemBack) {
    const ShopRefreshButton& draw = *Hud().shopRefreshButton;
    const engine::Vec2 ground = {700, 240};  // between the pads and the bench
    const auto touch_the_ground = [&] {
        Tap(ground);
        GoOn();
    };
    touch_the_ground();
    EXPECT_FALSE(draw.btn_hero_shop_back.Active()) << "there are none";
    Press(draw.refresh_button);
    GoOn();
    ASSERT_TRUE(Hud().HasCards());
    touch_the_ground();
    EXPECT_FALSE(Hud().HasCards());
    Press(draw.btn_hero_shop_back);
    GoOn();
    EXPECT_TRUE(Hud().HasCards());
    EXPECT_FALSE(draw.btn_hero_shop_back.Active());

    Hud().equipment_big_bp_ui->Open();
    GoOn();
    EXPECT_FALSE(Hud().HasCards());
    const engine::Fixed gold = Me().gold();
    Tap(PixelOf(draw));
    GoOn();
    EXPECT_TRUE(Hud().HasCards());
    EXPECT_EQ(Me().gold(), gold) << "nobody pays for new ones instead of those whom he doesn't see";

    Drag(ground, ground + engine::Vec2{60, 0});
    EXPECT_TRUE(Hud().HasCards()) << "he has only looked around";
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    GoOn();
    EXPECT_FALSE(Hud().HasCards());
    Hud().ShowHero(-1);
    GoOn();
    EXPECT_TRUE(Hud().HasCards());
}

TEST_F(WorkshopTest, DrawsUntilSomebodyOfTheLineUpComes) {
    const ShopUI& shop = *Hud().shop_new_ui;
    const engine::Vec2 until = PixelOf(*shop.auto_toggle);
    const auto draw = [&] {
        const engine::Fixed gold = Me().gold();
        Press(Hud().shopRefreshButton->refresh_button);
        GoOn();
        return Me().gold() < gold;
    };
    const auto offers = [&] {
        std::vector<int32_t> heroes;
        for (const HeroShopVO& offer : Me().hero_shop.GetReadOnlyArray())
            heroes.push_back(offer.hero_skin_id);
        return heroes;
    };
    Player().SetGold(engine::Fixed(100'000));
    const auto cards = Player().GetCardPool(ModeFamily::with_cards);
    const int32_t wanted = cards[0][0], orange = cards[2][0];
    Player().lineup_hero_info_map = {};
    SendCommand(command::update_need_hero, wanted);
    Tap(until);
    EXPECT_FALSE(shop.IsAuto()) << "there is no line-up";
    SendCommand(command::update_need_hero, wanted);

    Player().lineup_hero_info_map[HeroUtils::GetHeroOriginalId(orange)] = {};
    Tap(until);
    EXPECT_TRUE(shop.IsAuto());
    EXPECT_FALSE(draw()) << "he comes too seldom";

    Player().lineup_hero_info_map[HeroUtils::GetHeroOriginalId(wanted)] = {};
    EXPECT_TRUE(draw());
    EXPECT_TRUE(Hud().HasCards()) << "he sees what his gold brings";
    const int32_t first = shop.shopItems[0]->face->Skin();
    int frames = 0;
    for (; frames < 30 * 200 && shop.IsRefreshHero(); frames += 5) {
        EXPECT_EQ(shop.shopItems[0]->face->Skin(), first) << "cards stand still until somebody has come";
        GoOn(5);
    }
    EXPECT_THAT(offers(), ::testing::Contains(wanted)) << "after " << frames;
    EXPECT_TRUE(shop.shopItems[0].Active());
    const engine::Fixed gold = Me().gold();
    GoOn(30);
    EXPECT_EQ(Me().gold(), gold) << "that was the last one";
    EXPECT_TRUE(shop.IsAuto());

    Player().SetGold(engine::Fixed(0));
    GoOn();
    EXPECT_FALSE(draw());
    EXPECT_FALSE(shop.IsAuto()) << "without gold nobody comes";
}

// The shop draws by itself, as nobody of the line-up comes.
class DrawingShopTest : public WorkshopTest {
  protected:
    DrawingShopTest() {
        constexpr int32_t who_never_comes = 600000;
        Player().SetGold(engine::Fixed(100'000));
        Player().lineup_hero_info_map = {};
        Player().lineup_hero_info_map[who_never_comes] = {};
        DrawCards();
        Tap(PixelOf(*Hud().shop_new_ui->auto_toggle));
        DrawCards();
        EXPECT_TRUE(Hud().shop_new_ui->IsRefreshHero());
    }
};

TEST_F(DrawingShopTest, WhoPutsTheCardsAwaySeesTheFieldMeanwhile) {
    EXPECT_TRUE(Hud().HasCards());
    Tap({700, 240});  // the ground
    const engine::Fixed gold = Me().gold();
    GoOn(60);
    EXPECT_LT(Me().gold(), gold);
    EXPECT_FALSE(Hud().HasCards());
    Press(Hud().shopRefreshButton->btn_hero_shop_back);
    GoOn();
    EXPECT_TRUE(Hud().HasCards());
}

TEST_F(DrawingShopTest, ADrawThatTheBattleRefusesIsTheLast) {
    ASSERT_TRUE(Wait([] { return OwnPlayer::Current().AwaitsBattle(); }));
    Player().SetGold(engine::Fixed(0));  // something else has cost it
    GoOn();
    EXPECT_FALSE(Hud().shop_new_ui->IsRefreshHero()) << "the cards can be bought again";
}

TEST_F(WorkshopTest, OneOfFourSpecialHeroesComes) {
    ASSERT_EQ(Me().special_hero_shop.Count(), 4);
    Press(Hud().specialShopButton->btn_open_special_shop);
    GoOn();
    const SpecialShopUI& shop = *Hud().specialShopUI;
    EXPECT_FALSE(shop.btn_buy->Interactable());
    const engine::Vec2 card = PixelOf(*shop.shopItems[1]->face);
    const int32_t hero = shop.shopItems[1]->face->Skin();
    for (int frame = 0; frame < 30; ++frame) Hold(card);
    Hover(card);
    EXPECT_TRUE(Hud().shopOperationUI.Active()) << "who is he?";
    EXPECT_EQ(Hud().shopOperationUI->face->Skin(), hero);
    Tap(card);
    Press(shop.btn_buy);
    GoOn();
    EXPECT_THAT(Bench(), ::testing::Contains(hero));
    EXPECT_FALSE(shop.Object().Active());
    EXPECT_FALSE(Hud().specialShopButton->btn_open_special_shop.Active()) << "once in a battle";
}

}  // namespace
}  // namespace game
