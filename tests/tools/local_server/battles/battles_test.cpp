#include "net/messages/battle.h"
#include "net/messages/rooms.h"
#include "net/messages/story.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/refusals.h"

namespace game {
namespace {

using Battles = ServerTest;

// Each battle pays once, however often its end is told.
TEST_F(Battles, OfThePrologueBringWhatTheCampaignSays) {
    using namespace C2S_MESSAGE_TYPE;
    const auto begin = [&](int32_t level) {
        const C2S_PrologueStartChallenge start{.chapter = 1, .level = level};
        return Ask<S2C_StrHolder>(SINGLE_PROLOGUE_START_CHALLENGE, start).value;
    };
    const auto win = [&](const std::string& battle) {
        const C2S_PrologueChallengeResult told{.battle_uid = battle, .result = {.is_win = true}};
        return Ask<S2C_GVEBattleResult>(SINGLE_PROLOGUE_CHALLENGE_RESULT, told);
    };
    const std::string first = begin(1);
    const S2C_GVEBattleResult result = win(first);
    EXPECT_EQ(result.exp, 100);
    EXPECT_EQ(result.users_reward.at(0).items,
              (std::vector<S2C_ItemReward>{{601700, 1}, {100133, 300}, {100003, 4}}));
    const int64_t silver = Anna().character.resources[0];
    EXPECT_EQ(win(first), result) << "told again";
    EXPECT_EQ(Anna().character.resources[0], silver);

    const S2C_GVEBattleResult later = win(begin(1));
    EXPECT_EQ(later.exp, 20);
    EXPECT_TRUE(later.users_reward.at(0).items.empty());
    EXPECT_EQ(win(begin(2)).users_reward.at(0).items,
              (std::vector<S2C_ItemReward>{{602300, 1}, {100133, 400}, {100003, 4}}));
    EXPECT_FALSE(win("made up").is_win);

    const C2S_PrologueStartChallenge huge{.chapter = 1, .level = 2147483647};
    EXPECT_TRUE(AskAll(SINGLE_PROLOGUE_START_CHALLENGE, huge).empty()) << "passed levels are kept as bits";
    EXPECT_EQ(Ask<S2C_Lobby_Error>(CREATOR_ROOM, C2S_CreatorRoom{.level = 2147483647}).error_code,
              static_cast<int32_t>(Refused::NoSuchLevel));
}

}  // namespace
}  // namespace game
