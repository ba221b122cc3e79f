#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment.h"
#include "tests/ui/battle/hud_test.h"

namespace game {
namespace {

using engine::Shared;

// A training battle with gold, souls, three formulas and four heroes; enemies wait.
class WorkshopTest : public HudTest {
  protected:
    WorkshopTest() : WorkshopTest(Workshop()) {}

    static BattleHud& Hud() { return *BattleHud::Current(); }
    static PlayerInGameVO& Player() { return *PlayerInGameManager::GetPlayer(Me().session_id); }
    // Nothing else is in the backpack.
    void Give(const std::vector<int32_t>& ids) {
        Player().equipment_backpack.Clear();
        for (const int32_t id : ids) Player().equipment_backpack.Add(InGameShopManager::CreatEqipment(id));
        Player().RefreshEquipment();
        GoOn();
    }
    static std::vector<int32_t> Backpack() {
        std::vector<int32_t> ids;
        for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray())
            ids.push_back(item->equipment_config_id);
        return ids;
    }

  private:
    static RecordedBattle Workshop() {
        return RecordedBattle::Read(engine::ReadTextFile(ContentFolder() + "/battles/workshop.json").value());
    }
    explicit WorkshopTest(const RecordedBattle& battle) : HudTest(battle, battle.frames - 1) {}
};

TEST_F(WorkshopTest, WhatIsShownIsSmelted) {
    for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray())
        BasicHeroManager::Instance().GetHero(smid)->equipment_backpack.Clear();
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    const struct {
        std::vector<int32_t> items;
        int32_t made;  // shown first; -1: nothing can be made
        std::vector<int32_t> left;
    } cases[] = {
        {{102, 202}, 702, {702}},           {{103, 202}, 702, {702}},  // the lower level counts
        {{102, 103, 203}, 703, {102, 703}},                            // the better ones first
        {{101, 201}, -1, {101, 201}},                                  // of a level that no formula takes
        {{102, 102}, -1, {102, 102}},       {{104, 204}, 704, {704}},
        {{105, 205}, -1, {105, 205}},        // these formulas don't go as far
        {{102, 202, 302}, 702, {302, 702}},  // the trident is for those who know it
    };
    for (const auto& one : cases) {
        Give(one.items);
        EXPECT_EQ(EquipSynthesisMainUI::IsCanSmelt(Me()), one.made != -1);
        making.Open({});
        GoOn();
        Press(making.btn_smelt);
        GoOn();
        const auto& rows = *making.smeltEquipmentPopUI->smeltSynthesisListAdapter->Data;
        ASSERT_FALSE(rows.empty());
        EXPECT_EQ(rows[0].is_can_synthesis ? rows[0].equip_config_id : -1, one.made);
        if (rows[0].is_can_synthesis) {
            SendCommand(Smelting::CommandFor(rows[0]));
            GoOn();
            EXPECT_TRUE(making.synthesisResultShowUI.Active());
        }
        EXPECT_THAT(Backpack(), ::testing::ElementsAreArray(one.left));
        making.Close();
    }
}

TEST_F(WorkshopTest, ABoxAndAnItemAreBought) {
    Press(Hud().shopButton->shop_button);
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
    Press(shop.buy_button);
    GoOn();
    EXPECT_TRUE(Me().equipment_backpack.Contains(item));
    EXPECT_LT(Me().gold().ToInt(), gold);
    EXPECT_TRUE(shop.equipShopItems[3]->buy_finish.Active()) << "each is there once";
    EXPECT_TRUE(shop.equipShopBoxItems[0]->face->choose_gob.Active());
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

    Press(Hud().shopButton->shop_button);
    GoOn();
    Press(Hud().equipAndSoulShopUI->btn_soul);
    GoOn();
    const SoulShopUI& shop = *Hud().equipAndSoulShopUI->soulShopUI;
    EXPECT_FALSE(shop.buy_shop_button->Interactable()) << "nobody buys what he hasn't chosen";
    Press(shop.soulShopBuffItems[0]->button);
    Press(shop.buy_shop_button);
    GoOn();
    EXPECT_EQ(bonus(0), before + 8);
    SendCommand({916, 604300, 0, FreePad()});
    GoOn(8);
    EXPECT_EQ(bonus(Me().heroInBattleSMID.Count() - 1), 8) << "whoever comes later";

    Press(shop.soulBuffItems[0]->uninstall_soul_buff_button);
    GoOn(8);
    EXPECT_EQ(bonus(0), before);
}

TEST_F(WorkshopTest, OneOfFourSpecialHeroesComes) {
    ASSERT_EQ(Me().special_hero_shop.Count(), 4);
    Press(Hud().specialShopButton->special_shop_button);
    GoOn();
    const SpecialShopUI& shop = *Hud().specialShopUI;
    EXPECT_FALSE(shop.btn_buy->Interactable());
    Tap(PixelOf(*shop.shopItems[1]->face));
    const int32_t hero = shop.shopItems[1]->face->Skin();
    Press(shop.btn_buy);
    GoOn();
    EXPECT_THAT(Bench(), ::testing::Contains(hero));
    EXPECT_FALSE(shop.Object().Active());
    EXPECT_FALSE(Hud().specialShopButton->special_shop_button.Active()) << "once in a battle";
}

}  // namespace
}  // namespace game
