/*
 * Looks up pads and their neighbours in a running battle, with known and unknown indexes, and once
 * more after the battle has stopped.
 */
#include "battle/combat/heroes/ditai_manager.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

TEST(DitaiManager, KnowsThePadsOfTheMap) {
    const engine::LogCapture log;
    TestBattle battle;
    battle.Do([&] {
        const DitaiManager& pads = DitaiManager::Instance();
        const DiTaiConfigVO* pad = pads.GetDitaiConfigVO(1);
        ASSERT_NE(pad, nullptr);
        EXPECT_THAT(pads.GetNeighbour(1), ::testing::ElementsAre(0));
        EXPECT_EQ(pads.GetDitaiConfigVO(-1), nullptr);
        EXPECT_EQ(pads.GetDitaiConfigVO(2), nullptr);
        EXPECT_TRUE(pads.GetNeighbour(999).empty());
        // One error for each unknown index: -1, 2 and 999.
        EXPECT_EQ(log.Count(engine::LogLevel::Error, "没有这个地台index ====== "), 3);

        // Screens ask for one more frame.
        BattleSyncFrameManager::Instance().Stop();
        // The lookup finds nothing any more, but a pointer handed out earlier can still be read.
        EXPECT_EQ(pads.GetDitaiConfigVO(1), nullptr);
        EXPECT_EQ(pad->index, 1);
    });
}

}  // namespace
}  // namespace game
