#include "config/records/raid.h"
#include "net/messages/battle.h"
#include "net/messages/raid_alone.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/refusals.h"

namespace game {
namespace {

using namespace C2S_MESSAGE_TYPE;

class RaidsOfServer : public ServerTest {
  protected:
    std::string Begin(const C2S_RaidStartChallenge& phase) {
        return Ask<S2C_StrHolder>(RAID_START_CHALLENGE, phase).value;
    }
    S2C_GVEBattleResult End(const std::string& battle, bool is_won) {
        return Ask<S2C_GVEBattleResult>(
            RAID_CHALLENGE_RESULT,
            C2S_RaidChallengeResult{.battle_uid = battle, .result = {.is_win = is_won}});
    }
};

// Whoever loses an answer tells it again, perhaps after the next battle has begun.
TEST_F(RaidsOfServer, BringWhatIsShownOnce) {
    const std::string first = Begin({.level = 1, .phase = 0, .difficulty = 1});
    const std::string hard = Begin({.level = 4, .phase = 2, .difficulty = 2});
    const int64_t silver = Anna().character.resources[0];
    const S2C_GVEBattleResult result = End(first, true);
    EXPECT_TRUE(result.is_win);
    EXPECT_EQ(result.users_reward.at(0).resources, (std::vector<S2C_UserResourcesVO>{{0, 300}, {19, 90}}));
    EXPECT_EQ(result.users_reward.at(0).items, (std::vector<S2C_ItemReward>{{100133, 150}, {100004, 1}}));
    EXPECT_EQ(End(first, true), result);
    EXPECT_EQ(Anna().character.resources[0], silver + 300);
    EXPECT_EQ(End(hard, true).users_reward.at(0).resources.at(0).count, 1120);
    EXPECT_EQ(End(first, true), result);
}

TEST_F(RaidsOfServer, BringNothingToWhoHasLostOrNeverFought) {
    const std::string lost = Begin({.level = 1, .phase = 0, .difficulty = 1});
    const auto resources = Anna().character.resources;
    for (const std::string& battle : {lost, std::string("made up")}) {
        EXPECT_TRUE(End(battle, false).users_reward.at(0).items.empty());
        const S2C_GVEBattleResult changed = End(battle, true);
        EXPECT_FALSE(changed.is_win) << battle;
        EXPECT_TRUE(changed.users_reward.at(0).resources.empty()) << battle;
    }
    EXPECT_EQ(Anna().character.resources, resources);
    const C2S_RaidStartChallenge unknown{.level = 9};
    EXPECT_EQ(Ask<S2C_Lobby_Error>(RAID_START_CHALLENGE, unknown).error_code,
              static_cast<int32_t>(Refused::NoSuchLevel));
}

TEST_F(RaidsOfServer, BringSomethingInEachPhase) {
    const RaidConfigVO& raids = service.tables.Get<RaidConfigVO>();
    EXPECT_FALSE(raids.raid_phases.Empty());
    for (const RaidPhases& phase : raids.raid_phases) {
        const std::string battle =
            Begin({.level = phase.level, .phase = phase.phase, .difficulty = phase.difficulty});
        EXPECT_FALSE(End(battle, true).users_reward.at(0).items.empty()) << phase.level << '.' << phase.phase;
    }
}

}  // namespace
}  // namespace game
