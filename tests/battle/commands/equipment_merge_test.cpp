#include "battle/commands/equipment/equipment_merge.h"

#include <gmock/gmock.h>

#include "battle/commands/equipment/equipment.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/smelting.h"
#include "battle/triggers/trigger_game_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::ElementsAreArray;
using ::testing::IsEmpty;

using Merge = Refusal (*)(int32_t session_id, const std::vector<int32_t>& sell_ids);

// A line of six items, from 11 on, of which 4 is special; one other of level 1, and one that is smelted from
// both kinds. Merging is certain on the first and third level, and never brings better items on the others.
class EquipmentMerge : public ::testing::Test {
  protected:
    static constexpr int32_t formula = 7;

    static TestBattle::Options WithFormula(int32_t level) {
        TestBattle::Options options{.players = 2};
        options.room_player.equip_combine_list = {{.id = formula, .level = level}};
        return options;
    }
    void Give(const std::vector<int32_t>& config_ids) const {
        battle.Do([&] {
            for (const int32_t id : config_ids) player.equipment_backpack.Add(Shop::CreatEqipment(id));
        });
    }
    std::vector<int32_t> Smids() const {
        std::vector<int32_t> smids;
        for (const Equipment& item : player.equipment_backpack.GetReadOnlyArray())
            smids.push_back(item->smid);
        return smids;
    }
    std::vector<int32_t> Backpack() const { return battle.ItemsOf(player.equipment_backpack); }
    // Wears all that is in the backpack.
    engine::Shared<BasicHero> MakeHero() const {
        return battle.Do([&] {
            const int32_t hero = Shop::DoMakeHero(1, 600100, 4, 0, 0, 0);
            for (const int32_t smid : Smids()) Shop::LoadEquipment(1, hero, smid, -1);
            return BasicHeroManager::Instance().GetHero(hero);
        });
    }

    const PrologueTables tables{};
    const TestTable<ShopConfigManager, ShopConfigVO> shop{"shop_config", R"({
        "hero_shop_list": [[], [], [600100], []],
        "equipment_synthesis_probability": [100, 0, 100, 100, 0, 100],
        "equipment_shop": [{"equipment_sell": 5}, {"equipment_sell": 9}, {}, {}, {}, {"equipment_sell": 50}],
        "equipment_config": {
            "11": {"lv": 1, "index": 1, "trigger_id": -1, "hero_config_id": -1},
            "12": {"lv": 2, "index": 1, "trigger_id": -1, "hero_config_id": -1},
            "13": {"lv": 3, "index": 1, "trigger_id": -1, "hero_config_id": -1},
            "14": {"lv": 4, "index": 1, "trigger_id": -1, "hero_config_id": -1, "is_special": 1},
            "15": {"lv": 5, "index": 1, "trigger_id": -1, "hero_config_id": -1},
            "21": {"lv": 1, "index": 2, "trigger_id": -1, "hero_config_id": -1},
            "22": {"lv": 2, "index": 2, "trigger_id": -1, "hero_config_id": -1},
            "51": {"lv": 6, "index": 5, "trigger_id": -1, "hero_config_id": 600100},
            "91": {"lv": 1, "index": 9, "trigger_id": -1, "hero_config_id": -1},
            "92": {"lv": 2, "index": 9, "trigger_id": -1, "hero_config_id": -1}},
        "equipment_formula": {"7": {"id": 7, "index": 9, "equipment_index": [1, 2]}},
        "formula_slot": [{"hero_quality": 0, "slot_num": 1}],
        "formula_level_up": [{"need_equip_lv": [1]}, {"need_equip_lv": [1, 2]}]})"};
    const TestTable<PrologueBattleConfigManager, PrologueBattleConfigVO> level{
        "prologue_battle_config", R"({"level_info": {"1": {"map_key": "m1", "spawns_path": "t1", "gold": 100,
            "population_shop": [{"population_up": 9}]}},
            "equipment_gacha_list": [[11], [12], [13], [14], [15], [51]]})"};
    PrologueBattle battle{WithFormula(1)};
    PlayerInGameVO& player = battle.Player();
};

TEST_F(EquipmentMerge, ThreeAlikeBecomeOne) {
    const Merge same = Shop::AutoSynthesisSameEquipment, of_level = Shop::AutoSynthesisAllEquipment;
    const struct {
        const char* what;
        Merge merge;
        std::vector<int32_t> items, left;
    } cases[] = {
        {"the rest stays", same, {11, 11, 11, 11, 11, 11, 11}, {11, 12, 12}},
        {"others don't help", same, {11, 11, 21}, {11, 11, 21}},
        {"bad luck gives one back", same, {12, 12, 12}, {12}},
        {"special items are for other modes", same, {13, 13, 13}, {}},
        {"the highest ones are for one hero", same, {15, 15, 15}, {51}},
        {"also from each other", same, {51, 51, 51}, {51}},
        {"of one level", of_level, {11, 21, 11}, {12}},
        {"of one level with bad luck", of_level, {12, 22, 12, 12, 12, 12, 11}, {11, 12, 12}},
        {"the last level has none above", of_level, {51, 51, 51}, {51}},
    };
    for (const auto& one : cases) {
        player.equipment_backpack.Clear();
        Give(one.items);
        const std::vector<int32_t> before = Smids();
        EXPECT_EQ(battle.Do([&] { return one.merge(1, before); }), Refusal::none) << one.what;
        EXPECT_THAT(Backpack(), ElementsAreArray(one.left)) << one.what;
    }
}

// They would be gone for nothing.
TEST_F(EquipmentMerge, TheHighestStayWhereNobodyHasAnItemOfHisOwn) {
    battle.Do([] { BaseGameDataInBattleManager::Of(GameMode::single_prologue)->Cards().Clear(); });
    for (const Merge merge :
         {Merge(Shop::AutoSynthesisSameEquipment), Merge(Shop::AutoSynthesisAllEquipment)}) {
        player.equipment_backpack.Clear();
        Give({15, 15, 15});
        battle.Do([&] { merge(1, Smids()); });
        EXPECT_THAT(Backpack(), ElementsAre(15, 15, 15));
    }
}

TEST_F(EquipmentMerge, TakesItemsOffHeroes) {
    for (const Merge merge :
         {Merge(Shop::AutoSynthesisSameEquipment), Merge(Shop::AutoSynthesisAllEquipment)}) {
        player.equipment_backpack.Clear();
        Give({11});
        const std::vector<int32_t> worn = Smids();
        const engine::Shared<BasicHero> hero = MakeHero();
        ASSERT_EQ(hero->equipment_backpack.Count(), 1);
        Give({11, 11});
        std::vector<int32_t> all = Smids();
        all.push_back(worn[0]);
        battle.Do([&] { merge(1, all); });
        EXPECT_EQ(hero->equipment_backpack.Count(), 0);
        EXPECT_THAT(Backpack(), ElementsAre(12));
        battle.Do([&] { Shop::DeleteHero(1, hero->SMID()); });
    }
}

TEST_F(EquipmentMerge, LuckyPlayersKeepWhatTheyMerge) {
    battle.Do([] {
        for (const auto type : {TriggerBuffType::synthesis_yellow_equipment_give_gold,
                                TriggerBuffType::synthesis_yellow_equipment_without_consuming_equipment}) {
            BuffManagerV2::Instance().AddBuff({.source = 1, .target = 1, .type = type, .BuffValue = 100});
        }
    });
    battle.Play(1);
    Give({13, 13, 13});
    battle.Do([&] { Shop::AutoSynthesisAllEquipment(1, Smids()); });
    EXPECT_THAT(Backpack(), ElementsAre(13, 13, 13, 14));
    EXPECT_EQ(player.gold(), 600);
}

TEST_F(EquipmentMerge, ItemsAreSoldFromTheBackpackAndFromHeroes) {
    Give({11});
    const int32_t worn = Smids()[0];
    const engine::Shared<BasicHero> hero = MakeHero();
    Give({12, 51});
    const std::vector<int32_t> others = Smids();
    battle.Do([&] {
        EXPECT_EQ(Shop::SellStoreEquipment(2, worn), Refusal::no_such_thing);
        EXPECT_EQ(Shop::SellStoreEquipment(1, worn), Refusal::none);
        EXPECT_EQ(Shop::SellStoreEquipment(1, worn), Refusal::no_such_thing);
        EXPECT_EQ(player.gold(), 105);
        player.player_skill.skill_type = static_cast<int32_t>(PlayerSkillVO::SKILL_TYPE::CAI_YUAN_GUN_GUN);
        EXPECT_EQ(Shop::SellStoreEquipment(1, others[0]), Refusal::none);
        player.player_skill.skill_type = 0;
        EXPECT_EQ(Shop::PatchSellStoreEquipment(1, {0, others[1]}), Refusal::none);
    });
    EXPECT_EQ(player.gold(), 165);
    EXPECT_THAT(Backpack(), IsEmpty());
    EXPECT_EQ(hero->equipment_backpack.Count(), 0);
}

TEST_F(EquipmentMerge, AFormulaTakesOneOfEachKind) {
    const struct {
        std::vector<int32_t> items;
        std::vector<size_t> chosen;
        Refusal refusal;
        std::vector<int32_t> left;
    } cases[] = {
        {{11, 21}, {0, 1}, Refusal::none, {91}},
        {{12, 22}, {0, 1}, Refusal::none, {92}},
        {{12, 21, 11}, {0, 1}, Refusal::none, {11, 91}},  // the weakest decides
        {{11, 21}, {0}, Refusal::no_ingredients, {11, 21}},
        {{11, 21}, {0, 0}, Refusal::no_ingredients, {11, 21}},  // one item is no two
        {{11, 21}, {}, Refusal::no_ingredients, {11, 21}},
    };
    for (const auto& one : cases) {
        player.equipment_backpack.Clear();
        Give(one.items);
        std::vector<int32_t> pairs;
        for (const size_t place : one.chosen) pairs.insert(pairs.end(), {Smids()[place], -1});
        EXPECT_EQ(battle.Do([&] { return Shop::EquipSmelt(1, formula, pairs); }), one.refusal);
        EXPECT_THAT(Backpack(), ElementsAreArray(one.left));
    }
    EXPECT_EQ(battle.Do([] { return Shop::EquipSmelt(1, 8, {}); }), Refusal::no_such_thing);
}

TEST_F(EquipmentMerge, WhatCanBeSmeltedIsWhatTheBattleMakes) {
    const struct {
        std::vector<int32_t> items, shown;  // what a formula could make
        int32_t made;                       // the first of it; -1: something is missing
    } cases[] = {
        {{11, 21}, {91}, 91},         {{12, 22}, {92}, 92}, {{12, 22, 11, 21}, {92, 91}, 92},
        {{12, 21}, {91}, 91},  // the better one fills in
        {{12, 21, 22}, {92, 91}, 92}, {{12}, {92}, -1},     {{}, {91}, -1},
    };
    for (const auto& one : cases) {
        player.equipment_backpack.Clear();
        Give(one.items);
        const std::vector<SmeltSynthesisInfo> infos =
            battle.Do([&] { return Smelting::CanComposeFormulaList(player); });
        std::vector<int32_t> shown;
        for (const SmeltSynthesisInfo& info : infos) shown.push_back(info.equip_config_id);
        EXPECT_EQ(shown, one.shown) << testing::PrintToString(one.items);
        EXPECT_EQ(infos[0].is_can_synthesis, one.made != -1);
        if (one.made == -1) continue;
        const std::vector<int32_t> command = Smelting::CommandFor(infos[0]).args;
        const std::vector<int32_t> pieces(command.begin() + 2, command.end());
        EXPECT_EQ(battle.Do([&] { return Shop::EquipSmelt(1, command[1], pieces); }), Refusal::none);
        EXPECT_EQ(Backpack().back(), one.made);
    }
}

TEST_F(EquipmentMerge, OneNamedItemFindsTheOthers) {
    const auto smelt = [&](int32_t config_id, int32_t hero) {
        return battle.Do([&] { return Shop::AutoEquipSmelt(1, config_id, formula, hero); });
    };
    Give({12});
    EXPECT_EQ(smelt(12, -1), Refusal::no_ingredients);
    Give({21});
    EXPECT_EQ(smelt(12, -1), Refusal::none);  // down to the level that there is
    EXPECT_THAT(Backpack(), ElementsAre(91));
    Give({21});
    EXPECT_EQ(smelt(12, -1), Refusal::no_ingredients);  // it is gone

    player.equipment_backpack.Clear();
    Give({12});
    const engine::Shared<BasicHero> hero = MakeHero();
    Give({22, 22});
    EXPECT_EQ(smelt(12, hero->SMID()), Refusal::none);
    EXPECT_THAT(battle.ItemsOf(hero->equipment_backpack), ElementsAre(92));
    EXPECT_THAT(Backpack(), ElementsAre(22));
}

TEST_F(EquipmentMerge, ARecastItemIsTakenOnceForTheOneThatWasRecast) {
    Give({11, 12});
    const std::vector<int32_t> smids = Smids();
    battle.Do([&] {
        const Equipment offer = Shop::CreatEqipment(21), other = Shop::CreatEqipment(22);
        for (const Equipment& item : {offer, other}) player.equipment_recast_list.Add(item);
        player.recast_equipment = smids[0];
        EXPECT_EQ(Shop::UpdateEquipRecast(1, smids[1], offer->smid), Refusal::not_on_offer);
        EXPECT_EQ(Shop::UpdateEquipRecast(1, smids[0], offer->smid), Refusal::none);
        EXPECT_EQ(Shop::UpdateEquipRecast(1, smids[0], other->smid), Refusal::not_on_offer);
    });
    EXPECT_THAT(Backpack(), ElementsAre(12, 21));
}

}  // namespace
}  // namespace game
