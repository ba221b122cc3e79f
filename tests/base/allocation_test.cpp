// What a battle does thousands of times in a tick asks for no memory.
#include <gtest/gtest.h>

#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/fake_random.h"
#include "base/game_event_manager.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "tests/support/allocations.h"

namespace tolvi {
namespace {

using engine::Fixed;

struct UnitHealth {
    Cell<engine::BigInt> hp;
    Cell<Fixed> armor;
};

TEST(Allocations, LookupsDispatchesAndDrawsMakeNone) {
    if (!test::counts_allocations) GTEST_SKIP();
    const engine::WorldScope battle(std::make_shared<engine::World>());
    FakeRandom::SetRandomSeed(7);
    ConcurrentRefDictionary<int, UnitHealth> healths;
    healths.TryAdd(3, {.hp = 1000, .armor = 1});
    const ConcurrentList<int> units({3, 5});
    const std::string cause = "a text that does not fit into the string itself";
    int heard = 0;
    GameEventManager& events = GameEventManager::Instance();
    events.RegisterEvent(
        "REFRESH_PLAYER_IN_DATA_VO1234",
        engine::Callback<void(int, std::string_view)>([&](int id, std::string_view) { heard += id; }));

    const auto tick = [&] {
        for (const int id : units.GetReadOnlyArray()) {
            if (UnitHealth* health = healths.TryGetRefValue(id)) health->hp -= 1;
        }
        events.DispatchEvent("REFRESH_PLAYER_IN_DATA_VO1234", 1, cause);
        FakeRandom::Range(0, 100);
        FakeRandom::Range(Fixed(0), Fixed(100));
        LazyStateMachineGuidUtils::GetGUID(0);
    };
    tick();  // makes what belongs to the battle, and the list's snapshot
    const int before = test::Allocations();
    for (int i = 0; i < 100; ++i) tick();
    EXPECT_EQ(test::Allocations(), before);
    EXPECT_EQ(heard, 101);
    EXPECT_EQ(healths.TryGetRefValue(3)->hp, 899);
}

}  // namespace
}  // namespace tolvi
