#include "net/messages/story.h"

#include <nlohmann/json.hpp>

#include "tests/tools/local_server/server_test.h"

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

}  // namespace
}  // namespace game
