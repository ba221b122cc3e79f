/*
 * Checks that World::Own makes one object of a type for each World, and one for the process when
 * no World is current. The destructors of Lower and Upper write to the shared text ended, which
 * tells the order in which a World lets go of its things.
 */
#include "engine/core/world.h"

#include <gtest/gtest.h>
#include <string>
#include <thread>
#include <vector>

namespace engine {
namespace {

std::string ended;

struct Tally {
    int value = 0;
};
struct Lower {
    ~Lower() { ended += "lower "; }
};
struct Upper {
    // Lower is complete before Upper is, so in reverse order it ends after it.
    Upper() { World::Own<Lower>(); }
    ~Upper() {
        // This must find the World being destroyed and its old Lower. A new one made here would
        // not fit the expected text, which names Lower once.
        World::Own<Lower>();  // still the one it was made with
        ended += "upper ";
    }
};

TEST(World, EachOwnsItsThingsAndTheProcessHasItsOwn) {
    const auto first = std::make_shared<World>();
    const auto second = std::make_shared<World>();
    World::Own<Tally>().value = 1;
    {
        const WorldScope in_first(first);
        EXPECT_EQ(World::Own<Tally>().value, 0);
        World::Own<Tally>().value = 2;
        {
            const WorldScope in_second(second);
            EXPECT_EQ(World::Own<Tally>().value, 0);
        }
        EXPECT_EQ(World::Own<Tally>().value, 2);
    }
    EXPECT_EQ(World::Own<Tally>().value, 1);
}

TEST(World, EndsWhatItOwnsInReverseOrderAndInsideItself) {
    auto world = std::make_shared<World>();
    {
        const WorldScope scope(world);
        World::Own<Upper>();
    }
    ended.clear();
    // No scope is open, so the World has to make itself current while it ends, and undo that
    // afterwards.
    world.reset();
    EXPECT_EQ(ended, "upper lower ");
    EXPECT_EQ(World::Current(), nullptr);
}

TEST(World, TriesAgainAfterAConstructorFailed) {
    static int tries = 0;
    struct Late {
        Late() {
            if (++tries == 1) throw std::runtime_error("not yet");
        }
    };
    // The failed try leaves nothing behind: the second call constructs again, and the third finds
    // that object, which makes two tries.
    EXPECT_THROW(World::Own<Late>(), std::runtime_error);
    World::Own<Late>();
    World::Own<Late>();
    EXPECT_EQ(tries, 2);
}

TEST(WorldThreads, RacingForANewOneMakesOne) {
    static std::atomic<int> made{0};
    struct Manager {
        int value = 7;
        Manager() { ++made; }
    };
    const auto world = std::make_shared<World>();
    std::vector<std::thread> threads;
    std::atomic<int> sum{0};
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            const WorldScope scope(world);
            sum += World::Own<Manager>().value;
        });
    }
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(made, 1);
    // Four threads read 7 each, so none of them saw the object before it was complete.
    EXPECT_EQ(sum, 28);
}

}  // namespace
}  // namespace engine
