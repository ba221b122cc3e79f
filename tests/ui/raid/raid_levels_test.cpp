#include "app/stores/progress/raid_progress.h"
#include "config/managers/levels/raid_config_manager.h"
#include "net/messages/raid_alone_records.h"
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

}  // namespace
}  // namespace game
