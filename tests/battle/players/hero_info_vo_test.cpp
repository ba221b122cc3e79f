/*
 * Gives a hero equipment, accessories, souls, wings and parts, and checks which buffs and triggers
 * come out of them. The config tables are small pieces of JSON; a setter looks up the ids it is
 * given in them and fills lists on HeroInfoVO, while a pet gets its equipment through the
 * constructor of PlayerPetInGameVO. Pool ids that a table does not have are skipped, and a trigger
 * of -1 brings no trigger. Many values are parts of 10000, so 2500 becomes 0.25, but val_type can
 * change that.
 */
#include "battle/players/hero_info_vo.h"

#include <gmock/gmock.h>

#include "battle/players/player_pet_in_game_vo.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_growth_config_managers.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using engine::Fixed;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::Pair;
using Buff = TriggerBuffType;
using Buffs = std::vector<HeroSoulBuffVO>;

// What a hero has gained outside of battles comes with it: hero 600100, whose only style is 3.
class GrownHero : public ::testing::Test {
  protected:
    // hero_style is a set of bits: 8 is 1 << 3, which makes 3 the only style.
    const TestTable<HeroConfigManager, HeroConfigVO> heroes{"hero_config", R"({
        "hero": {"600100": {"hero_style": 8, "hero_soul": [1, 2, 3]}},
        "skin_list": [{"skin_id": 600100, "hero_config_id": 600100, "hero_original_id": 600100,
                       "skill_id": "empty"}]})"};
    const TestTable<PetConfigManager, GvePetConfigVO> equipment{"gve_pet_config", R"({
        "pet": {"900001": {"trigger_id": -1}},
        "buff_pool": [{"id": 1, "trigger_type": [1]}, {"id": 2, "trigger_type": [1, 2], "val_type": 1}],
        "gve_equip": {"1": {"base_trigger_id": 31, "trigger_id": 32, "suit_id": 5}},
        "gve_equip_suit": {"5": {"number": [2, 3], "trigger_id": [[33], [34]]}},
        "gve_new_equip": {"1": {"base_trigger_id": 21, "suit_id": 5}, "2": {"base_trigger_id": -1, "suit_id": -1}},
        "gve_new_equip_suit": {"5": {"number": [2, 4], "trigger_id": [[11], [12, 13]], "fetter": [[1, 2, 3]]}},
        "active_fetters": {"1": {"hero_original_id": 600100, "fetter": "a"}, "2": {"hero_original_id": 7, "fetter": "b"},
                           "3": {"hero_original_id": 600100, "fetter": "a"}},
        "equip_pos": [{"id": 1}, {"id": 2}, {"id": 3}]})"};
    HeroInfoVO hero{600100, 2, 0};
};

TEST_F(GrownHero, OnlyTheHighestStepOfASuitCounts) {
    // The suit has steps at 2 and 4 pieces. Three pieces stay on the first, and four bring 12 and
    // 13 in place of 11, not on top of it. The bonds belong to the first step: of 1, 2 and 3, the
    // second is another hero's, and the other two share the name "a", which is listed once.
    struct {
        int32_t pieces;
        std::vector<int32_t> triggers;
        std::vector<std::string> bonds;
    } const cases[] = {{1, {}, {}}, {2, {11}, {"a"}}, {3, {11}, {"a"}}, {4, {12, 13}, {}}};
    for (const auto& one : cases) {
        HeroInfoVO wearer(600100, 0, 0);
        std::vector<S2C_GveEquipBattle> equips(one.pieces, {.id = 1, .trigger_id = 22});
        equips.push_back({.id = 2, .trigger_id = -1});
        // An id of -1 is an empty place and does not get into equip_list. Equip 2 does, though it
        // has no suit, hence pieces + 1.
        equips.push_back({.id = -1});
        wearer.SetHeroEquipInfo(equips);
        EXPECT_EQ(wearer.equip_suit_buff_list, one.triggers);
        EXPECT_EQ(wearer.active_fetter, one.bonds);
        ASSERT_EQ(wearer.equip_list.size(), one.pieces + 1);
        // The base trigger comes from the table, the other one from the equip as it was passed in.
        EXPECT_EQ(wearer.equip_list[0].base_trigger_id, 21);
        EXPECT_EQ(wearer.equip_list[0].trigger_id, 22);
    }
}

TEST_F(GrownHero, DrawnBuffsOfOneTypeAddUp) {
    // The id of -1 does not keep the buffs from counting. Worn twice, key 3 gets strength 2 *
    // (0.25 + 4) = 8.5 and agility 2 * 4 = 8, as pool row 2 raises both. Key -1 gets 2 * 1 = 2.
    // Row 99 does not exist.
    const S2C_GveEquipBattle bare{.id = -1, .buffs = {{3, 1, 2500}, {3, 2, 4}, {-1, 1, 10000}, {3, 99, 7}}};
    hero.SetHeroEquipInfo({bare, bare});
    EXPECT_THAT(hero.equip_custom_buff_dict,
                ElementsAre(Pair(-1, Buffs{{Buff::add_strength, 2}}),
                            Pair(3, Buffs{{Buff::add_strength, Fixed::Of("8.5")}, {Buff::add_agility, 8}})));
    // A pet id of 0 means no pet, but its equipment is read all the same. Two pieces of suit 5
    // reach the step at 2 and bring 33. bare is there only once, so its strength is 0.25 + 4 =
    // 4.25.
    const PlayerPetInGameVO pet({.pet_id = 0}, {{.id = 1}, {.id = 1}, bare}, 1);
    EXPECT_FALSE(pet.HasPet());
    EXPECT_THAT(pet.equip_list.GetReadOnlyArray(),
                ElementsAre(BattlePetEquipVO{1, 31, 32}, BattlePetEquipVO{1, 31, 32}));
    EXPECT_THAT(pet.equip_suit_buff_list.GetReadOnlyArray(), ElementsAre(33));
    EXPECT_EQ(pet.equip_custom_buff_dict.at(3)[0].buff_value, Fixed::Of("4.25"));
}

TEST_F(GrownHero, AccessoriesBringBuffsOrTriggers) {
    const TestTable<CardConfigManager, CardConfigVO> cards("card_config", R"({"buff_pool": [
        {"id": 1, "trigger_type": [5], "val_type": 1, "trigger_id": 70}, {"id": 2, "val_type": 2, "trigger_id": 77},
        {"id": 3, "trigger_type": [6], "val_type": 2, "trigger_id": -1}]})");
    // Row 1 brings its 30 as a buff, without its trigger 70. Row 2 has no type and brings trigger
    // 77. Row 3 shares val_type 2 with it but has the trigger -1, so it is a buff of 2500 / 10000
    // = 0.25. There is no row 4.
    hero.SetHeroAccessoriesInfo({{.buffs = {{0, 1, 30}, {0, 2, 30}, {0, 3, 2500}, {0, 4, 1}}}});
    EXPECT_EQ(hero.hero_accessories_buff_list,
              (Buffs{{Buff::add_attack_speed, 30}, {Buff::add_skill_cd_reduction, Fixed::Of("0.25")}}));
    EXPECT_THAT(hero.hero_trigger_list, ElementsAre(77));
}

TEST_F(GrownHero, SoulsNeedAnOpenSlot) {
    const TestTable<CardConfigManager, CardConfigVO> cards("card_config", R"({
        "hero_soul": {"1": {"unlock_hero_lv": 3, "base_trigger_id": 1}, "2": {"unlock_hero_lv": 4, "base_trigger_id": 1},
                      "3": {"unlock_hero_lv": 9, "base_trigger_id": 2}},
        "hero_soul_buff_pool": [{"id": 1, "trigger_type": [1], "value_range": [5000, 9000]},
                                {"id": 2, "trigger_type": [2], "value_range": [20000], "val_type": 1}]})");
    // With false nothing opens, even though -1 has all bits set.
    hero.SetHeroSoulBaseInfo(false, -1);
    EXPECT_THAT(hero.hero_soul_buff_list, IsEmpty());
    hero.SetHeroSoulBaseInfo(true, 1 << 2);  // the second is closed
    // These buffs go behind the base ones and are not added up, so strength is listed twice. The
    // base ones take the first number of value_range over 10000: 5000 gives 0.5, and 20000 gives 2
    // even with val_type 1.
    hero.SetHeroSoulInfo(true, {.buffs = {{1, 2500}, {9, 1}}});
    EXPECT_EQ(hero.hero_soul_buff_list, (Buffs{{Buff::add_strength, Fixed::Of("0.5")},
                                               {Buff::add_agility, 2},
                                               {Buff::add_strength, Fixed::Of("0.25")}}));
}

TEST_F(GrownHero, WingsAreForOneStyle) {
    const TestTable<WingConfigManager, WingConfigVO> wings("wing", R"({
        "wing": {"1": {"hero_type": 3, "plumage_id": 9}, "2": {"hero_type": 4, "plumage_id": 9}},
        "plumage": {"9": {"skill_id": 4, "base_attribute": [7, 8]}},
        "base_attribute": [{"id": 7, "quality": 2, "level": 3, "type": [1], "value": 300, "val_type": 1},
                           {"id": 8, "quality": 2, "level": 4, "type": [2], "value": 300}],
        "quality_up": [{"quality": 1}, {"quality": 2, "skill_level": 5}],
        "skill_level": [{"id": 4, "level": 5, "trigger_id": 88}],
        "plumage_quality": [{"id": 9, "quality": 2, "extra_trigger_id": 70}, {"id": 9, "quality": 3, "extra_trigger_id": 71}],
        "add_buff_pool": [{"id": 6, "trigger_id": 99}, {"id": 7, "trigger_id": -1}]})");
    // A stamp_level of -1 leaves the wing at quality 1 and level 0, without buffs. Wing 2 is for
    // style 4, so it is shown but brings nothing. Wing 1 at quality 2 brings 70 from its plumage,
    // 88 from skill 4 at the level 5 that this quality stands for, and 99 from row 6 of the pool.
    struct {
        int32_t wing, stamp_level;
        std::vector<int32_t> shown;  // wing, quality, level
        std::vector<int32_t> triggers;
    } const cases[] = {
        {0, 3, {0, 0, 0}, {}},
        {1, -1, {1, 1, 0}, {}},
        {2, 3, {2, 2, 3}, {}},
        {1, 3, {1, 2, 3}, {70, 88, 99}},
    };
    for (const auto& one : cases) {
        HeroInfoVO wearer(600100, 0, 0);
        wearer.SetWingInfo({one.wing, one.stamp_level, 2, {6, 7}});
        const HeroWingInfo& wing = wearer.wear_wing_info;
        EXPECT_THAT((std::vector{wing.wing_config_id, wing.wing_quality, wing.wing_level}), one.shown);
        EXPECT_EQ(wearer.hero_trigger_list, one.triggers);
        // The 300 come from attribute 7, which is for level 3. Attribute 8 is for level 4, which
        // the wing has not reached.
        EXPECT_EQ(wearer.hero_rune_buff_list,
                  one.triggers.empty() ? Buffs() : Buffs({{Buff::add_strength, 300}}));
    }
}

TEST_F(GrownHero, PartsCountAloneAndTogether) {
    const TestTable<HeroEquipPartConfigManager, HeroEquipPartVO> parts("hero_equip_part", R"({
        "part_property": [{"hero_id": 600100, "part": 1, "base_buff_ids": [1, 1, 2, 1, 1], "break_buff": [[2, 3], [5, 4]]}],
        "buff_pool": {"1": {"trigger_type": [1], "value": 100, "val_type": 1, "trigger_id": -1},
                      "2": {"trigger_type": [2], "value": 5000, "trigger_id": -1}, "3": {"trigger_id": 53},
                      "4": {"trigger_id": 54}, "5": {"trigger_id": 55}, "6": {"trigger_id": 56}},
        "level_buff": [{"level": 5, "buff_id": 5}, {"level": 8, "buff_id": 6}, {"level": 9, "buff_id": 4}]})");
    // Each pair is a part and its level. Part 1 at level 3 takes the third of base_buff_ids, buff
    // 2, and has passed the break at 2 for trigger 53, but not the one at 5. All levels together
    // make 5 + 3 + 0 = 8, enough for 55 and 56 but not for the row at 9.
    hero.SetEquipPartInfo({{2, 5}, {1, 3}, {3, 0}});
    EXPECT_EQ(hero.hero_rune_buff_list, (Buffs{{Buff::add_agility, Fixed::Of("0.5")}}));
    EXPECT_THAT(hero.hero_trigger_list, ElementsAre(53, 55, 56));
}

}  // namespace
}  // namespace game
