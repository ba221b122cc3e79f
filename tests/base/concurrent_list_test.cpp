/*
 * Checks a list that hands out read-only snapshots. Readers walk a FixedArray that stays as it
 * was, while changes to the list lead to a new array at the next request. The tests cover when a
 * snapshot is shared, what happens to a walk during removal, how sorting treats odd comparisons,
 * and readers beside a writer.
 */
#include "base/concurrent_list.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <random>
#include <string>
#include <thread>

namespace tolvi {
namespace {

using ::testing::ElementsAre;

TEST(ConcurrentList, SharesOneSnapshotUntilTheNextChange) {
    ConcurrentList<int> list({5, 7});
    const FixedArray<int> before = list.GetReadOnlyArray();
    EXPECT_TRUE(before.IsSame(list.GetReadOnlyArray()));
    EXPECT_EQ(list.IndexOf(7), 1);
    // Adding nothing returns before it counts as a change, unlike the failed Remove below.
    EXPECT_FALSE(list.AddRange(std::vector<int>()));
    EXPECT_TRUE(before.IsSame(list.GetReadOnlyArray()));

    // Also an attempt that changes nothing counts.
    EXPECT_FALSE(list.Remove(9));
    EXPECT_FALSE(before.IsSame(list.GetReadOnlyArray()));
    EXPECT_THROW(list.Set(2, 1), engine::Error);
    EXPECT_EQ(list.GetReadOnlyArray().verion(), 2);

    // Adding the list to itself gives 5 7 5 7. Remove takes only the first 5, leaving 7 5 7, and
    // Set makes that 8 5 7.
    EXPECT_TRUE(list.AddRange(list));
    EXPECT_TRUE(list.Remove(5));
    list.Set(0, 8);
    EXPECT_THAT(list.GetReadOnlyArray(), ElementsAre(8, 5, 7));
    EXPECT_THAT(before, ElementsAre(5, 7));
}

TEST(ConcurrentList, CanBeEmptiedWhileItsSnapshotIsWalked) {
    ConcurrentList<std::string> list({"a", "b", "c"});
    std::string walked;
    for (const std::string& item : list.GetReadOnlyArray()) {
        list.Remove(item);
        // Makes the list replace its snapshot, so the array being walked, and the item in it, live
        // on only through the loop's own hold.
        list.GetReadOnlyArray();
        walked += item;
    }
    EXPECT_EQ(walked, "abc");
    EXPECT_EQ(list.Count(), 0);
}

TEST(ConcurrentList, SortsStablyAndSurvivesAnyComparison) {
    ConcurrentList<int> list({31, 12, 11, 32, 21});
    // Compares only the tens, so 12 stays before 11 and 31 before 32, as they were added.
    list.Sort([](int a, int b) { return a / 10 - b / 10; });
    EXPECT_THAT(list.GetReadOnlyArray(), ElementsAre(12, 11, 21, 31, 32));

    EXPECT_THROW(list.Sort([](int, int) -> int { throw std::runtime_error("no order"); }),
                 std::runtime_error);
    EXPECT_THAT(list.GetReadOnlyArray(), ElementsAre(12, 11, 21, 31, 32));

    std::vector<int> many(1000);
    std::iota(many.begin(), many.end(), 0);
    ConcurrentList<int> shuffled(many);
    std::mt19937 random(1);
    // Contradicts itself at random. The proper sort afterwards shows that no item was lost or
    // doubled.
    shuffled.Sort([&](int, int) { return static_cast<int>(random() % 3) - 1; });
    shuffled.Sort([](int a, int b) { return a - b; });
    EXPECT_THAT(shuffled.GetReadOnlyArray(), ::testing::ElementsAreArray(many));
}

TEST(FixedArray, FindsAndRefusesWhatIsOutside) {
    const FixedArray<int> array(std::vector{4, 6, 4, 8});
    const auto is_four = [](int item) { return item == 4; };
    const auto is_odd = [](int item) { return item % 2 == 1; };
    EXPECT_EQ(array.Find(is_four), 4);
    // Finding nothing gives the default value, which for int looks like a found 0; FindIndex tells
    // the two apart with -1.
    EXPECT_EQ(array.Find(is_odd), 0);
    EXPECT_EQ(array.FindIndex(is_odd), -1);
    EXPECT_THAT(array.FindFixedAll(is_four), ElementsAre(4, 4));
    EXPECT_THROW(array[4], engine::Error);
    EXPECT_FALSE(FixedArray<int>().Contains(0));
}

TEST(ConcurrentListThreads, ReadersSeeWholeSnapshots) {
    ConcurrentList<std::string> list;
    std::atomic<bool> done{false};
    std::thread reader([&] {
        while (!done) {
            // The writer adds "0" to "19" in order and then clears, so any snapshot must count up
            // from 0 without a gap.
            int expected = 0;
            for (const std::string& item : list.GetReadOnlyArray())
                EXPECT_EQ(item, std::to_string(expected++));
        }
    });
    for (int round = 0; round < 200; ++round) {
        for (int i = 0; i < 20; ++i) list.Add(std::to_string(i));
        list.Clear();
    }
    done = true;
    reader.join();
}

}  // namespace
}  // namespace tolvi
