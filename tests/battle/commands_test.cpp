#include <gmock/gmock.h>

#include "base/game_event_manager.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_place.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::SizeIs;

namespace Shop = InGameShopManager;
PlayerInGameVO& Player() {
    return *PlayerInGameManager::GetPlayer(1);
}
engine::Shared<BasicHero> HeroAt(int32_t pad) {
    return BasicHeroManager::Instance().GetHero(PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad));
}
std::vector<int32_t> ConfigIds(const tolvi::ConcurrentList<Equipment>& items) {
    std::vector<int32_t> ids;
    for (const Equipment& item : items.GetReadOnlyArray()) ids.push_back(item->equipment_config_id);
    return ids;
}

// Item 1 gives 10 strength and the trigger 1, item 2 is of the same kind, and 3 and 4 are for one hero alone.
class Commands : public TriggerGraphs {
  protected:
    Commands() { LoadPipeline(R"("start": {"HeroNormalAttackViewModel": {}})"); }

    const TestTable<ShopConfigManager, ShopConfigVO> shop{"shop_config", R"({
        "buff_shop": [{}, {}, {}, {}, {}, {}],
        "equipment_config": {
            "1": {"lv": 1, "index": 1, "strength": 10, "trigger_id": 1, "hero_config_id": -1},
            "2": {"lv": 2, "index": 1, "trigger_id": -1, "hero_config_id": -1},
            "3": {"lv": 6, "index": 3, "trigger_id": -1, "hero_config_id": 600100},
            "4": {"lv": 6, "index": 4, "trigger_id": -1, "hero_config_id": 600200}}})"};
    const TestTable<HeroConfigManager, HeroConfigVO> heroes{"hero_config", R"({
        "hero": {
            "600100": {"index": 1, "population": 4, "fetters_id": ["pair"], "equip_default": 2, "equip_max": 4},
            "600200": {"index": 2, "population": 6, "fetters_id": ["alone", "pair"], "equip_default": 1}},
        "skin_list": [
            {"skin_id": 600100, "hero_config_id": 600100, "hero_original_id": 600100, "skill_id": "empty"},
            {"skin_id": 600200, "hero_config_id": 600200, "hero_original_id": 600200, "skill_id": "empty"}],
        "fetters": {"pair": {"index": 0, "hero_compose": [600100, 600200]},
                    "alone": {"index": 1, "hero_compose": [600200]}}})"};
};

TEST_F(Commands, DressHeroesOfTheTower) {
    S2C_TowerBattlePlayerInfo player = TestBattle::SamplePlayer();
    player.battle_array[600100].star = 1;
    player.battle_array[600100].wearing_equips = {{2, 3}, {1, 1}, {3, 99}};
    TestBattle battle({.player = player});
    battle.Script("1 1 4 600100 0");
    battle.Play(1);
    battle.Do([] {
        const engine::Shared<BasicHero> hero = HeroAt(0);
        const int32_t smid = hero->SMID();
        EXPECT_THAT(ConfigIds(hero->equipment_backpack), ElementsAre(1, 3));
        EXPECT_EQ(hero->equipment_strength, 10);
        const Equipment first = hero->GetEquipmentBackpackByIndex(0);
        EXPECT_EQ(hero->GetEquipmentBySmid(first->smid), first);
        EXPECT_EQ(hero->GetEquipmentBackpackByIndex(2), nullptr);
        EXPECT_NE(hero->GetEquipmentTriggerSmid(1), -1);
        EXPECT_EQ(hero->GetEquipmentTriggerSmid(2), -1);
        EXPECT_TRUE(hero->is_supper_hero);

        // Three slots: two and one for the star. What is another hero's, or there already, is refused.
        const auto add = [](int32_t config_id) {
            const Equipment item = Shop::CreatEqipment(config_id);
            Player().equipment_backpack.Add(item);
            return item->smid;
        };
        const int32_t other = add(2), foreign = add(4), again = add(1);
        EXPECT_EQ(Shop::LoadEquipment(1, smid, foreign, -1), Refusal::for_another_hero);
        EXPECT_EQ(Shop::LoadEquipment(1, smid, again, -1), Refusal::already_there);
        EXPECT_EQ(Shop::LoadEquipment(1, smid, other, -1), Refusal::none);
        EXPECT_EQ(Shop::LoadEquipment(1, smid, add(2), -1), Refusal::slots_full);  // full

        const int32_t worn = hero->equipment_backpack[0]->smid;
        TriggerGameManager::Pipelines pipelines;
        EXPECT_TRUE(TriggerGameManager::Instance().GetPipelines(worn, pipelines));
        EXPECT_EQ(Shop::UnLoadEquipment(1, smid, worn), Refusal::none);
        EXPECT_EQ(hero->equipment_strength, 0);
        EXPECT_FALSE(TriggerGameManager::Instance().GetPipelines(worn, pipelines));

        // Fewer slots push off the last items. The player keeps all but what the hero's card brings, which is
        // made anew with him.
        EXPECT_EQ(Shop::UpdateHeroEquipMax(1, smid, 2147483647), Refusal::none);
        EXPECT_EQ(hero->equip_expand, 6);
        EXPECT_EQ(Shop::TowerSellHeroFromBattle(1, smid), Refusal::none);
        EXPECT_THAT(ConfigIds(Player().equipment_backpack), ElementsAre(4, 2, 1, 2));
        EXPECT_EQ(Shop::LoadEquipment(1, smid, other, -1), Refusal::no_such_thing);
    });
}

TEST_F(Commands, PlaceHeroesAsLongAsThereIsRoom) {
    TestBattle battle;
    battle.Do([] {
        const PlayerInGameManager& players = *PlayerInGameManager::Instance();
        EXPECT_TRUE(players.IsCanGotoBattle(1, 600100, 0, false));
        EXPECT_EQ(Shop::TowerGoBattleFromBackPack(1, 600100, 0), Refusal::none);
        EXPECT_FALSE(players.IsCanGotoBattle(1, 600200, 0, false));  // taken
        EXPECT_TRUE(players.IsCanGotoBattle(1, 600200, 1, false));
        Player().population = 5;
        EXPECT_FALSE(players.IsCanGotoBattle(1, 600200, 1, false));
        EXPECT_EQ(Shop::TowerGoBattleFromBackPack(1, 600200, 1), Refusal::population_full);
        Player().population = 6;
        EXPECT_EQ(Shop::TowerGoBattleFromBackPack(1, 600200, 1), Refusal::none);
        EXPECT_EQ(Player().population, 0);
        EXPECT_EQ(Player().hero_backpack.Count(), 0);

        // Triggers change what stands there.
        const int32_t old = HeroAt(0)->SMID();
        EXPECT_EQ(Shop::DoSwapHero(old, 4711, 0), 0);
        EXPECT_EQ(Shop::DoSwapHero(old, 600200, 2), 1);
        EXPECT_EQ(HeroAt(0)->skin_id, 600200);
        EXPECT_EQ(BasicHeroManager::Instance().GetHero(old), nullptr);
        EXPECT_EQ(Shop::LevelDownHeroInBattle(1, HeroAt(0)->SMID(), 3), 1);
        EXPECT_EQ(HeroAt(0)->star, 0);
        EXPECT_EQ(Shop::LevelDownHeroInBattle(1, HeroAt(0)->SMID(), 3), 1);
        EXPECT_EQ(HeroAt(0), nullptr);
        EXPECT_EQ(Shop::DoMakeHero(1, 600100, 0, 0, 0, 999), -1);
        EXPECT_EQ(Shop::DoMakeHero(1, 4711, 0, 0, 0, 0), -1);
        EXPECT_EQ(Player().population, 4);
    });
}

TEST_F(Commands, HeroesHaveTheirPassiveSkillOnceHoweverFastTheyAreMerged) {
    LoadPipeline(R"(
        "start": {"HeroPassiveViewModel": {"out_point": "strengthen"}},
        "attack": {"BuffTypeLiteralNode": 0}, "ten": {"FPLiteralNode": 10},
        "strengthen": {"AddBuffNode": {"in_attacker_id": "start", "in_target_id": "start",
                                       "in_buff_type": "attack", "in_buff_value": "ten"}})");
    const TestTable<CardConfigManager, CardConfigVO> cards{"card_config", R"({"hero_level_property": {
        "600100": {"property": [{"passive_skill_trigger_id": [1, 1, 1]}]}}})"};
    TestBattle battle;
    const auto attack = [&] {
        return battle.Do([] {
            engine::Fixed value;
            BuffManagerV2::Instance().GetBuffValue(HeroAt(0)->SMID(), TriggerBuffType::add_attack, value);
            return value;
        });
    };
    battle.Script("1 1 4 600100 0");
    battle.Play(1);
    EXPECT_EQ(attack(), 10);
    battle.Do([] {
        Player().hero_backpack.Set(0, 600100);
        EXPECT_EQ(Shop::LevelUpInBattleAndBackPack(1, 0, 0), Refusal::none);
        Player().hero_backpack.Set(0, 600100);
        EXPECT_EQ(Shop::LevelUpInBattleAndBackPack(1, 0, 0), Refusal::none);
        EXPECT_EQ(HeroAt(0)->star, 2);
    });
    battle.Play(1);
    EXPECT_EQ(attack(), 10);
}

TEST_F(Commands, BondsLastAsLongAsAllAreThere) {
    const TestTable<CardConfigManager, CardConfigVO> cards{"card_config", R"({"hero_level_property": {
        "600100": {"property": [{"fetters_trigger_id": [1]}]},
        "600200": {"property": [{"fetters_trigger_id": [-1, 1]}]}}})"};
    TestBattle battle;
    const auto bonds = [&] { return battle.Do([] { return *Player().all_ready_fetter_list.Get(); }); };
    const auto pipelines = [&] {
        return battle.Do([] {
            TriggerGameManager::Pipelines found;
            TriggerGameManager::Instance().GetPipelines(Player().fetter_catser_ids[0], found);
            return found;
        });
    };
    battle.Script("1 1 4 600100 0\n2 1 4 600200 1");
    battle.Play(1);
    EXPECT_THAT(bonds(), IsEmpty());
    battle.Play(1);
    EXPECT_THAT(bonds(), ElementsAre("alone", "pair"));
    EXPECT_THAT(pipelines(), SizeIs(2));  // one on each hero
    battle.Command(3, 1, command::sell_hero_from_battle(battle.Do([] { return HeroAt(0)->SMID(); })));
    battle.Play(1);
    EXPECT_THAT(bonds(), ElementsAre("alone"));
    EXPECT_THAT(pipelines(), IsEmpty());

    std::set<std::string> seen;
    const engine::Callback<void()> look([&] { seen = bonds(); });
    battle.Do([&] {
        EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(1).Listen(look);
        EXPECT_EQ(Shop::SellHeroFromBattle(1, HeroAt(1)->SMID()), Refusal::none);
        tolvi::GameEventManager::Instance().MainThreadUpdate();
    });
    battle.Play(1);
    EXPECT_THAT(seen, IsEmpty()) << "the screen is told again when they have ended";
    battle.Do([&] { EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(1).Ignore(look); });
}

}  // namespace
}  // namespace game
