#include <gmock/gmock.h>

#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/training_commands.h"
#include "battle/commands/vip_commands.h"
#include "battle/players/player_events.h"
#include "battle/players/sharing_events.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/shared_events.h"
#include "config/managers/items/shop_config_manager.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/base/drag_item.h"
#include "ui/battle/bench/bench_battle_ui.h"
#include "ui/battle/bench/placing.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/heroes/hero_replacement_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/battle/shops/hero_offers.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/shops/special_shop_ui.h"
#include "ui/battle/shops/vip_events.h"
#include "ui/battle/shops/wish_list_ui.h"

namespace game {
namespace {

using engine::Shared;
using testing::Contains;
using testing::Not;

constexpr int32_t somebody = 604300;
constexpr int32_t nobody = 99'999'999;  // no table has him

// A training battle with a team mate and much gold, where a hero may come four times.
class HeroPanelsTest : public HudTest {
  protected:
    HeroPanelsTest() : HudTest(Recorded("workshop"), Recorded("workshop").frames - 1) {
        Hear(EVENT_DEFINE::TIPS, engine::Callback<void(std::string_view)>(
                                     [this](std::string_view text) { tips.emplace_back(text); }));
    }

    static BattleHud& Hud() { return *BattleHud::Current(); }
    static PlayerInGameVO& Player() { return *PlayerInGameManager::GetPlayer(Me().session_id); }
    static PlayerInGameVO& Mate() {
        return *PlayerInGameManager::GetPlayer(PlayerInGameManager::Instance()->player_session_ids[1]);
    }
    static Shared<BasicHero> Hero(int32_t smid) { return BasicHeroManager::Instance().GetHero(smid); }
    int32_t Place(int32_t skin, int32_t star) {
        SendCommand(command::train_put_save_hero_to_battle, skin, star, FreePad(), {});
        GoOn(8);
        return Me().heroInBattleSMID[Me().heroInBattleSMID.Count() - 1];
    }
    void PutOnBench(int32_t skin, int32_t slot) {
        Player().hero_backpack.Set(slot, skin);
        Player().RefreshScreen();
        GoOn();
    }
    static size_t SharedHeroes() {
        return PlayerInGameManager::Instance()->GetShareHeroList(Me().is_blue_team).size();
    }

    std::vector<std::string> tips;
};

TEST_F(HeroPanelsTest, ACardIsLeftToTheMatesByTouchAndByHand) {
    const size_t before = SharedHeroes();
    PutOnBench(somebody, 0);
    Press(Hud().shareButton->share_equip_button);
    Tap(PixelOf(Card(0)));
    GoOn();
    EXPECT_EQ(Bench()[0], -1);
    EXPECT_EQ(SharedHeroes(), before + 1);

    PutOnBench(somebody, 1);
    Drag(PixelOf(Card(1)), PixelOf(*Hud().equipShareUI->hint_text));
    EXPECT_EQ(Bench()[1], -1);
    EXPECT_EQ(SharedHeroes(), before + 2);

    for (int32_t slot = 0; slot < 4; ++slot) PutOnBench(somebody, slot);
    for (int32_t slot = 0; slot < 4; ++slot) Mates::ShareHero(slot), GoOn();
    EXPECT_EQ(SharedHeroes(), 4u) << "there is no room for more";
    EXPECT_THAT(Bench(), Contains(somebody));
}

TEST_F(HeroPanelsTest, TwoOfAKindOnTheFieldBecomeOneUnlessStarsWouldBeLost) {
    const struct {
        int32_t kept, other, stars;  // stars from 0; -1: nothing happens
    } cases[] = {{0, 0, 1}, {3, 0, 4}, {3, 1, -1}};
    for (const auto& one : cases) {
        SCOPED_TRACE(engine::Concat(one.kept, '+', one.other));
        const int32_t kept = Place(somebody, one.kept), other = Place(somebody, one.other);
        Hud().operationUI->Open(kept);
        const Widget<Button>& merge = Hud().operationUI->level_up_button;
        EXPECT_EQ(merge->Interactable(), one.stars != -1);
        if (merge->Interactable()) Press(merge);
        GoOn(8);
        EXPECT_EQ(Hero(other) == nullptr, one.stars != -1);
        EXPECT_EQ(Hero(kept)->star, one.stars == -1 ? one.kept : one.stars);
        for (const int32_t smid : {kept, other}) SendCommand(command::sell_hero_from_battle, smid);
        GoOn(8);
    }
}

TEST_F(HeroPanelsTest, ACardGoesToWhoHasMostStars) {
    const int32_t weak = Place(somebody, 0), strong = Place(somebody, 2), finished = Place(somebody, 4);
    PutOnBench(somebody, 0);
    MergeCard(0);
    GoOn();
    EXPECT_EQ(Hero(weak)->star, 0);
    EXPECT_EQ(Hero(strong)->star, 3);
    EXPECT_EQ(Hero(finished)->star, 4);
}

TEST_F(HeroPanelsTest, NoCardIsUsedUpForAStarThatIsOnItsWay) {
    const int32_t hero = Place(somebody, 2);
    for (int32_t slot = 0; slot < 3; ++slot) PutOnBench(somebody, slot);
    for (int32_t slot = 0; slot < 2; ++slot) MergeCard(slot);
    runtime.Frame();
    EXPECT_FALSE(Card(2).FindBelow("level_up_button"));
    GoOn();
    EXPECT_EQ(Hero(hero)->star, 4);
    EXPECT_EQ(Bench()[2], somebody);

    const int32_t kept = Place(somebody, 0), used = Place(somebody, 1);
    SendCommand(command::hero_in_battle_field_and_battle_levelup, kept, used);
    EXPECT_EQ(OwnPlayer::StarsOf(*Hero(kept)), 2) << "with another one who has two, stars would be lost";
    EXPECT_EQ(OwnPlayer::MergesWith(somebody), kept) << "the other one leaves";
}

// The battle knows cards and heroes by their places, where others may be by then.
TEST_F(HeroPanelsTest, QuickHandsMeanWhomTheySee) {
    constexpr int32_t other = 604000;
    const int32_t sold = Place(other, 0), kept = Place(somebody, 0);
    for (int32_t slot = 0; slot < 6; ++slot) PutOnBench(somebody, slot);
    SendCommand(command::sell_hero_from_battle, sold);
    SendMerge(0, kept);
    GoOn(8);
    EXPECT_EQ(Hero(kept)->star, 1);
    EXPECT_EQ(Bench()[0], -1);

    PutOnBench(somebody, 0);
    Player().vip_add_heros.Add(other);
    SendMerge(1, kept);
    SendCommand(command::receive_vip_hero, 0);
    SendCommand(command::sell_hero_from_backpack, 1);
    GoOn(8);
    EXPECT_EQ(Bench()[1], other);

    Player().hero_replacement = {.place = 1, .card = other, .heroes = {somebody}};
    SendCommand(command::hero_replace_select, 1, somebody);
    SendCommand(command::sell_hero_from_backpack, 1);
    GoOn(8);
    EXPECT_EQ(Bench()[1], somebody) << "the other one was meant";
}

TEST_F(HeroPanelsTest, ATowerStandsUntilItHasPaid) {
    Hud().equipAndSoulShopUI->Open();
    Hud().equipAndSoulShopUI->SetChosedUI(2);
    GoOn();
    const GoldTowerUI& towers = *Hud().equipAndSoulShopUI->goldTowerUI;
    ASSERT_TRUE(towers.no_gold_tower.Active());
    EXPECT_FALSE(towers.goldTowerItems[4].Active());
    Tap(PixelOf(*towers.goldTowerItems[1]));
    Press(towers.buy_button);
    Tap(PixelOf(*towers.goldTowerItems[0]));
    EXPECT_FALSE(towers.buy_button->Interactable()) << "he would pay for both";
    GoOn();
    EXPECT_FALSE(towers.no_gold_tower.Active()) << "another one would take its place";
    EXPECT_EQ(towers.current_gold_name->Value(), "银钱塔");
    std::vector<std::string> told;
    Hear(EVENT_DEFINE::BATTLE_TIPS, engine::Callback<void(const BattleTipsInfo&)>(
                                        [&](const BattleTipsInfo& tip) { told.push_back(tip.tips_text); }));
    Mate().gold_tower_level = 1;
    for (PlayerInGameVO* owner : {&Mate(), &Player()})
        while (owner->gold_tower_level != -1) owner->CheckGoldTower();
    GoOn();
    EXPECT_TRUE(towers.no_gold_tower.Active());
    EXPECT_EQ(told.size(), 2u) << "of a mate's, too";
}

// Between the look and the touch something else has come there.
TEST_F(HeroPanelsTest, NobodyBuysWhatHeHasNotChosen) {
    Hud().equipAndSoulShopUI->Open();
    const EquipShopUI& items = *Hud().equipAndSoulShopUI->equipShopUI;
    Tap(PixelOf(*items.equipShopItems[2]));
    ASSERT_TRUE(items.buy_button->Interactable());
    PlayerInGameManager::Instance()->black_store.items.Set(2, nullptr);
    Player().RefreshScreen();
    GoOn();
    EXPECT_FALSE(items.buy_button->Interactable()) << "a mate was faster";

    Hud().equipAndSoulShopUI->SetChosedUI(1);
    const SoulShopUI& buffs = *Hud().equipAndSoulShopUI->soulShopUI;
    Player().soul_buff_shop.Set(0, 2);
    Player().RefreshScreen();
    GoOn();
    Press(buffs.soulShopBuffItems[0]->button);
    ASSERT_TRUE(buffs.buy_shop_button->Interactable());
    Player().soul_buff_shop.Set(0, 3);
    Player().RefreshScreen();
    GoOn();
    EXPECT_FALSE(buffs.buy_shop_button->Interactable()) << "the shop has got others";
}

TEST_F(HeroPanelsTest, TheDrawButtonTellsTheOddsWhileItIsHeld) {
    const engine::Vec2 button = PixelOf("refresh_button");
    const engine::Fixed gold = Me().gold();
    for (int frame = 0; frame < 30; ++frame) Hold(button);
    ASSERT_TRUE(Hud().battleAllTipsUI.Active());
    EXPECT_THAT(Hud().battleAllTipsUI->skillTipsUI->desc_text->Value(), testing::HasSubstr("%"));
    Hover(button);
    GoOn();
    EXPECT_EQ(Me().gold(), gold) << "that was no touch";
}

// Heroes come there all the same, but he can't buy them.
TEST_F(HeroPanelsTest, AFurtherOfferIsSoldAsLongAsThePlayerLacksIt) {
    const auto shop = SampleContent().Resource("shop_config.bytes");
    auto table = TableOf<ShopConfigVO>(shop);
    table.vip_privilege = {};
    VipPrivilegeVO& row = table.vip_privilege.Add();
    row.index = 1;
    row.vip_type = static_cast<int32_t>(VIP_PRIVILEGE_TYPE::HERO_SHOP_NUM);
    row.num = {1};
    ReplaceTable<ShopConfigManager>(table);
    const Widget<ShopVipItem>& place = Hud().shop_new_ui->vip_gob;
    DrawCards();
    EXPECT_FALSE(place.Active()) << "this shop has none";
    const int32_t usual = Me().hero_shop.Count();
    Player().hero_shop.Add({.hero_skin_id = somebody});
    Player().RefreshScreen();
    GoOn();
    const auto& further = Hud().shop_new_ui->shopItems[static_cast<size_t>(usual)];
    EXPECT_TRUE(place.Active());
    EXPECT_FALSE(further.Active());
    int asked = 0;
    Hear(EVENT_DEFINE::OPEN_BATTLE_BUY_VIP, engine::Callback<void()>([&] { ++asked; }));
    Press(place->buy_vip_button);
    EXPECT_EQ(asked, 1);
    Player().AddVipType({1});
    Player().RefreshScreen();
    GoOn();
    EXPECT_FALSE(place.Active());
    EXPECT_TRUE(further.Active());
    ShopConfigManager::Instance().Read(shop);
}

TEST_F(HeroPanelsTest, WhoIsGoneTakesHisPanelAlong) {
    const int32_t hero = Place(somebody, 0);
    Hud().operationUI->Open(hero);
    SendCommand(command::sell_hero_from_battle, hero);
    GoOn();
    EXPECT_FALSE(Hud().operationUI.Active());

    PutOnBench(somebody, 0);
    Tap(PixelOf(Card(0)));
    ASSERT_TRUE(Hud().shopOperationUI.Active());
    PutOnBench(603600, 0);
    EXPECT_FALSE(Hud().shopOperationUI.Active()) << "selling would sell another one";
}

TEST_F(HeroPanelsTest, AHeroWhoIsSoldWhileHeIsMovedGoesNowhere) {
    const int32_t hero = Place(somebody, 0), pad = FreePad();
    Hud().operationUI->Open(hero);
    GoOn();
    const ChangePosHeroItem& move = *Hud().operationUI->changePosHeroItem;
    ASSERT_TRUE(move.Object().Active());
    Press(move.btn_change_pos);
    EXPECT_THAT(tips, Contains(TextOf("HERO_MOVES_BY_PULLING")));
    const engine::Vec2 from = PixelOf(*move.btn_change_pos);
    Hold(from);
    Hold((from + PixelOf(pad)) / 2);
    const auto is_covered = [] { return !BattleBoard::WidgetsAt(PixelOf(*Hud().shopRefreshButton)).empty(); };
    EXPECT_FALSE(is_covered()) << "a pad may lie there";
    SendCommand(command::sell_hero_from_battle, hero);
    GoOn();
    Hold(PixelOf(pad));
    Hover(PixelOf(pad));
    GoOn(40);
    EXPECT_TRUE(PlayerInGameManager::Instance()->ThisDitaiCanPut(pad));
    EXPECT_FALSE(DragItem::IsDragging());
    EXPECT_TRUE(is_covered());
}

TEST_F(HeroPanelsTest, AnOfferedHeroIsDescribedUntilAnItemIsChosen) {
    PlayerInGameManager::Instance()->AddShareHero(somebody, Mate().session_id);
    Mates::Share({Me().equipment_backpack[0]});
    Hud().equipShareUI->Open();
    GoOn();
    EquipShareUI& panel = *Hud().equipShareUI;
    const HeroCardDescUI& card = *panel.heroCardDescUI;
    EXPECT_FALSE(card.Object().Active());
    const auto offered = PlayerInGameManager::Instance()->GetShareHeroList(Me().is_blue_team);
    panel.Choose(offered.back().share_herosmid);
    ASSERT_TRUE(card.Object().Active());
    EXPECT_EQ(card.face->Skin(), somebody);
    EXPECT_FALSE(panel.hint_text.Active());
    panel.Choose(panel.equipShareItems[0]->Id());
    EXPECT_FALSE(card.Object().Active());
    EXPECT_TRUE(panel.descUI.Active());
}

TEST_F(HeroPanelsTest, WhoCanBeWishedForIsMarkedWhileTheFieldLacksHim) {
    Hud().wishListUI->Open();
    WishHeroItem& row = *Hud().wishListUI->wishItem[0];
    row.SetData(somebody);
    EXPECT_TRUE(row.has_obj.Active());
    Place(somebody, 0);
    row.SetData(somebody);
    EXPECT_FALSE(row.has_obj.Active());
}

TEST_F(HeroPanelsTest, AWishIsTakenBackInItsPlaceAndNotInTheList) {
    Player().need_heros.Set({});
    Hud().wishListUI->Open();
    GoOn();
    const auto wishes = [] { return Me().need_heros.Get()->size(); };
    Hud().wishListUI->dropdown->SetValue(1);  // all heroes
    GoOn();
    const auto* hero = RowIn<WishHeroItem>(Hud().wishListUI->wishHeroBasicGridAdapter->Object());
    ASSERT_TRUE(hero);
    for (int time = 0; time < 2; ++time) {
        Press(hero->btn_choose);
        GoOn();
        EXPECT_EQ(wishes(), 1u);
    }
    Press(Hud().wishListUI->wishItem[0]->btn_choose);
    GoOn();
    EXPECT_EQ(wishes(), 0u);
}

TEST_F(HeroPanelsTest, TheListOfWishesKeepsItsFilter) {
    WishListUI& wishes = *Hud().wishListUI;
    constexpr int all_heroes = 1;
    wishes.Open();
    wishes.dropdown->SetValue(all_heroes);
    wishes.Close();
    GoOn();
    wishes.Open();
    GoOn();
    EXPECT_EQ(wishes.dropdown->Value(), all_heroes);
    EXPECT_TRUE(wishes.wishHeroBasicGridAdapter.Active());
}

TEST_F(HeroPanelsTest, AFrozenHeroCanBeMovedAsSoonAsHeIsFree) {
    constexpr int32_t ice = 1;
    auto& units = ECSDataManager::Instance().soliderConfigDataDict;
    units.TrySet(ice, {});
    const int32_t hero = Place(somebody, 0);
    Hero(hero)->HeroBeFreeze(ice);
    Hud().operationUI->Open(hero);
    GoOn();
    const auto& move = Hud().operationUI->changePosHeroItem->btn_change_pos;
    EXPECT_FALSE(move->Interactable());
    units.TryRemove(ice);
    GoOn();
    EXPECT_TRUE(move->Interactable());
}

TEST_F(HeroPanelsTest, ARefusedHeroMayBeOfferedAgainAfterAnother) {
    constexpr int32_t another = 600100;
    const auto offer = [](int32_t skin) {
        Mate().hero_shop.Set(0, {.hero_skin_id = skin});
        Mate().shop_share_index = 0;
        Mate().RefreshScreen();
    };
    const auto is_offered = [&] {
        GoOn();
        return Hud().heroOffersUI->HasOffers();
    };
    offer(somebody);
    ASSERT_TRUE(is_offered());
    Hud().heroOffersUI->Refuse(Mate().session_id, somebody);
    EXPECT_FALSE(is_offered());
    offer(somebody);
    EXPECT_FALSE(is_offered());
    offer(another);
    EXPECT_TRUE(is_offered());
    offer(somebody);
    EXPECT_TRUE(is_offered());
}

TEST_F(HeroPanelsTest, WhoLacksTheGoldForAnOfferTellsHisMates) {
    int32_t wanted = -1;
    Hear(EVENT_DEFINE::SEND_MESSAGE_QUICK_CHAT_EX,
         engine::Callback<void(int32_t, int32_t, int32_t)>(
             [&wanted](int32_t, int32_t hero, int32_t) { wanted = hero; }));
    Mate().hero_shop.Set(0, {.hero_skin_id = somebody});
    Mate().shop_share_index = 0;
    Mate().RefreshScreen();
    Player().SetGold(0);
    GoOn();
    SceneObject& offers = Hud().heroOffersUI->Object();
    EXPECT_EQ(offers.FindBelow("buy")->Get<Button>()->Label(), "") << "the hero's name stands there";
    Tap(PixelOf(*offers.FindBelow("color_icon")));
    GoOn();
    EXPECT_EQ(wanted, somebody);
    EXPECT_THAT(tips, Contains(TextOf("GVE_WARNING_07")));
}

TEST_F(HeroPanelsTest, ManyOffersDontLieOnTheButtonBelowThem) {
    constexpr int gifts = 5;
    for (int gift = 0; gift < gifts; ++gift) Player().vip_add_heros.Add(somebody);
    Player().RefreshScreen();
    GoOn();
    const SceneObject* first = Hud().heroOffersUI->Object().FindBelow("buy");
    ASSERT_TRUE(first);
    const engine::Rect row = engine::Area::Of(*first)->ScreenRect();
    const float lowest = row.y - (gifts - 1) * row.height;
    EXPECT_GT(lowest, engine::Area::Of(*Seen("refresh_button"))->ScreenRect().Max().y);
}

TEST_F(HeroPanelsTest, OfSeveralGiftsTheTouchedOnesCome) {
    const std::vector<int32_t> gifts = {604300, 604000, 602900};
    for (const int32_t hero : gifts) Player().vip_add_heros.Add(hero);
    Player().RefreshScreen();
    GoOn();
    const auto rows = RowsIn<HeroByVipItem>(Hud().heroOffersUI->Object());
    ASSERT_EQ(rows.size(), gifts.size());
    for (const size_t touched : {0, 1}) Tap(PixelOf(*rows[touched]->buy));
    GoOn();
    for (const size_t touched : {0, 1}) EXPECT_THAT(Bench(), Contains(gifts[touched]));
    EXPECT_THAT(Bench(), Not(Contains(gifts[2])));
}

TEST_F(HeroPanelsTest, OffersOfMatesDontLieOverPadsThatAreLookedFor) {
    Mate().hero_shop.Set(0, {.hero_skin_id = somebody});
    Mate().shop_share_index = 0;
    Mate().RefreshScreen();
    GoOn();
    const auto& offers = Hud().heroOffersUI->offers;
    EXPECT_TRUE(offers.Active());
    PlacingView::Instance().LightPads({{}});
    GoOn();
    EXPECT_FALSE(offers.Active());
    PlacedHero::Hide();
    GoOn();
    EXPECT_TRUE(offers.Active());
}

// What other players send may name things of a newer version, and fewer of them than there are places.
TEST_F(HeroPanelsTest, UnknownAndMissingThingsAreLeftOut) {
    Mate().hero_shop.Set(0, {.hero_skin_id = nobody});
    Mate().shop_share_index = 0;
    Player().hero_shop.Set(0, {.hero_skin_id = nobody});
    Player().special_hero_shop.Set(0, nobody);
    Player().need_heros.Set({nobody});
    PlayerInGameManager::Instance()->AddShareHero(nobody, Mate().session_id);
    Player().RefreshScreen();
    GoOn();
    EXPECT_FALSE(Hud().heroOffersUI->HasOffers());
    Hud().specialShopUI->Open();
    Hud().equipShareUI->Open();
    Hud().wishListUI->Open();
    Hud().shopOperationUI->Open(nobody, ShopOperationOpenType::none);
    GoOn();
    EXPECT_FALSE(Hud().shopOperationUI.Active());

    HeroReplacementUI& choice = *Hud().heroReplacementUI;
    EVENT_DEFINE::YING_XIONG_ZHI_HUAN_POP(Me().session_id).Raise(0, {somebody});
    EXPECT_TRUE(choice.items[0].Active());
    EXPECT_FALSE(choice.items[1].Active());
    choice.Close();
    EVENT_DEFINE::ZHUANG_BEI_CHONG_ZHU_POP(Me().session_id).Raise(nobody);
    EXPECT_FALSE(choice.Object().Active()) << "nothing is offered for it";
}

TEST_F(HeroPanelsTest, AnOfferForACardEndsWithTheCard) {
    const HeroReplacementUI& choice = *Hud().heroReplacementUI;
    PutOnBench(somebody, 0);
    EVENT_DEFINE::YING_XIONG_ZHI_HUAN_POP(Me().session_id).Raise(0, {600100, 600200});
    GoOn();
    EXPECT_TRUE(choice.Object().Active());
    PutOnBench(-1, 0);
    EXPECT_FALSE(choice.Object().Active());
}

}  // namespace
}  // namespace game
