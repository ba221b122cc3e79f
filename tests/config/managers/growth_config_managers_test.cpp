/*
 * Checks the tables behind cards, pets, element cards, magic formations, hero equipment and wings.
 * Each test fills only the rows its questions need, reads them through FileOf, and asks for values
 * at limits, for duplicates and for missing keys. Card properties also depend on the shared
 * HeroConfigManager instance, which has to be filled before they are asked for.
 */
#include <gtest/gtest.h>

#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/element_card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_growth_config_managers.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "engine/core/log.h"
#include "tests/support/table_file.h"

namespace game {
namespace {

using engine::Fixed;

TEST(CardConfigManager, TellsTheLevelsThatAQualityAllows) {
    CardConfigVO table;
    // Makes the qualities 0, 1 and 2 of colour 2, as limit / 10 - 1 is an integer division. The
    // limit is exclusive: quality 1 has 21 and so allows level 20.
    for (const int32_t limit : {11, 21, 31}) {
        HeroQualityUpVO& step = table.hero_quality_up.Add();
        step.colour = 2;
        step.quality = limit / 10 - 1;
        step.level_limit = limit;
    }
    CardConfigManager cards;
    ASSERT_TRUE(cards.Read(FileOf(table)));
    EXPECT_EQ(cards.GetHeroLvLimit(2, 1), 20);
    EXPECT_EQ(cards.GetHeroQualityLimit(2), 2);
    // Level 10 is the last that quality 0 allows, as 11 - 1 = 10, so the next quality is 1. Level
    // 30 is the end of the last quality, and 0 then says that there is none after it.
    EXPECT_EQ(cards.GetNextLvLimitQuality(2, 10), 1);
    EXPECT_EQ(cards.GetNextLvLimitQuality(2, 30), 0);

    const engine::LogCapture log;
    // Colour 3 has no rows at all, and both limits are then 0.
    EXPECT_EQ(cards.GetHeroLvLimit(3, 0), 0);
    EXPECT_EQ(cards.GetHeroQualityLimit(3), 0);
}

TEST(CardConfigManager, GrowsPropertiesByLevelAndThenByQuality) {
    HeroConfigVO hero_table;
    SkinDataVO& skin = hero_table.skin_list.Add();
    skin.skin_id = 1205;
    skin.hero_config_id = 1201;
    // The properties are asked for by skin 1205 but stored under hero 1201, and the shared
    // instance supplies that link. It keeps this table after the test ends, so other tests that
    // use the instance load their own.
    ASSERT_TRUE(HeroConfigManager::Instance().Read(FileOf(hero_table)));

    CardConfigVO table;
    GveHeroLevelProperty& hero = table.hero_level_property.Add(1201);
    hero.strength = {0, 0, 100};
    hero.attack_speed = {0, 0, Fixed::Of("0.8")};
    // Three empty rows push the one with 0.5 to position 3, so a lookup that is off by one finds
    // no growth and the result changes.
    for (int level = 0; level < 3; ++level) hero.level_property.Add();
    hero.level_property.Add().strength = Fixed::Of("0.5");
    hero.property.Add();
    hero.property.Add().strength = Fixed::Of("0.25");
    CardConfigManager cards;
    ASSERT_TRUE(cards.Read(FileOf(table)));
    // The two growths are applied one after the other: 100 * (1 + 0.5) = 150, then 150 * (1 +
    // 0.25) = 187.5. Adding them up first would give only 175. No growth is entered for attack
    // speed, which stays at 0.8.
    EXPECT_EQ(cards.strength(1205, 1, 3, 2), Fixed::Of("187.5"));
    EXPECT_EQ(cards.attack_speed(1205, 1, 3, 2), Fixed::Of("0.8"));

    const engine::LogCapture log;
    // 9 is neither a skin nor a hero in the tables, and the property falls back to 0.
    EXPECT_EQ(cards.strength(9, 1, 3, 2), Fixed(0));
}

TEST(PetConfigManager, FindsPetsRunesAndPositions) {
    GvePetConfigVO table;
    // The default pet is the only row, so it is what GetPet(0) has to return.
    table.pet.Add(PetConfigManager::default_pet_id).name = "default";
    // 5 occurs at positions 0 and 2, and the later one counts. A rune that is not in the list
    // gives -1.
    table.trigger_rune = {5, 8, 5};
    // Skill level 2 is reached at level 5 and again at level 3, the higher one first. The answer
    // has to be 3, so stopping at the first match would be wrong.
    for (const auto& [level, skill] : {std::pair{1, 1}, {5, 2}, {3, 2}}) {
        PetExpVO& step = table.pet_exp.Add(level);
        step.level = level;
        step.skill_level = skill;
    }
    PartPosInfoVO& part = table.part_pos_info.Add();
    part.type = 4;
    // The lookup goes backwards from a position to the type of the part that lists it: 2 leads to
    // type 4, and 3 is in no list and gives -1.
    part.pos_arr = {1, 2};
    PetConfigManager pets;
    ASSERT_TRUE(pets.Read(FileOf(table)));
    EXPECT_EQ(pets.GetPet(0)->name, "default");
    EXPECT_EQ(pets.GetPetRunePropertyIndex(5), 2);
    EXPECT_EQ(pets.GetPetRunePropertyIndex(7), -1);
    EXPECT_EQ(pets.GetPetMinLevelBySkillLevel(2), 3);
    EXPECT_EQ(pets.GetPetMinLevelBySkillLevel(4), -1);
    EXPECT_EQ(pets.GetSuitType(2), 4);
    EXPECT_EQ(pets.GetSuitType(3), -1);
    EXPECT_EQ(pets.GetPetRuneMaxLevel(), 0);
}

TEST(ElementCardConfigManager, CountsLevelsAndFindsPairs) {
    ElementCardConfigVO table;
    struct Step {
        int32_t colour;
        int32_t level;
        int32_t exp;
    };
    // Colour 2 is the one under test; the cheap rows of colours 1 and 3 around it would add levels
    // if the count ran across colours.
    for (const Step& s : {Step{1, 1, 1}, {2, 1, 100}, {2, 2, 200}, {2, 3, 0}, {3, 1, 1}}) {
        ElementCardLevelVO& step = table.card_level.Add();
        step.color = s.colour;
        step.level = s.level;
        step.exp = s.exp;
    }
    ElementCardVO& master = table.element_card.Add(10);
    master.master_type = 1;
    master.slave_type = 2;
    ElementCardVO& slave = table.element_card.Add(20);
    slave.master_type = 3;
    slave.slave_type = 4;
    ElementCardSlotComboEffectVO& effect = table.slot_combo_effect.Add(77);
    effect.id = 77;
    // Each condition pairs a master type with a slave type, in the order of the cards: card 10
    // meets {1, 2} and card 20 meets {3, 4}. Swapping the cards therefore fails, and the output is
    // then set to -1 instead of keeping the earlier 77.
    effect.conditions = {{1, 2}, {3, 4}};
    ElementCardConfigManager cards;
    ASSERT_TRUE(cards.Read(FileOf(table)));

    // 30 + 300 = 330 pays 100 for the first level and 200 for the second, and the 30 left over
    // meet the last step, whose exp is 0 and which ends the count. With 30 + 50 = 80 the first 100
    // is not reached.
    EXPECT_EQ(cards.GetElementCardLevelExpAddLevel(2, 1, 30, 300), 2);
    EXPECT_EQ(cards.GetElementCardLevelExpAddLevel(2, 1, 30, 50), 0);
    // Colour 2 holds the highest level, 3, even though the row of colour 3 stands last in the
    // table.
    EXPECT_EQ(cards.GetElementCardLevelVOMax()->color, 2);
    int32_t found = 0;
    EXPECT_TRUE(cards.IsComboEffect(10, 20, found));
    EXPECT_EQ(found, 77);
    EXPECT_FALSE(cards.IsComboEffect(20, 10, found));
    EXPECT_EQ(found, -1);
}

TEST(MagicFormationConfigManager, SortsAnimasByQuality) {
    MagicFormationConfigVO table;
    // Only the qualities 0, 1 and 2 are accepted. Quality 2 has no rows and 3 is out of range, yet
    // both lookups give an empty list.
    for (const auto& [id, quality] : {std::pair{11, 0}, {12, 1}, {13, 0}}) {
        MagicAnimaVO& anima = table.anima.Add();
        anima.id = id;
        anima.lv = quality;
    }
    MagicFormationConfigManager formations;
    ASSERT_TRUE(formations.Read(FileOf(table)));
    EXPECT_EQ(formations.GetAnimaListByQuality(0), (std::vector{11, 13}));
    EXPECT_TRUE(formations.GetAnimaListByQuality(2).empty());
    EXPECT_TRUE(formations.GetAnimaListByQuality(3).empty());

    const engine::LogCapture log;
    table.anima.Add().lv = 3;
    EXPECT_FALSE(formations.Read(FileOf(table)));
    // Takes the row with quality 3 out again, so that -1 is the only reason left for the second
    // refusal.
    table.anima.Any().pop_back();
    table.anima.Add().lv = -1;
    EXPECT_FALSE(formations.Read(FileOf(table)));
}

TEST(HeroEquipPartConfigManager, FindsPropertiesByHeroAndPart) {
    HeroEquipPartVO table;
    // Both rows are for hero 3 and part 1. The table is accepted and the later row, with buff 2,
    // replaces the earlier one.
    for (const int32_t buff : {1, 2}) {
        HeroEquipPartPropertyVO& row = table.part_property.Add();
        row.hero_id = 3;
        row.part = 1;
        row.base_buff_ids = {buff};
    }
    HeroEquipPartConfigManager parts;
    ASSERT_TRUE(parts.Read(FileOf(table)));
    EXPECT_EQ(parts.TryGetPropertyVO(3, 1)->base_buff_ids, std::vector{2});
    EXPECT_EQ(parts.TryGetPropertyVO(3, 2), nullptr);
    EXPECT_EQ(parts.TryGetPropertyVO(4, 1), nullptr);
}

TEST(WingConfigManager, FindsAttributesAndTriggers) {
    WingConfigVO table;
    // Written one after the other without a separator, 3 and 21 give the same digits as 32 and 1.
    // The two rows must stay apart however the key is formed.
    for (const auto& [id, quality] : {std::pair{3, 21}, {32, 1}}) {
        WingBaseAttributeVO& row = table.base_attribute.Add();
        row.id = id;
        row.quality = quality;
    }
    // The triggers add up from the lowest quality to the one asked for, and -1 stands for none:
    // quality 2 gives just 501, and quality 3 gives 501 and 503.
    for (const auto& [quality, trigger] : {std::pair{1, 501}, {2, -1}, {3, 503}}) {
        WingPlumageQualityVO& row = table.plumage_quality.Add();
        row.id = 8;
        row.quality = quality;
        row.extra_trigger_id = trigger;
    }
    WingConfigManager wings;
    ASSERT_TRUE(wings.Read(FileOf(table)));
    EXPECT_EQ(wings.GetWingBaseAttributeVO(3, 21, 0)->id, 3);
    EXPECT_EQ(wings.GetWingBaseAttributeVO(32, 1, 0)->id, 32);
    EXPECT_EQ(wings.GetQualityExtraTriggerList(8, 2), std::vector{501});
    EXPECT_EQ(wings.GetQualityExtraTriggerList(8, 3), (std::vector{501, 503}));
    EXPECT_TRUE(wings.GetQualityExtraTriggerList(9, 3).empty());
}

}  // namespace
}  // namespace game
