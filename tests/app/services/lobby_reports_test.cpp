#include "app/services/lobby_reports.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "net/messages/story.h"
#include "net/udp_net_manager.h"
#include "tests/ui/hearing_screen_test.h"

namespace game {
namespace {

struct LobbyReportsTest : HearingScreenTest {
    // Of whom there are no reports yet.
    LobbyReportsTest() { Store<UserCurrentDBVO>().session_id = 813; }

    static void Answer(int32_t type, Payload data = {}) {
        S2C_MessageVO message;
        message.type = type;
        message.data = std::move(data);
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }
};

TEST_F(LobbyReportsTest, AnAnswerIsThatOfTheOldestOneAlone) {
    constexpr int32_t answer = S2C_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE;
    const auto request = C2S_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE;
    LobbyReports& reports = LobbyReports::Instance();
    for (int32_t time = 0; time < 2; ++time) reports.Send(request, {}, {answer});
    const auto asked_again = [&] {
        sent.clear();
        reports.SendAgain();
        return std::ranges::count(sent, request.id);
    };
    EXPECT_EQ(asked_again(), 2);
    Answer(answer);
    EXPECT_EQ(asked_again(), 1);
    Answer(answer);
    EXPECT_EQ(asked_again(), 0);
}

TEST_F(LobbyReportsTest, WhatIsHeldOnlyGoesOutAfterANewStart) {
    constexpr Request request = C2S_MESSAGE_TYPE::STORY_CHALLENGE_RESULT;
    constexpr int32_t answer = S2C_MESSAGE_TYPE::STORY_CHALLENGE_RESULT;
    LobbyReports& reports = LobbyReports::Instance();
    reports.Hold(request, {.battle_uid = "a", .is_win = true}, {answer});
    reports.SendAgain();
    EXPECT_TRUE(Sent(request).empty());
    const auto start_anew = [&] {
        for (const int32_t player : {814, 813}) {
            Store<UserCurrentDBVO>().session_id = player;
            reports.SendAgain();
        }
    };
    constexpr int32_t answer_to_other = S2C_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE;
    reports.Send(C2S_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE, {}, {answer_to_other});
    Answer(answer_to_other);
    start_anew();
    EXPECT_EQ(Sent(request).size(), 1u);
    Answer(answer);
    reports.Hold(request, {.battle_uid = "b", .is_win = true}, {answer});
    reports.Send(request, {.battle_uid = "b", .is_win = true}, {answer});
    start_anew();
    EXPECT_EQ(Sent(request).size(), 3u) << "the real one takes its place";
    Answer(answer);
}

// Both are won while nobody answers, and the client is started anew before somebody does.
TEST_F(LobbyReportsTest, ABattleGoesOutOnceUnderEachNumber) {
    constexpr Request question = C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_CHALLENGE;
    constexpr Reply number = S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_CHALLENGE;
    LobbyReports& reports = LobbyReports::Instance();
    std::string heard;
    for (const int32_t wave : {7, 8}) {
        reports.SendNumbered(
            question, {.level = wave}, number, C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_CHALLENGE_RESULT,
            {.result = {.is_win = true, .wave_index = wave}}, {S2C_MESSAGE_TYPE::GET_BATTLE_RESULT},
            [&](const std::string& battle_uid) { heard += battle_uid; });
    }
    for (const int32_t player : {814, 813}) {
        Store<UserCurrentDBVO>().session_id = player;
        sent.clear();
        reports.SendAgain();
        EXPECT_EQ(std::ranges::count(sent, question.id), player == 813 ? 2 : 0);
    }
    const auto results = [&] { return Sent(C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_CHALLENGE_RESULT); };
    EXPECT_TRUE(results().empty());
    for (const char* battle : {"first", "first", "second", "second"}) Answer(number, S2C_StrHolder{battle});
    const auto is_told = [&](size_t at, const char* battle, int32_t wave) {
        const std::vector<C2S_PrologueChallengeResult> all = results();
        return at < all.size() && all[at].battle_uid == battle && all[at].result.is_win &&
               all[at].result.wave_index == wave;
    };
    EXPECT_TRUE(is_told(0, "first", 7));
    EXPECT_TRUE(is_told(1, "second", 8));
    EXPECT_EQ(results().size(), 2);
    EXPECT_EQ(heard, "") << "whoever wanted to hear it is gone";
    Answer(S2C_MESSAGE_TYPE::GET_BATTLE_RESULT);
    reports.SendAgain();
    EXPECT_TRUE(is_told(2, "second", 8)) << "until it's answered";
    EXPECT_EQ(results().size(), 3);
    Answer(S2C_MESSAGE_TYPE::GET_BATTLE_RESULT);
}

}  // namespace
}  // namespace game
