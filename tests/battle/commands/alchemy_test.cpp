/*
 * Makes alchemy items out of others and puts them on a hero, checking refusals beside successes.
 * Each test loads small item tables before the battle starts and gives the player a PlayerAlchemy
 * by hand, since synthesis is refused without one. Its backpack is kept apart from
 * equipment_backpack, and the checks watch that items end up in the right one. Commands name an
 * item by the smid it got when made, while ItemsOf lists the ids of the records.
 */
#include "battle/commands/equipment/alchemy.h"

#include <gmock/gmock.h>

#include "battle/commands/equipment/equipment.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::ElementsAre;
using ::testing::UnorderedElementsAre;

// Items are called by what they are worth; 51 is one for a single hero.
TEST(Alchemy, MakesItemsThatAreWorthAsMuchAsTheirParts) {
    const PrologueTables tables;
    const TestTable<EndlessLevelCampaignConfigManager, EndlessLevelCampaignConfigVO> alchemy_table{
        "endless_level_campaign", R"({"alchemy_equip_config": {
            "3": {"id": 3, "value": 3, "quality": 1, "trigger": -1, "hero_config_id": -1},
            "4": {"id": 4, "value": 4, "quality": 1, "trigger": -1, "hero_config_id": -1},
            "7": {"id": 7, "value": 7, "quality": 2, "trigger": -1, "hero_config_id": -1},
            "51": {"id": 51, "value": 9, "quality": 6, "trigger": -1, "hero_config_id": 600100}}})"};
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        EXPECT_EQ(Shop::SynthesisAlchemyEquipment(1, {}), Refusal::not_in_this_mode);
        player.alchemy = std::make_unique<PlayerAlchemy>();
        auto& owned = player.alchemy->alchemy_equipment_backpack;
        const auto give = [&](int32_t id) {
            const Equipment item = Shop::CreatAlchemyEquipmentVO(id);
            owned.Add(item);
            return item->smid;
        };
        const int32_t three = give(3), four = give(4);
        // The parts are worth 3 + 4 = 7, which is above 6 and so refused. With 10 the same pair is
        // allowed.
        player.alchemy->max_value = 6;
        EXPECT_EQ(Shop::SynthesisAlchemyEquipment(1, {three, four}), Refusal::highest_level);
        player.alchemy->max_value = 10;
        // Now the sum is 3 + 4 + 3 = 10, which is within the limit, but no record is worth 10. The
        // refusal must leave all three parts where they are.
        const int32_t too_much = give(3);
        EXPECT_EQ(Shop::SynthesisAlchemyEquipment(1, {three, four, too_much}), Refusal::no_such_thing);
        EXPECT_THAT(battle.ItemsOf(owned), ElementsAre(3, 4, 3));
        owned.RemoveAt(2);
        EXPECT_EQ(Shop::SynthesisAlchemyEquipment(1, {three, four}), Refusal::none);
        EXPECT_THAT(battle.ItemsOf(owned), ElementsAre(7));

        player.equipment_backpack.Add(Shop::CreatEqipment(51));
        const int32_t for_one = player.equipment_backpack[0]->smid;
        // One part comes from each backpack: the 7 just made, and item 51 from the ordinary one.
        // Both are used up, and the 51 that results lies in the alchemy backpack.
        EXPECT_EQ(Shop::SynthesisAlchemyExclusiveEquipment(1, owned[0]->smid, for_one), Refusal::none);
        EXPECT_THAT(battle.ItemsOf(owned), ElementsAre(51));
        EXPECT_EQ(player.equipment_backpack.Count(), 0);
        // The 7 is still remembered here although it has been used up. The order is not part of
        // the check.
        EXPECT_THAT(player.alchemy->has_synthesis_alchemy_equipment.GetReadOnlyArray(),
                    UnorderedElementsAre(7, 51));
    });
}

TEST(Alchemy, IsWornBesideOtherEquipment) {
    const PrologueTables tables;
    // The hero gets one alchemy slot and 4 ordinary ones; the refusal below shows that the
    // ordinary ones don't count for alchemy.
    const TestTable<HeroConfigManager, HeroConfigVO> heroes{"hero_config", R"({
        "hero": {"600100": {"index": 1, "population": 1, "equip_max": 4, "alchemy_equip_default": 1}},
        "skin_list": [{"skin_id": 600100, "hero_config_id": 600100, "hero_original_id": 600100}]})"};
    const TestTable<EndlessLevelCampaignConfigManager, EndlessLevelCampaignConfigVO> alchemy_table{
        "endless_level_campaign", R"({"alchemy_equip_config": {
            "3": {"id": 3, "value": 3, "strength": 5, "quality": 1, "trigger": -1, "hero_config_id": -1},
            "4": {"id": 4, "value": 4, "strength": 7, "quality": 1, "trigger": -1, "hero_config_id": -1}}})"};
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        player.alchemy = std::make_unique<PlayerAlchemy>();
        auto& owned = player.alchemy->alchemy_equipment_backpack;
        for (const int32_t id : {3, 4}) owned.Add(Shop::CreatAlchemyEquipmentVO(id));
        const int32_t three = owned[0]->smid, four = owned[1]->smid;
        const int32_t smid = Shop::DoMakeHero(1, 600100, 0, 0, 0, 0);
        const BasicHero& hero = *BasicHeroManager::Instance().GetHero(smid);
        // The last argument names the item to replace, and -1 names none. With the only slot
        // taken, the second item is refused until the first is named; then strength goes from 5 to
        // 7 and not to 12, so the old bonus is taken off.
        EXPECT_EQ(Shop::LoadAlchemyEquipment(1, smid, three, -1), Refusal::none);
        EXPECT_EQ(hero.equipment_strength, 5);
        EXPECT_EQ(Shop::LoadAlchemyEquipment(1, smid, four, -1), Refusal::slots_full);
        EXPECT_EQ(Shop::LoadAlchemyEquipment(1, smid, four, three), Refusal::none);
        EXPECT_EQ(hero.equipment_strength, 7);
        // What a hero wears is not lost with it.
        Shop::DeleteHero(1, smid);
        EXPECT_THAT(battle.ItemsOf(owned), ElementsAre(3, 4));
        EXPECT_EQ(player.equipment_backpack.Count(), 0);
    });
}

}  // namespace
}  // namespace game
