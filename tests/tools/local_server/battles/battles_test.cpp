#include <nlohmann/json.hpp>
#include <set>

#include "config/records/player.h"
#include "net/messages/battle_records.h"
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
    const C2S_PrologueChallengeResult again{.battle_uid = first, .result = {.is_win = true}};
    EXPECT_EQ(Ask<S2C_UserInfo>(SINGLE_PROLOGUE_CHALLENGE_RESULT, again).resources[0], silver)
        << "for who has never heard the first answer";

    const S2C_GVEBattleResult later = win(begin(1));
    EXPECT_EQ(later.exp, 20);
    EXPECT_TRUE(later.users_reward.at(0).items.empty());
    EXPECT_EQ(win(begin(2)).users_reward.at(0).items,
              (std::vector<S2C_ItemReward>{{602300, 1}, {100133, 400}, {100003, 4}}));
    EXPECT_FALSE(win("made up").is_win);

    const C2S_PrologueStartChallenge huge{.chapter = 1, .level = 2147483647};
    EXPECT_TRUE(AskAll(SINGLE_PROLOGUE_START_CHALLENGE, huge).empty()) << "passed levels are kept as bits";
    EXPECT_EQ(Ask<S2C_Lobby_Error>(CREATOR_ROOM, C2S_CreatorRoom{.level = 2147483647}).error_code,
              static_cast<int32_t>(refused::NoSuchLevel));
}

// The first answer may have gone to a connection that he had given up.
TEST_F(Battles, TellOfTheRunesThatTheyHaveRaisedEachTime) {
    using namespace C2S_MESSAGE_TYPE;
    players.BeginWith(SampleStart(), std::vector<PlayerLevel>(20, {.experience = 1}));
    const C2S_PrologueStartChallenge start{.chapter = 1, .level = 1};
    const C2S_PrologueChallengeResult victory{
        .battle_uid = Ask<S2C_StrHolder>(SINGLE_PROLOGUE_START_CHALLENGE, start).value,
        .result = {.is_win = true}};
    for (int times = 0; times < 2; ++times)
        EXPECT_EQ(Ask<S2C_RunePackage>(SINGLE_PROLOGUE_CHALLENGE_RESULT, victory), Anna().runes);
}

// A client whose question for the id is answered late asks again.
TEST_F(Battles, KeepTheirIdWhenTheyAreToldAgain) {
    using namespace C2S_MESSAGE_TYPE;
    const auto prologue = [&](int32_t level, int64_t start_time) {
        const C2S_PrologueStartChallenge played{.chapter = 1, .level = level, .start_time = start_time};
        return Ask<S2C_StrHolder>(SINGLE_PROLOGUE_START_CHALLENGE, played).value;
    };
    const auto cities = [&](int32_t level, int64_t start_time) {
        const C2S_MeZombieStartChallenge played{.level_id = level, .start_time = start_time};
        return Ask<S2C_StrHolder>(ZOMBIE_START_CHALLENGE, played).value;
    };
    const std::set<std::string> ids = {prologue(1, 500), prologue(2, 500), prologue(1, 900), cities(1, 700),
                                       cities(2, 700)};
    EXPECT_EQ(ids.size(), 5);
    EXPECT_EQ(ids, (std::set<std::string>{prologue(1, 500), prologue(2, 500), prologue(1, 900),
                                          cities(1, 700), cities(2, 700)}));
    EXPECT_NE(prologue(1, 0), prologue(1, 0)) << "nobody knows when they began";
}

TEST_F(Battles, BringOnlySoMuchInAWeek) {
    using namespace C2S_MESSAGE_TYPE;
    const int32_t limit = service.tables.Get<PlayerConfigVO>().weekly_limit_gold_num;
    const auto fight = [&] {
        const C2S_PrologueStartChallenge start{.chapter = 1, .level = 1};
        const std::string battle = Ask<S2C_StrHolder>(SINGLE_PROLOGUE_START_CHALLENGE, start).value;
        const C2S_PrologueChallengeResult told{.battle_uid = battle, .result = {.is_win = true}};
        const auto silver = [&] {
            const auto result = Ask<S2C_GVEBattleResult>(SINGLE_PROLOGUE_CHALLENGE_RESULT, told);
            int64_t count = 0;
            for (const S2C_UserResourcesVO& won : result.users_reward.at(0).resources)
                count += won.type == 0 ? won.count : 0;
            return count;
        };
        const int64_t won = silver();
        EXPECT_EQ(silver(), won) << "told again";
        return won;
    };
    fight();
    const int64_t usual = fight();
    ASSERT_GT(usual, 5);
    players.Change(anna, [&](Player& player) { player.character.weekly_limit_info[1] = limit - 5; });
    const int64_t before = Anna().character.resources[0];
    EXPECT_EQ(fight(), 5);
    EXPECT_EQ(fight(), 0);
    EXPECT_EQ(Anna().character.resources[0], before + 5);
    players.Change(anna, [](Player& player) {
        nlohmann::json battles = nlohmann::json::parse(player.kept["battles"]);
        battles["week"] = battles["week"].get<int64_t>() - 1;
        player.kept["battles"] = battles.dump();
    });
    EXPECT_EQ(fight(), usual) << "in the next week";
}

TEST_F(Battles, DealCardsOfTheirOwn) {
    using namespace C2S_MESSAGE_TYPE;
    service.seed = 99'998;
    std::vector<int32_t> seeds;
    for (int battle = 0; battle < 2; ++battle) {
        const C2S_IntHolder level{.int_value = 1};
        seeds.push_back(
            Ask<S2C_PrologueStartMqCheck>(SINGLE_PROLOGUE_START_MQ_CHECK, level).prologue_random_seed);
        seeds.push_back(Ask<S2C_MeZombieStartMqCheck>(ZOMBIE_START_MQ_CHECK, level).random_seed);
        seeds.push_back(Ask<S2C_StoryInfos>(STORY_INFO).random_seed);
        EXPECT_EQ(Ask<S2C_StoryInfos>(STORY_INFO).random_seed, seeds.back()) << "until it's over";
        const C2S_StoryStartChallenge start{.chapter = 1, .level = 1};
        const std::string uid = Ask<S2C_StrHolder>(STORY_START_CHALLENGE, start).value;
        AskAll(STORY_CHALLENGE_RESULT, C2S_StoryChallengeResult{.battle_uid = uid});
    }
    EXPECT_EQ(seeds, (std::vector<int32_t>{99'998, 99'999, 1, 3, 4, 2}));
}

}  // namespace
}  // namespace game
