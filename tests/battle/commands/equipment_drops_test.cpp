#include <gmock/gmock.h>

#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::UnorderedElementsAre;

class EquipmentDrops : public ::testing::Test {
  protected:
    const PrologueTables tables{};
};

TEST_F(EquipmentDrops, PlayersTakeOneOfFour) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([] {
        Shop().DropEquipsByEquipLevel(1, {0, 0, 0, 0}, {});
        Shop().DropEquipsByEquipLevel(1, {1, 0, 0}, {});
    });
    battle.Play(89);
    EXPECT_EQ(player.equipment_key.Count(), 0);
    battle.Play(1);
    const auto keys = player.equipment_key.GetReadOnlyArray();
    ASSERT_EQ(keys.Count(), 8);
    std::vector<int32_t> first;
    for (int32_t i = 0; i < 4; ++i) {
        first.push_back((*player.equipment_dict.TryGetRefValue(keys[i]))->equipment_config_id);
    }
    EXPECT_THAT(first, UnorderedElementsAre(1, 2, 3, 4));  // no kind twice
    battle.Do([&] {
        EXPECT_EQ(Shop().PvpDropEquipment(1, 8), 0);
        EXPECT_EQ(Shop().PvpDropEquipment(1, 7), 0);  // a gap
        EXPECT_EQ(Shop().PvpDropEquipment(1, 4), 1);
        EXPECT_EQ(Shop().PvpDropEquipment(1, 4), 0);
        EXPECT_THAT(battle.ItemsOf(player.equipment_backpack), ElementsAre(11));
        EXPECT_EQ(player.equipment_key.Count(), 4);
        EXPECT_EQ(player.equipment_dict.Count(), 4);
    });
}

// All who get something from bosses of one frame get the same levels.
TEST_F(EquipmentDrops, BossesOfOneFrameLeaveTheSameLevels) {
    PrologueBattle battle({.players = 2});
    battle.Do([] {
        for (const int32_t session_id : {1, 2}) Shop().DropEquipsByBoss(session_id, {1, 77}, {});
    });
    battle.Play(90);
    const auto levels = [&](int32_t session_id) {
        std::vector<int32_t> found;
        for (const int32_t key : battle.Player(session_id).equipment_key.GetReadOnlyArray()) {
            const Equipment* item = battle.Player(session_id).equipment_dict.TryGetRefValue(key);
            found.push_back(item ? (*item)->level : 0);
        }
        return found;
    };
    EXPECT_EQ(levels(1).size(), 4u);
    EXPECT_EQ(levels(1), levels(2));
}

TEST_F(EquipmentDrops, TheBagHoldsTwoHundred) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        player.SetGold(1000);
        for (int32_t i = 0; i < 199; ++i) player.equipment_backpack.Add(Shop().CreatEqipment(1));
        EXPECT_EQ(Shop().BuyRandomEquipmentBox(1, 3), 0);
        EXPECT_EQ(Shop().BuyRandomEquipmentBox(1, 2), 1);
        EXPECT_EQ(player.gold(), 980);
        EXPECT_EQ(player.equipment_backpack[199]->equipment_config_id, 11);
        EXPECT_EQ(Shop().BuyRandomEquipmentBox(1, 2), 0);
        EXPECT_EQ(Shop().DropEquipInGround(1, 1, {}), 0);
        EXPECT_EQ(player.gold(), 980);
    });
}

TEST_F(EquipmentDrops, ItemsForOneHeroComeOnlyWhereItPlays) {
    PrologueBattle battle;
    battle.Do([&] {
        for (int32_t i = 0; i < 10; ++i) EXPECT_EQ(Shop().CreateBattleEquipmentConfigId(1, 5), 51);
        EXPECT_EQ(Shop().CreateBattleEquipmentConfigId(1, 5, {5}), -1);
        EXPECT_EQ(Shop().CreateBattleEquipmentConfigId(1, 99), -1);
        EXPECT_EQ(Shop().CreateBattleEquipmentConfigId(9, 0), -1);
    });
}

TEST_F(EquipmentDrops, EveryThirdPurchaseCostsAStar) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.GiveBuff(TriggerBuffType::buy_equip_reduce_hero_star, 3);
    battle.Do([&] {
        player.SetGold(1000);
        const auto hero = BasicHeroManager::Instance().GetHero(Shop().DoMakeHero(1, 600100, 4, 0, 0, 0));
        std::vector<int32_t> stars;
        for (int32_t i = 0; i < 6; ++i) {
            EXPECT_EQ(Shop().BuyRandomEquipmentBox(1, 1), 1);
            stars.push_back(hero->star);
        }
        EXPECT_THAT(stars, ElementsAre(4, 4, 3, 3, 3, 2));
    });
}

TEST_F(EquipmentDrops, TheBlackStoreSellsEachItemOnce) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        BlackStore& store = PlayerInGameManager::Instance()->black_store;
        EXPECT_THAT(battle.ItemsOf(store.items), IsEmpty());
        store.Open(GameMode::single_prologue);
        ASSERT_EQ(store.items.Count(), 8);
        const int32_t smid = store.items[3]->smid;
        EXPECT_EQ(Shop().BuyBlackStoreEquipment(1, smid), 1);
        EXPECT_EQ(player.gold(), 60);
        EXPECT_EQ(Shop().BuyBlackStoreEquipment(1, smid), 0);
        EXPECT_EQ(store.items.Count(), 8);
        EXPECT_EQ(Shop().RefreshBlackStoreBySoul(1), 1);
        EXPECT_EQ(player.soul(), 200);
        EXPECT_NE(store.items[3], nullptr);
    });
    const int32_t first =
        battle.Do([] { return PlayerInGameManager::Instance()->black_store.items[0]->smid; });
    battle.Play(1800);
    battle.Do([&] { EXPECT_NE(PlayerInGameManager::Instance()->black_store.items[0]->smid, first); });
}

TEST_F(EquipmentDrops, GoldBossesPayForTheirDamage) {
    TestBattle::Options options;
    GoldBossInfo& info = options.spawns.gold_boss_info.Add("e1");
    info.id = "e1";
    info.per_damage_to_gold = 5000;
    info.gold_limit = 100;
    PrologueBattle battle(options);
    battle.Do([] {
        Shop().AddGoldBossRes(1, "e1", 12345, 0);
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->gold(), 161);
        Shop().AddGoldBossRes(1, "e1", 1000000000, 0);
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->gold(), 261);
        Shop().AddGoldBossRes(1, "nobody", 12345, 0);
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->gold(), 261);
    });
}

}  // namespace
}  // namespace game
