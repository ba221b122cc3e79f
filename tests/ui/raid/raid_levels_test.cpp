#include "app/battles/raid_files.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/raid_progress.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/raid_rules.h"
#include "config/managers/lookup.h"
#include "net/messages/raid_alone_records.h"
#include "tests/battle/sample_tables.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

class RaidLevelsTest : public ScreenTest {
  protected:
    static const RaidPhases& Phase(int32_t level, int32_t phase, int32_t difficulty) {
        return *RaidConfigManager::Instance().GetRaidPhaseByPhaseId(phase, level, difficulty);
    }
};

TEST_F(RaidLevelsTest, PhasesOpenOneAfterTheOther) {
    const RaidPhases &first = Phase(1, 0, 1), &second = Phase(1, 1, 1), &third = Phase(1, 2, 1);
    EXPECT_FALSE(RaidProgress::Missing(first));
    EXPECT_EQ(RaidProgress::Missing(second), &first);
    Store<S2C_RaidProgress>().won = {1010};
    EXPECT_FALSE(RaidProgress::Missing(second));
    EXPECT_EQ(RaidProgress::Missing(third), &second);
    EXPECT_EQ(RaidProgress::Missing(Phase(1, 0, 2)), &Phase(4, 2, 1));
}

// The list opens with it.
TEST_F(RaidLevelsTest, TheNextOneIsThatOfTheLastRaidUntilItsWon) {
    EXPECT_EQ(RaidProgress::Next(1), &Phase(1, 0, 1));
    std::vector<int32_t>& won = Store<S2C_RaidProgress>().won;
    won = {1010, 1110, 1210, 2010};
    EXPECT_EQ(RaidProgress::Next(1), &Phase(2, 1, 1));
    won = {1010, 1210, 2010};  // some of them with friends
    EXPECT_EQ(RaidProgress::Next(1), &Phase(1, 1, 1));
    BattleReadyManager::Instance().raid_battle_info = {.phase = 1, .level = 2, .difficulty = 1};
    EXPECT_EQ(RaidProgress::Next(1), &Phase(2, 1, 1)) << "lost";
    won.push_back(2110);
    EXPECT_EQ(RaidProgress::Next(1), &Phase(1, 1, 1));
    for (const RaidPhases& phase : RaidConfigManager::Instance().GetRaidConfigVO().raid_phases) {
        won.push_back(BattleOf(RaidConfigManager::Instance().GetRaidConfigVO(), phase));
    }
    EXPECT_EQ(RaidProgress::Next(1), &Phase(2, 1, 1)) << "nothing is left to be won";
}

// A server may give battles any number. Who fights again names the one that he has fought.
TEST_F(RaidLevelsTest, BattleTellsItsPhase) {
    RaidConfigVO raids;
    for (const int32_t phase : {0, 1}) {
        RaidPhases& row = raids.raid_phases.Add();
        row.level = 2;
        row.phase = phase;
        row.difficulty = 1;
        RaidPhaseRoom& room = raids.phase_rooms.Add();
        room.level = 2;
        room.phase = phase;
        room.difficulty = 1;
        room.battle_level = 30077 + phase;
    }
    ASSERT_TRUE(ReplaceTable<RaidConfigManager>(raids));
    const S2C_RaidStartBattleInfo second = {.phase = 1, .level = 2, .difficulty = 1};
    EXPECT_EQ(FindRaid(30078), second);
    EXPECT_EQ(FindRaid(21), second) << "by hand";
}

}  // namespace
}  // namespace game
