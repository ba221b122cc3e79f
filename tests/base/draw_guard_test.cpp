/*
 * Checks who may take random numbers and ids. Until a thread claims them any thread may draw;
 * afterwards others get an error, and so does the owner itself while a Forbid is alive. The trace
 * hears of each draw that succeeds.
 */
#include "base/draw_guard.h"

#include <gmock/gmock.h>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "engine/core/error.h"
#include "engine/core/world.h"

namespace tolvi {
namespace {

using ::testing::ElementsAre;
using ::testing::Pair;

TEST(DrawGuard, OnlyTheBattleDraws) {
    const engine::WorldScope world(std::make_shared<engine::World>());
    FakeRandom::SetRandomSeed(12345);
    std::vector<std::pair<DrawGuard::Source, int64_t>> trace;
    DrawGuard::SetTrace([&](DrawGuard::Source source, int64_t value) { trace.emplace_back(source, value); });
    const auto draw = [] {
        FakeRandom::Range(0, 100);
        LazyStateMachineGuidUtils::GetGUID(0);
    };
    const auto elsewhere = [&](auto call) {
        // A new thread doesn't start in the test's world, so it is handed over and entered there.
        std::thread([&, scope = engine::World::Share()] {
            const engine::WorldScope same(scope);
            call();
        }).join();
    };
    elsewhere(draw);  // nobody owns it yet
    DrawGuard::Claim();
    draw();
    elsewhere([&] { EXPECT_THROW(draw(), engine::Error); });
    {
        const DrawGuard::Forbid showing_effects;
        EXPECT_THROW(FakeRandom::Range(0, 1), engine::Error);
        EXPECT_THROW(LazyStateMachineGuidUtils::GetGUID(0), engine::Error);
    }
    DrawGuard::Release();
    // Two draws succeeded, one before the claim and one by the owner. The three refused attempts
    // moved neither counter and left no trace.
    EXPECT_EQ(FakeRandom::index(), 2);
    EXPECT_EQ(LazyStateMachineGuidUtils::CurrentGuid(), 2);
    using Source = DrawGuard::Source;
    EXPECT_THAT(trace, ElementsAre(Pair(Source::Random, 45), Pair(Source::Id, 1), Pair(Source::Random, 90),
                                   Pair(Source::Id, 2)));
}

}  // namespace
}  // namespace tolvi
