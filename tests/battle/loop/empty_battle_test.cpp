/*
 * Plays battles without commands and compares digests, which must not depend on the client or on
 * what the world has seen before. Two battles run side by side, and a third starts in a world
 * where one of another mode has ended. The other tests cover a mode that cannot be made and the
 * order in which DelayFrameManager calls its actions.
 */
#include <gmock/gmock.h>

#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/core/log.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

TEST(EmptyBattle, IsTheSameOnEveryClientAndAfterOthers) {
    const engine::LogCapture log;
    const TestBattle::Options two_players{.players = 2};
    TestBattle first(two_players), second(two_players);
    for (int i = 0; i < 40; ++i) {
        first.Play(1);
        second.Play(1);
        // Comparing after every frame stops the test at the first one that differs.
        ASSERT_EQ(first.Digest(), second.Digest());
    }
    EXPECT_EQ(first.Frame(), 40);

    // In a world that has seen another battle.
    TestBattle::Options later = two_players;
    // Both of the next battles hold this same world. The inner scope ends the stone battle before
    // the third begins.
    later.world = std::make_shared<engine::World>();
    {
        TestBattle::Options other = later;
        other.mode = GameMode::stone;
        TestBattle battle(other);
        battle.Play(17);
    }
    TestBattle third(later);
    third.Play(40);
    EXPECT_EQ(third.Digest(), first.Digest());
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);

    first.Stop();
    // Once a battle has stopped its player manager is gone, and asking for a player has to give
    // null instead of failing.
    first.Do([] {
        EXPECT_EQ(PlayerInGameManager::Instance(), nullptr);
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1), nullptr);
    });
}

TEST(EmptyBattle, UnknownModesDoNotStart) {
    const engine::LogCapture log;
    EXPECT_EQ(GameStateLogicInstance::Make(GameMode::ylqy), nullptr);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}

TEST(DelayFrameManager, CallsInTheOrderOfAddingNeverInTheSameFrame) {
    TestBattle battle;
    std::string calls;
    battle.Do([&] {
        DelayFrameManager& later = DelayFrameManager::Instance();
        // The name is captured by value, since the loop variable is gone when the action runs.
        for (const char name : {'a', 'b'}) later.AddAction(5, [&, name] { calls += name; });
        later.AddAction(3, [&] {
            calls += '3';
            DelayFrameManager::Instance().AddAction(3, [&] { calls += '4'; });  // now
            DelayFrameManager::Instance().AddAction(2, [&] { calls += 'x'; });  // over
        });
        later.AddAction(5, [&] { calls += 'c'; });
    });
    battle.Play(10);
    // The action of frame 3 runs first though it was added after a and b. The one it adds for
    // frame 3 still gets its turn before frame 5, the one for frame 2 never does, and c follows a
    // and b as it was added last.
    EXPECT_EQ(calls, "34abc");
    battle.Stop();
    battle.Do([&] {
        // After the stop an added action is not called, even when the frame is driven by hand.
        DelayFrameManager::Instance().AddAction(1, [&] { calls += 'x'; });
        DelayFrameManager::Instance().FrameUpdate();
    });
    EXPECT_EQ(calls, "34abc");
}

}  // namespace
}  // namespace game
