/*
 * Checks that pooled memory is used again: within one thread, between two threads that pass
 * objects to each other, and after the thread that made them has ended. The tests look at the
 * allocation counters of the test support and at the content of the objects.
 */
#include "engine/core/pool.h"

#include <gtest/gtest.h>
#include <thread>

#include "tests/support/allocations.h"

namespace engine {
namespace {

struct Thing : Pooled {
    virtual ~Thing() = default;
};
struct LargeThing final : Thing {
    char content[500] = {};
};

TEST(Pool, WhatEndsLeavesItsPlaceToTheNextOfItsSize) {
    if (!test::counts_allocations) GTEST_SKIP();
    const auto use = [] {
        // Deleted as what it is, not as what it is called here.
        const std::unique_ptr<Thing> things[] = {std::make_unique<Thing>(), std::make_unique<LargeThing>()};
        // The texts are 46 characters long, so both the map's nodes and the strings' own memory
        // come from the pool.
        PoolMap<int, PoolString> texts;
        for (int i = 0; i < 100; ++i) texts[i] = "a text that does not fit into a string itself";
        return MakePooled<PoolVector<int>>(1000, 7);
    };
    // The first run may allocate, to fill the pool. The ten after it must do with what it left.
    use();
    const int before = test::Allocations();
    for (int i = 0; i < 10; ++i) EXPECT_EQ(use()->back(), 7);
    EXPECT_EQ(test::Allocations(), before);
}

// One thread makes them, the other one ends them.
TEST(PoolThreads, PlacesGoFromThreadToThread) {
    std::vector<std::unique_ptr<LargeThing>> made;
    for (int round = 0; round < 100; ++round) {
        for (int i = 0; i < 20; ++i) made.push_back(std::make_unique<LargeThing>());
        std::thread other([ended = std::move(made)]() mutable {
            for (const auto& thing : ended) EXPECT_EQ(thing->content[499], 0);
            ended.clear();
            // Leaves ones in places that are given back while the main thread makes new things. A
            // place given to both threads at once could show up as a 1 in the check below.
            for (int i = 0; i < 20; ++i) std::make_unique<LargeThing>()->content[499] = 1;
        });
        // A vector that was moved from has no promised content; clearing makes it surely empty.
        made.clear();
        for (int i = 0; i < 20; ++i) made.push_back(std::make_unique<LargeThing>());
        other.join();
        for (const auto& thing : made) EXPECT_EQ(thing->content[499], 0);
    }
}

// As battles do, each of which has a thread of its own.
TEST(PoolThreads, WhoeverEndsLeavesHisPlacesToTheOthers) {
    std::vector<std::unique_ptr<LargeThing>> left;
    size_t held = 0;
    for (int round = 0; round < 60; ++round) {
        std::thread([&] {
            for (int i = 0; i < 100; ++i) left.push_back(std::make_unique<LargeThing>());
        }).join();
        left.clear();
        // By now the pool should have what a round needs. The 49 rounds that follow make 4,900
        // things, yet the memory held may grow by no more than 50.
        if (round == 10) held = test::HeldMemory();
    }
    EXPECT_LE(test::HeldMemory(), held + 50 * sizeof(LargeThing));
}

}  // namespace
}  // namespace engine
