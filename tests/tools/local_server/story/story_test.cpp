#include "net/messages/story.h"

#include <nlohmann/json.hpp>

#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/story/refusals.h"

namespace game {
namespace {

using Story = ServerTest;

TEST_F(Story, HasItsStaminaBackOnTheNextDay) {
    using namespace C2S_MESSAGE_TYPE;
    const auto stamina = [&] { return Ask<S2C_StoryInfos>(STORY_INFO).used_stamina; };
    const int32_t full = stamina();
    const C2S_StoryStartChallenge start{.chapter = 1, .level = 1};
    const std::string battle = Ask<S2C_StrHolder>(STORY_START_CHALLENGE, start).value;
    AskAll(STORY_CHALLENGE_RESULT, C2S_StoryChallengeResult{.battle_uid = battle, .is_win = true});
    EXPECT_LT(stamina(), full);
    players.Change(anna, [](Player& player) {
        nlohmann::json story = nlohmann::json::parse(player.kept["story"]);
        story["refilled"] = story["refilled"].get<int64_t>() - 1;
        player.kept["story"] = story.dump();
    });
    EXPECT_EQ(stamina(), full);
}

// What costs stamina pays only for those who have it, where they may be.
TEST_F(Story, IsFoughtWithStaminaOnOpenLevels) {
    using namespace C2S_MESSAGE_TYPE;
    const auto begin = [&](int32_t level) {
        return AskAll(STORY_START_CHALLENGE, C2S_StoryStartChallenge{.chapter = 1, .level = level}).back();
    };
    const auto win = [&](const S2C_MessageVO& begun) {
        const std::string battle = begun.GetData<S2C_StrHolder>().value;
        AskAll(STORY_CHALLENGE_RESULT, C2S_StoryChallengeResult{.battle_uid = battle, .is_win = true});
    };
    const auto why = [](const S2C_MessageVO& refusal) {
        return static_cast<Refused>(refusal.GetData<S2C_Lobby_Error>().error_code);
    };
    EXPECT_EQ(why(begin(2)), refused::NoSuchLevel);
    const int64_t silver = Anna().character.resources[0];
    const S2C_MessageVO earlier = begin(1), later = begin(1);
    win(earlier);
    win(later);
    EXPECT_EQ(Anna().character.resources[0], silver + 212) << "there was stamina for one";
    EXPECT_EQ(begin(2).type, S2C_MESSAGE_TYPE::STORY_START_CHALLENGE);
    EXPECT_EQ(why(begin(77)), refused::NoSuchLevel);
    int victories = 1;
    for (S2C_MessageVO begun = begin(1); begun.type == S2C_MESSAGE_TYPE::STORY_START_CHALLENGE;
         begun = begin(1)) {
        win(begun);
        ASSERT_LT(++victories, 100);
    }
    EXPECT_EQ(why(begin(1)), refused::NoStamina);
    EXPECT_EQ(victories, 16);
}

}  // namespace
}  // namespace game
