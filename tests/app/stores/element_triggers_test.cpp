#include "app/stores/belongings/element_triggers.h"

#include "config/managers/heroes/element_card_config_manager.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class ElementTriggersTest : public StoreTest {
  protected:
    // Slots 1 and 2 belong together, and 1 and 3. Cards 10 and 11 are of element 5, 12 of element 6.
    ElementTriggersTest() {
        for (const auto& [id, colour, element] : {std::tuple(10, 3, 5), {11, 2, 5}, {12, 3, 6}}) {
            ElementCardVO& card = table.element_card.Add(id);
            card.id = id;
            card.color = colour;
            card.master_type = element;
            card.slave_type = element + 10;
        }
        for (const int32_t slave : {2, 3}) {
            ElementCardSlotComboVO& slots = table.slot_combo.Add();
            slots.master = 1;
            slots.slave = slave;
        }
        ElementCardSlotComboEffectVO& pair = table.slot_combo_effect.Add(7);
        pair.id = 7;
        pair.season = 4;
        pair.conditions = {{5, 15}, {6, 16}};
        pair.trigger_id = 100;
        pair.card_num = {3, 2};
        pair.trigger_id_two = 101;
        ElementCardSeasonComboEffectVO& season = table.season_combo_effect.Add(4);
        season.season = 4;
        season.num = 2;
        season.trigger_id = 200;
    }

    std::vector<int32_t> TriggersOf(const ElementCards& cards) {
        Load<ElementCardConfigManager>(table);
        return GetElementTriggerList(cards);
    }
    static BattleEditorHeroElementCardVO Card(int32_t id, std::vector<int32_t> accessories = {}) {
        BattleEditorHeroElementCardVO card{.element_card_id = id};
        for (const int32_t accessory : accessories)
            card.accessory_dict.Add(static_cast<int32_t>(card.accessory_dict.Count()) + 1,
                                    {.accessory_id = accessory});
        return card;
    }

    ElementCardConfigVO table;
};

TEST_F(ElementTriggersTest, PairsCountForThemselvesAndForTheirSeason) {
    EXPECT_EQ(TriggersOf({{1, Card(10)}, {2, Card(12)}}), (std::vector{100, 101}));
    EXPECT_EQ(TriggersOf({{1, Card(11)}, {2, Card(12)}}), (std::vector{100})) << "one of the colour";
    EXPECT_EQ(TriggersOf({{1, Card(11)}, {2, Card(12)}, {3, Card(12)}}), (std::vector{100, 100, 200}));
    EXPECT_EQ(TriggersOf({{1, Card(12)}, {2, Card(10)}}), std::vector<int32_t>()) << "the other way round";
    EXPECT_EQ(TriggersOf({{1, Card(99)}, {2, Card(12)}}), std::vector<int32_t>()) << "an unknown card";

    ElementCardSeasonSpecialComboEffectVO& special = table.season_special_combo_effect.Add();
    special.conditions = {{4, 2}};
    special.trigger_id = 300;
    EXPECT_EQ(TriggersOf({{1, Card(11)}, {2, Card(12)}, {3, Card(12)}}), (std::vector{100, 100, 300}));
}

TEST_F(ElementTriggersTest, TheHighestThresholdCounts) {
    ElementCardZhouYiComboVO& element = table.zhouyi_combo.Add();
    element.site = 1;
    element.type = 5;
    element.num = {1, 2, 3};
    element.trigger_id = {401, 402, 403};
    ElementCardHeroAccessoryEffectVO& equal = table.hero_accessory_effect.Add();
    equal.type = 1;
    equal.num = {1, 2};
    equal.score_limit = {0, 5};
    equal.trigger_id = {501, 502};
    ElementCardHeroAccessoryEffectVO& different = table.hero_accessory_effect.Add();
    different.type = 2;
    different.num = {1};
    different.trigger_id = {601};

    // The card in slot 1 is master of two slots.
    EXPECT_EQ(TriggersOf({{1, Card(10, {8, 8})}, {3, Card(10, {9, 9})}}), (std::vector{402, 501}));
    EXPECT_EQ(TriggersOf({{2, Card(10, {8, 9})}, {3, Card(10, {8})}}), (std::vector{601}));
}

}  // namespace
}  // namespace game
