#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/training_commands.h"
#include "battle/loop/time_utils.h"
#include "engine/core/text.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/battle/shops/equip_shop_ui.h"
#include "ui/battle/shops/soul_level_button.h"
#include "ui/battle/shops/soul_shop_ui.h"

namespace game {
namespace {

using engine::Shared;

TEST_F(WorkshopTest, ABoxAndAnItemAreBought) {
    Press(Hud().shopButton->soulshop_button);
    GoOn();
    const EquipShopUI& shop = *Hud().equipAndSoulShopUI->equipShopUI;
    int32_t gold = Me().gold().ToInt();
    const size_t before = Backpack().size();
    Press(shop.buy_button);
    GoOn();
    EXPECT_EQ(Me().gold().ToInt(), gold - 20);
    EXPECT_EQ(Backpack().size(), before + 1);

    const Equipment item = PlayerInGameManager::Instance()->black_store.items[3];
    gold = Me().gold().ToInt();
    Tap(PixelOf(*shop.equipShopItems[3]));
    const engine::Vec2 button = PixelOf(*shop.buy_button);
    Press(shop.buy_button);
    GoOnAt(button, false);
    EXPECT_TRUE(Me().equipment_backpack.Contains(item));
    EXPECT_LT(Me().gold().ToInt(), gold);
    EXPECT_TRUE(shop.equipShopItems[3]->buy_finish.Active()) << "each is there once";
    EXPECT_TRUE(shop.equipShopBoxItems[0]->face->choose_gob.Active());
    Tap(button);
    GoOn();
    EXPECT_EQ(Backpack().size(), before + 2) << "the second one of a double tap isn't meant for a box";
}

// Whoever presses faster than the battle answers sees that it isn't taken.
TEST_F(WorkshopTest, NoBoxIsBoughtWhileAnotherOneIsOnItsWay) {
    Player().SetGold(5000);
    Press(Hud().shopButton->soulshop_button);
    GoOn();
    const EquipShopUI& shop = *Hud().equipAndSoulShopUI->equipShopUI;
    for (const int32_t room : {1, 0}) {
        while (Me().equipment_backpack.Count() + room < PlayerInGameVO::most_equipment)
            Player().equipment_backpack.Add(InGameShopManager::CreatEqipment(101));
        Press(shop.buy_button);
        runtime.Frame();
        EXPECT_FALSE(shop.buy_button->Interactable());
        GoOn();
        EXPECT_TRUE(shop.buy_button->Interactable()) << "also when the battle has refused it: " << room;
    }
}

TEST_F(WorkshopTest, ADoubleTapPaysOnceForNewGoods) {
    Player().SetSoul(2000);
    Press(Hud().shopButton->soulshop_button);
    GoOn();
    const EquipShopUI& shop = *Hud().equipAndSoulShopUI->equipShopUI;
    const engine::Vec2 button = PixelOf(*shop.spend_refresh_button);
    const int32_t before = Me().soul().ToInt();
    Tap(button);
    GoOnAt(button, false);
    const int32_t after = Me().soul().ToInt();
    EXPECT_LT(after, before);
    Tap(button);
    GoOn();
    EXPECT_GE(Me().soul().ToInt(), after);
}

TEST_F(WorkshopTest, SoulBuffsMakeAllHeroesStrongerUntilTheyAreGivenUp) {
    constexpr int32_t faster = 2;  // of the shop's table
    PlayerInGameVO& player = Player();
    player.soul_buff.Clear();
    player.UpdateSoulBuffList();
    player.soul_buff_shop.Set(0, faster);
    player.RefreshScreen();
    const auto bonus = [](int32_t place) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[place]);
        return hero->GetBuffValue(TriggerBuffType::add_attack_speed).ToInt();
    };
    GoOn();
    const int32_t before = bonus(0);

    Press(Hud().shopButton->soulshop_button);
    GoOn();
    Press(Hud().equipAndSoulShopUI->btn_soul);
    GoOn();
    const SoulShopUI& shop = *Hud().equipAndSoulShopUI->soulShopUI;
    EXPECT_FALSE(shop.buy_shop_button->Interactable()) << "nobody buys what he hasn't chosen";
    EXPECT_TRUE(shop.refresh_shop_text.Active()) << "when there are others";
    EXPECT_THAT(shop.refresh_shop_text->Value(), testing::EndsWith("s"));
    Press(shop.soulShopBuffItems[0]->button);
    Press(shop.buy_shop_button);
    GoOn();
    EXPECT_EQ(bonus(0), before + 8);
    SendCommand(command::train_put_save_hero_to_battle, 604300, 0, FreePad(), {});
    GoOn(8);
    EXPECT_EQ(bonus(Me().heroInBattleSMID.Count() - 1), 8) << "whoever comes later";

    Press(shop.soulBuffItems[0]->uninstall_soul_buff_button);
    GoOn(8);
    EXPECT_EQ(bonus(0), before);
}

TEST_F(WorkshopTest, NobodyPaysForTheSameSoulBuffsAgain) {
    PlayerInGameVO& player = Player();
    player.SetSoul(1000);
    for (int32_t place = 0; place < player.soul_buff_shop.Count(); ++place)
        player.soul_buff_shop.Set(place, place);
    player.RefreshScreen();
    Press(Hud().shopButton->soulshop_button);
    GoOn();
    Press(Hud().equipAndSoulShopUI->btn_soul);
    GoOn();
    const SoulShopUI& shop = *Hud().equipAndSoulShopUI->soulShopUI;
    const auto cost = [&] {
        const int32_t before = Me().soul().ToInt();
        Press(shop.refresh_shop_button);
        GoOn(2);
        return before - Me().soul().ToInt();
    };
    EXPECT_LE(cost(), 0);
    Press(shop.soulShopBuffItems[0]->button);
    Press(shop.buy_shop_button);
    GoOn();
    EXPECT_GT(cost(), 100) << "one place is free";
    EXPECT_FALSE(Me().soul_buff_shop.Contains(-1));
}

// The battle hears only of a place.
TEST_F(WorkshopTest, WhoBuysJustBeforeThereAreNewSoulBuffsGetsTheOneThatHeHasChosen) {
    PlayerInGameVO& player = Player();
    player.SetSoul(1000);
    Press(Hud().shopButton->soulshop_button);
    GoOn();
    Press(Hud().equipAndSoulShopUI->btn_soul);
    GoOn();
    const SoulShopUI& shop = *Hud().equipAndSoulShopUI->soulShopUI;
    player.soul_buff.Clear();
    const int32_t chosen = Me().soul_buff_shop[0];
    Press(shop.soulShopBuffItems[0]->button);
    player.next_refresh_soul_shop_index = TimeUtils::GetCurrentTimeIndex() + 4;
    Press(shop.buy_shop_button);
    GoOn(2);
    EXPECT_EQ(Me().soul_buff.Count(), 0) << "another one could lie there when the battle hears of it";
    GoOn(8);
    ASSERT_EQ(Me().soul_buff.Count(), 1);
    EXPECT_EQ(Me().soul_buff[0].soul_buff_index, chosen);
}

TEST_F(WorkshopTest, TheCounterTellsHowManySoulsCome) {
    EXPECT_TRUE(Hud().soulLevelButton->soul_level_gob.Active());
    const Widget<Text>& income = Hud().economy->soul_add_text;
    Player().SetSoul(1000);
    const int32_t before = Me().SoulIncome();
    GoOn();
    EXPECT_EQ(income->Value(), engine::Concat("10秒/+", before));
    Press(Hud().soulLevelButton->soul_shop_level_up_button);
    GoOn();
    EXPECT_GT(Me().SoulIncome(), before);
    EXPECT_EQ(income->Value(), engine::Concat("10秒/+", Me().SoulIncome()));
}

}  // namespace
}  // namespace game
