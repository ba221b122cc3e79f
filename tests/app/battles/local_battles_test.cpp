/*
 * Checks what a battle started on the device takes along: the equipment of a hero, that of the
 * current pet, and the one preparation that may go on when its answer arrives. The equipment tests
 * fill the shared stores with ids that lead from a wearer to his items, and compare the finished
 * list, order included. Ids that lead nowhere are left out of it. The stores outlive a test, so
 * each of these empties what it has filled.
 */
#include "app/battles/local_battles.h"

#include <gtest/gtest.h>
#include <string>

#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "net/messages/tower.h"
#include "tests/battle/sample_tables.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

TEST(LocalBattles, HeroesWearWhatThePlayerHas) {
    PetCollection& store = Store<PetCollection>();
    // Position 2 is put in before position 1, and the expected list begins with item 51 as well:
    // the order is that of the map, not of the positions.
    store.hero_to_equip_map[600100].hero_equip_one = {{2, 51}, {1, 50}, {3, 99}};  // nobody knows 99
    store.hero_equip_map[50] = PetEquipInfo(50, 7, 600100, false, 12, {PetEquipBuffInfo(1, 2, 3)});
    store.hero_equip_map[51] = PetEquipInfo(51, 8, 600100, false);
    // The battle gets the second number of an item, 8 and 7, and not the key it is stored under.
    // An item without a trigger is given -1.
    const std::vector<S2C_GveEquipBattle> expected = {
        {.id = 8, .trigger_id = -1}, {.id = 7, .buffs = {{.type = 2, .buf = 1, .val = 3}}, .trigger_id = 12}};
    EXPECT_EQ(GetHeroBattleEquips(600100), expected);
    EXPECT_TRUE(GetHeroBattleEquips(600200).empty());
    store.hero_to_equip_map.Clear();
    store.hero_equip_map.Clear();
}

TEST(LocalBattles, PetsWearTheirSuitAndAccessories) {
    GvePetConfigVO table;
    table.pet.Add(900001).pet_org_id = 900001;
    PetEquipBuffPoolVO& pool = table.buff_pool.Add();
    pool.id = 4;
    pool.start_val = 29;
    PetAccessoriesLevel& level = table.pet_accessories_level.Add();
    level.id = 1800001;
    level.star = 2;
    level.trigger_id = {4};
    level.trigger_ratio = 5000;
    ASSERT_TRUE(ReplaceTable<PetConfigManager>(table));

    PetCollection& store = Store<PetCollection>();
    store.current_pet_id = 900001;
    PackagePetInfo& pet = store.gve_pet_package[900001];
    // The pet wears suit 3, so its equipment is looked up there. The accessories below are filed
    // under suit 1, a numbering of their own.
    pet.current_suit = 3;
    pet.pet_equip_suit_map[3].equip_pos_map = {{1, 50}, {2, 99}};  // nobody knows 99
    store.pet_equip_map[50] = PetEquipInfo(50, 7, 0, false, 12, {PetEquipBuffInfo(1, 2, 3)});
    // Of three accessories one counts: 1800001 has a level row for its 2 stars, 1800002 has none,
    // and 1800003 isn't in the bag.
    Store<Accessories>().petAccessory = {
        .bag_map = {{1800001, {.star = 2}}, {1800002, {.star = 1}}},  // there are no levels of the second
        .pet_suit_accessory = {{1, {.pos_to_accessory_map = {{1, 1800001}, {2, 1800002}, {3, 1800003}}}}}};
    // The accessory comes after the equipment and has no item id, hence -1. Its value is the
    // pool's start of 29 times 5000 / 10000, which is 14.5 and is cut to 14.
    const std::vector<S2C_GveEquipBattle> expected = {
        {.id = 7, .buffs = {{.type = 2, .buf = 1, .val = 3}}, .trigger_id = 12},
        {.id = -1, .buffs = {{.type = -1, .buf = 4, .val = 14}}}};
    EXPECT_EQ(GetPetBattleEquips(), expected);

    store.gve_pet_package.Clear();
    store.pet_equip_map.Clear();
    Store<Accessories>().petAccessory = {};
    store.current_pet_id = 0;
    // With no current pet there is nobody to wear anything, and the answer is an empty list.
    EXPECT_TRUE(GetPetBattleEquips().empty());
}

struct PreparationTest : ScreenTest {};

TEST_F(PreparationTest, TheBattleIsTheOneChosenLast) {
    std::string taken;
    // Each call notes its own name when its turn comes, so the text shows who went on, and whether
    // anybody did so twice.
    const auto prepare = [&](const char* name, int32_t hero) {
        NextBattle().Ask(C2S_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO, {.int_value = hero},
                         S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO, [&taken, name] { taken += name; });
    };
    prepare("first", 600100);
    prepare("second", 600200);
    // Both requests wait for the same type of message, so an answer can be told only by its turn:
    // the first belongs to the choice that was given up and must start nothing.
    game::Hear(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO, {});
    EXPECT_EQ(taken, "") << "that was the one before";
    game::Hear(S2C_MESSAGE_TYPE::STONE_STORY_BATTLE_INFO, {});
    EXPECT_EQ(taken, "second");
}

}  // namespace
}  // namespace game
