/*
 * Checks a dictionary that gives out pointers to its values, so that they can be changed in place
 * while other threads read. Growth must leave the values where they are, and replacing one puts a
 * new value in its place instead of writing over the old. Threads call DeferredFree::Rest at
 * points where they hold no such pointers. The last test runs two readers beside two writers.
 */
#include "base/concurrent_ref_dictionary.h"

#include <gtest/gtest.h>
#include <map>
#include <random>
#include <thread>
#include <vector>

#include "engine/math/fixed_vector.h"

namespace tolvi {
namespace {

using engine::BigInt;
using engine::DeferredFree;
using engine::Fixed;
using engine::FixedVec3;

// The cells may be written while others read them. The id is plain, so it is set before the unit
// is added and left alone afterwards.
struct Unit {
    Cell<BigInt> hp{};
    Cell<FixedVec3> position{};
    int id = 0;
};

TEST(ConcurrentRefDictionary, AddsSetsChangesInPlaceAndRemoves) {
    ConcurrentRefDictionary<int, Unit> units;
    EXPECT_EQ(units.TryGetRefValue(7), nullptr);
    EXPECT_TRUE(units.TryAdd(7, {.hp = 10}));
    EXPECT_FALSE(units.TryAdd(7, {.hp = 20}));
    units.TryGetRefValue(7)->hp -= 3;
    EXPECT_EQ(units.TryGetRefValue(7)->hp, 7);

    Unit* replaced = units.TryGetRefValue(7);
    // False means that the key was there and its value was replaced; for a new key, as further
    // below, the answer is true.
    EXPECT_FALSE(units.TrySet(7, {.hp = 20}));
    replaced->hp = 1;  // nobody sees it any more
    EXPECT_EQ(units.TryGetRefValue(7)->hp, 20);

    EXPECT_TRUE(units.TryRemove(7));
    EXPECT_FALSE(units.TryRemove(7));
    EXPECT_FALSE(units.ContainsKey(7));
    EXPECT_TRUE(units.TrySet(7, {.hp = 30}));
    EXPECT_EQ(units.Count(), 1);
    units.Clear();
    EXPECT_EQ(units.Count(), 0);
    EXPECT_FALSE(units.ContainsKey(7));
}

TEST(ConcurrentRefDictionary, KeepsValuesWhereTheyAreWhenItGrows) {
    ConcurrentRefDictionary<int64_t, Unit> units;
    units.TryAdd(0, {});
    Unit* first = units.TryGetRefValue(0);
    // Keys with a pattern: the low half empty, or equal to the high half.
    for (int64_t i = 1; i < 3000; ++i) {
        EXPECT_TRUE(units.TryAdd(i << 32, {.id = static_cast<int>(i)}));
        // Folding the two halves together with xor would turn all these keys into 0, so a weak
        // hash would show here.
        EXPECT_TRUE(units.TryAdd(i << 32 | i, {}));
    }
    EXPECT_EQ(units.TryGetRefValue(0), first);
    // Key 0 and two keys for each of the 2999 values of i: 1 + 2 * 2999 = 5999.
    EXPECT_EQ(units.Count(), 5999);
    for (int64_t i = 1; i < 3000; ++i) ASSERT_EQ(units.TryGetRefValue(i << 32)->id, i);
}

TEST(ConcurrentRefDictionary, AgreesWithAMapOverManyRandomSteps) {
    ConcurrentRefDictionary<int, int> ours;
    std::map<int, int> theirs;
    std::mt19937 random(1);
    for (int step = 0; step < 100'000; ++step) {
        // The window of 500 keys moves from 0..499 to 999..1498, so old keys drop out of use and
        // new ones keep coming.
        const int key = static_cast<int>(random() % 500) + step / 100;  // ids move on as in a battle
        if (random() % 2) {
            ASSERT_EQ(ours.TrySet(key, step), theirs.insert_or_assign(key, step).second);
        } else {
            ASSERT_EQ(ours.TryRemove(key), theirs.erase(key) == 1);
        }
    }
    ASSERT_EQ(ours.Count(), static_cast<int>(theirs.size()));
    for (const auto& [key, value] : theirs) ASSERT_EQ(*ours.TryGetRefValue(key), value);
    DeferredFree::Rest();
}

TEST(ConcurrentRefDictionaryThreads, ReadersFollowWhatWritersAddChangeAndRemove) {
    constexpr int count = 200;
    constexpr int64_t large = int64_t{1} << 62;
    ConcurrentRefDictionary<int, Unit> units;
    std::atomic<bool> done{false};
    const auto read = [&] {
        while (!done) {
            for (int id = 0; id < 2 * count; ++id) {
                const Unit* unit = units.TryGetRefValue(id);
                if (!unit) continue;
                // Copied once, so that both comparisons below judge the same reading.
                const BigInt hp = unit->hp;
                // Small and large values, never a mixture.
                EXPECT_TRUE(hp == unit->id || hp == BigInt(large) * 8 + unit->id) << hp.ToText();
                EXPECT_GE(unit->position->x, 0);
            }
            // Comes after the pass, when unit is out of scope and this thread holds no pointer
            // into the dictionary.
            DeferredFree::Rest();
        }
    };
    // Each writer has 200 ids of its own, so nobody else can remove a unit between its TryAdd and
    // the changes in place.
    const auto write = [&](int first) {
        for (int round = 0; round < 100; ++round) {
            // From the second round on half of the ids are still there; TryAdd then fails and
            // leaves the old unit.
            for (int id = first; id < first + count; ++id) units.TryAdd(id, {.hp = id, .id = id});
            for (int id = first; id < first + count; ++id) {
                Unit* unit = units.TryGetRefValue(id);
                // 2^62 * 8 is 2^65, more than 64 bits hold, so hp switches between a small and a
                // large value.
                unit->hp = BigInt(large) * 8 + id;
                unit->position = {round, 0, 0};
                unit->hp = id;
            }
            for (int id = first; id < first + count; id += 2) units.TryRemove(id);
            DeferredFree::Rest();
        }
    };
    std::thread readers[] = {std::thread(read), std::thread(read)};
    std::thread writers[] = {std::thread(write, 0), std::thread(write, count)};
    for (std::thread& writer : writers) writer.join();
    done = true;
    for (std::thread& reader : readers) reader.join();
    // Each writer ends by removing every second of its 200 ids: 100 remain from each.
    EXPECT_EQ(units.Count(), count);
}

}  // namespace
}  // namespace tolvi
