#include "config/records/raid.h"
#include "net/messages/battle_records.h"
#include "net/messages/items.h"
#include "net/messages/raid_alone.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/refusals.h"

namespace game {
namespace {

class RaidsOfServer : public ServerTest {
  protected:
    std::string Begin(const C2S_RaidStartChallenge& phase) {
        return Ask<S2C_StrHolder>(C2S_MESSAGE_TYPE::RAID_START_CHALLENGE, phase).value;
    }
    S2C_GVEBattleResult End(const std::string& battle, bool is_won) {
        return Ask<S2C_GVEBattleResult>(
            C2S_MESSAGE_TYPE::RAID_CHALLENGE_RESULT,
            C2S_RaidChallengeResult{.battle_uid = battle, .result = {.is_win = is_won}});
    }
};

// Whoever loses an answer tells it again, perhaps after the next battle has begun.
TEST_F(RaidsOfServer, BringWhatIsShownOnce) {
    const std::string first = Begin({.level = 1, .phase = 0, .difficulty = 1});
    const std::string again = Begin({.level = 1, .phase = 0, .difficulty = 1});
    const int64_t silver = Anna().character.resources[0];
    const S2C_GVEBattleResult result = End(first, true);
    EXPECT_TRUE(result.is_win);
    EXPECT_EQ(result.users_reward.at(0).resources, (std::vector<S2C_UserResourcesVO>{{0, 300}, {19, 90}}));
    EXPECT_EQ(result.users_reward.at(0).items, (std::vector<S2C_ItemReward>{{100133, 150}, {100004, 1}}));
    EXPECT_EQ(End(first, true), result);
    EXPECT_EQ(Anna().character.resources[0], silver + 300);

    // Items come once a day.
    const S2C_GVEBattleResult second = End(again, true);
    EXPECT_EQ(second.users_reward.at(0).resources, result.users_reward.at(0).resources);
    EXPECT_TRUE(second.users_reward.at(0).items.empty());
    EXPECT_EQ(End(first, true), result);
    EXPECT_EQ(Ask<S2C_RaidProgress>(C2S_MESSAGE_TYPE::RAID_PROGRESS),
              (S2C_RaidProgress{.won = {1010}, .emptied = {1010}}));
}

TEST_F(RaidsOfServer, EndWithAPieceOfASuit) {
    const auto pieces = [&] {
        return Ask<S2C_PetEquipIllustrated>(C2S_MESSAGE_TYPE::GVE_EQUIP_PICTORIALS_HOT,
                                            D2D_SessionIdHolder{anna})
            .equips;
    };
    const std::vector<int32_t> of_everybody = pieces();
    for (const int32_t phase : {0, 1, 2}) {
        EXPECT_EQ(pieces(), of_everybody) << "phase " << phase;
        End(Begin({.level = 1, .phase = phase, .difficulty = 1}), true);
    }
    const std::vector<int32_t> collected = pieces();
    EXPECT_EQ(collected.size(), of_everybody.size() + 1);

    // All heroes of the next battle have them.
    const auto start = Ask<S2C_StoryStartMqCheck>(C2S_MESSAGE_TYPE::STORY_START_MQ_CHECK);
    EXPECT_FALSE(start.hero_infos.Keys().empty());
    for (const S2C_BattleHeroInfo& hero : start.hero_infos.Values()) {
        std::vector<int32_t> worn;
        for (const S2C_GveEquipBattle& piece : hero.hero_equip_additions) worn.push_back(piece.id);
        EXPECT_EQ(worn, collected) << hero.id;
    }
}

TEST_F(RaidsOfServer, EndWithABetterFormula) {
    const auto level = [&] {
        return Ask<S2C_GetTargetEquipCombine>(C2S_MESSAGE_TYPE::GET_TARGET_EQUIP_COMBINE, C2S_IntHolder{anna})
            .equip_combine_info.at(0)
            .level;
    };
    for (const int32_t phase : {0, 1, 2}) {
        EXPECT_EQ(level(), 1) << "phase " << phase;
        End(Begin({.level = 1, .phase = phase, .difficulty = 1}), true);
    }
    EXPECT_EQ(level(), 2);
}

// A changed client may begin it all the same.
TEST_F(RaidsOfServer, BringNothingFromAPhaseThatIsClosed) {
    const C2S_RaidStartChallenge second{.level = 1, .phase = 1, .difficulty = 1};
    const std::string early = Begin(second);
    for (int told = 0; told < 2; ++told) {
        const S2C_GVEBattleResult result = End(early, true);
        EXPECT_TRUE(result.is_win);
        EXPECT_TRUE(result.users_reward.at(0).resources.empty());
        EXPECT_TRUE(result.users_reward.at(0).items.empty());
        End(Begin({.level = 1, .phase = 0, .difficulty = 1}), true);  // which opens it
    }
    EXPECT_FALSE(End(Begin(second), true).users_reward.at(0).items.empty());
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
    EXPECT_EQ(Ask<S2C_Lobby_Error>(C2S_MESSAGE_TYPE::RAID_START_CHALLENGE, unknown).error_code,
              static_cast<int32_t>(refused::NoSuchLevel));
}

// Each opens the next one.
TEST_F(RaidsOfServer, BringSomethingInEachPhase) {
    const RaidConfigVO& raids = service.tables.Get<RaidConfigVO>();
    size_t won = 0;
    for (const int32_t difficulty : {1, 2}) {
        for (const RaidPhases& phase : raids.raid_phases) {
            if (phase.difficulty != difficulty) continue;
            const std::string battle =
                Begin({.level = phase.level, .phase = phase.phase, .difficulty = difficulty});
            EXPECT_FALSE(End(battle, true).users_reward.at(0).items.empty())
                << phase.level << '.' << phase.phase << '.' << difficulty;
            ++won;
        }
    }
    EXPECT_EQ(won, raids.raid_phases.Count());
}

}  // namespace
}  // namespace game
