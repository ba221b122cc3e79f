#include "app/stores/progress/raid_progress.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

class RaidLevelsTest : public ScreenTest {};

TEST_F(RaidLevelsTest, PhasesOpenOneAfterTheOther) {
    const RaidPhaseId first{1, 0, 1}, second{1, 1, 1}, third{1, 2, 1};
    EXPECT_FALSE(RaidProgress::Missing(first));
    EXPECT_EQ(RaidProgress::Missing(second), first);
    RaidProgress::Win(first);
    EXPECT_FALSE(RaidProgress::Missing(second));
    EXPECT_EQ(RaidProgress::Missing(third), second);
    Store<UserCurrentDBVO>().session_id = 813;
    EXPECT_EQ(RaidProgress::Missing(second), first) << "somebody else has won nothing";
}

}  // namespace
}  // namespace game
