/*
 * Checks a map that keeps its entries in the order of adding, first with small fixed cases and
 * then with random steps. For the random steps a plain vector of pairs repeats the same changes by
 * linear search. The two must agree on each answer and on the count, and at the end on order and
 * values.
 */
#include "base/ordered_map.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <random>

#include "engine/core/error.h"

namespace tolvi {
namespace {

using testing::ElementsAre;

TEST(OrderedMap, KeepsTheOrderOfAdding) {
    OrderedMap<std::string, int> ranks = {{"wall", 3}, {"archer", 1}, {"mage", 2}};
    EXPECT_FALSE(ranks.Add("wall", 9));
    ranks["knight"] = 4;
    // Writing to a known key replaces the value and keeps its place, so archer stays before mage.
    ranks["archer"] = 5;
    EXPECT_TRUE(ranks.Remove("wall"));
    EXPECT_FALSE(ranks.Remove("wall"));
    EXPECT_THAT(ranks.Keys(), ElementsAre("archer", "mage", "knight"));
    EXPECT_THAT(ranks.Values(), ElementsAre(5, 2, 4));

    // rank refers to the stored value even though the entry is const: archer becomes 5 + 6 = 11.
    for (const auto& [name, rank] : ranks) rank += static_cast<int>(name.size());
    EXPECT_EQ(ranks.At("archer"), 11);
    EXPECT_EQ(ranks.Find("wall"), nullptr);
    EXPECT_THROW(ranks.At("wall"), engine::Error);

    EXPECT_THROW(ranks.Assign({"a", "b"}, {1}), engine::Error);
    ranks.Assign({"a", "b"}, {1, 2});
    EXPECT_EQ(ranks, (OrderedMap<std::string, int>{{"a", 1}, {"b", 2}}));
}

TEST(OrderedMap, TakesItsOwnValuesAsKeys) {
    OrderedMap<int32_t, int32_t> next;
    next[0] = 1;
    // The key is what At has just returned and may lie in the very storage that this insertion
    // moves. With i = 0, At gives 1 and next[1] becomes 2.
    for (int32_t i = 0; i < 100; ++i) next[next.At(i)] = i + 2;
    for (int32_t i = 0; i <= 100; ++i) ASSERT_EQ(next.At(i), i + 1);

    OrderedMap<int32_t, int32_t> map = {{1, 8}, {2, 1}, {3, 2}};
    EXPECT_TRUE(map.Remove(map.At(2)));
    EXPECT_EQ(map, (OrderedMap<int32_t, int32_t>{{2, 1}, {3, 2}}));
}

// Through every size of the index, with removals that leave holes in it.
TEST(OrderedMap, AgreesWithAPlainListWhateverHappens) {
    OrderedMap<int32_t, bool> map;
    std::vector<std::pair<int32_t, bool>> list;
    std::mt19937 random(7);
    for (int step = 0; step < 20000; ++step) {
        // Odd steps use small keys, even steps multiples of 2^20, whose low 20 bits are zero and
        // crowd an index that looks at those bits. The largest, 299 * 2^20, still fits int32_t.
        const int32_t key = static_cast<int32_t>(random() % 300) * (step % 2 ? 1 : 1 << 20);
        const auto found =
            std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry.first == key; });
        ASSERT_EQ(map.Has(key), found != list.end());
        // Grows for a while, then shrinks.
        if (random() % 100 < (step % 5000 < 2500 ? 70u : 30u)) {
            const bool value = random() % 2;
            ASSERT_EQ(map.Add(key, value), found == list.end());
            if (found == list.end()) list.emplace_back(key, value);
        } else {
            ASSERT_EQ(map.Remove(key), found != list.end());
            if (found != list.end()) list.erase(found);
        }
        // The last of these comes at step 17999, so the remaining 2000 steps leave entries for the
        // comparison below.
        if (step % 3000 == 2999) {
            map.Clear();
            list.clear();
        }
        ASSERT_EQ(map.Count(), list.size());
    }
    size_t at = 0;
    for (const auto& [key, value] : map) EXPECT_EQ(std::pair(key, value), list[at++]);
    for (const auto& [key, value] : list) EXPECT_EQ(map.At(key), value);
}

}  // namespace
}  // namespace tolvi
