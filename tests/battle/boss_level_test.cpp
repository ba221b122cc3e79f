#include <gtest/gtest.h>
#include <memory>

#include "battle/recordings/battle_replay.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "tests/battle/test_battle.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

// Seconds until the king has fallen to these heroes on their pads; 0 when he never does.
int32_t SecondsAgainstKing(std::vector<int32_t> heroes_and_pads) {
    constexpr int32_t longest = 8 * 60 * 30;  // frames
    RecordedBattle battle =
        RecordedBattle::Read(engine::ReadTextFile(ContentFolder() + "/battles/pve_won.json").value_or(""));
    heroes_and_pads.insert(heroes_and_pads.begin(), {30, 1, 27});
    battle.commands.at(0) = std::move(heroes_and_pads);
    battle.frames = longest;
    const engine::WorldScope world(std::make_shared<engine::World>());
    const BattleOutcome outcome =
        Replay(battle, [](std::string_view path) { return SampleContent().Resource(path); });
    return outcome.result == static_cast<int32_t>(ExitGameType::Win) ? outcome.frame / 30 : 0;
}

TEST(BossLevel, IsWonSoonerWithTheRightHeroes) {
    TestBattle::LoadSampleTables();
    const engine::LogCapture log;
    const int32_t best =
        SecondsAgainstKing({601900, 1, 602000, 2, 602800, 4, 602900, 6, 603600, 0, 604300, 3});
    const int32_t badly_placed =
        SecondsAgainstKing({601900, 4, 602000, 5, 602800, 6, 602900, 7, 603600, 0, 604300, 3});
    const int32_t small = SecondsAgainstKing({603600, 1, 604100, 2, 604300, 0, 604000, 3});
    EXPECT_GT(best, 90);
    EXPECT_GT(badly_placed, best + 15);
    EXPECT_GT(small, best + 120);
    EXPECT_EQ(SecondsAgainstKing({603600, 1}), 0);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

}  // namespace
}  // namespace game
