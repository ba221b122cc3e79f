#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/mail/mailbox.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""s;

// Anna fights to the end, and Ben loses his connection before.
struct DroppingOut : Together {
    void Play(std::chrono::seconds time, const std::vector<Guest*>& there) {
        for (; time > 0s; time -= 1s) {
            Pass(1s);
            for (Guest* guest : there) guest->Ask(ask::FRAME_VERIFY);
        }
    }
    void Finish(Guest& guest, bool is_won = true) {
        guest.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = is_won, .wave_index = 5});
    }
    int64_t Silver() const { return players.Find(ben.id)->character.resources[0]; }
    bool HasPassed() const { return !players.Find(ben.id)->character.passed_gve_level.empty(); }
    size_t Letters() const { return players.Find(ben.id, mailbox).mails.size(); }
};

TEST_F(DroppingOut, IsPaidLikeHisMatesAfterHalfOfABattle) {
    const auto lose_connection = [&] { ben.Part(); };
    const auto nothing = [] {};
    constexpr int64_t victory = 200, defeat = 40;
    const struct {
        const char* who;
        std::chrono::seconds there, away;
        std::function<void()> leave, meanwhile;
        bool is_won;
        int64_t share;
    } cases[] = {
        {"still has his place", 30s, 20s, lose_connection, nothing, true, victory},
        {"has lost his place", 130s, 125s, lose_connection, nothing, true, victory},
        {"plays elsewhere", 30s, 20s, lose_connection,
         [&] {
             ben.Reconnect();
             ben.ComeIn();
             ben.Ask(ask::CREATOR_ROOM, {.level = four_seats});
         },
         true, victory},
        {"was put out meanwhile", 30s, 20s, lose_connection,
         [&] { anna.Ask(ask::KICK_PLAYER, {.player_id = ben.id}); }, true, victory},
        {"has left by the menu", 30s, 20s, [&] { ben.Ask(ask::QUIT_GAME); }, nothing, true, 0},
        {"was there for less than half", 15s, 30s, lose_connection, nothing, true, 0},
        {"has lost with them", 30s, 20s, lose_connection, nothing, false, defeat},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.who);
        players.Change(ben.id, [](Player& player) { player.character.passed_gve_level.clear(); });
        for (Guest* guest : {&anna, &ben}) {
            guest->Reconnect();
            guest->Ask(ask::QUIT_ROOM);
        }
        Meet();
        Begin();
        Play(one.there, {&anna, &ben});
        const int64_t silver = Silver();
        one.leave();
        Play(one.away, {&anna});
        one.meanwhile();
        Finish(anna, one.is_won);
        EXPECT_EQ(Silver(), silver + one.share);
        EXPECT_EQ(HasPassed(), one.share == victory);
    }
}

// The abyss has no victory: it ends when nobody who is there fights any more.
TEST_F(DroppingOut, IsPaidForTheWavesOfTheAbyss) {
    anna.Ask(ask::ENDLESS_GVE_CREATE_ROOM, {.level = 1});
    ben.Ask(ask::ENDLESS_GVE_JOIN_ROOM, {.room_id = anna.Told(answer::ENDLESS_GVE_CREATE_ROOM).room_id});
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    anna.Ask(ask::ENDLESS_START_BATTLE);
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::ENDLESS_READY_FINISH);
    Play(30s, {&anna, &ben});
    const int64_t silver = Silver();
    ben.Part();
    Play(20s, {&anna});
    anna.AskById(ask::ENDLESS_GVE_BATTLE_RESULT, C2S_SendEndlessGVEBattleResult{.wave_index = 30});
    EXPECT_GT(Silver(), silver);
}

TEST_F(DroppingOut, WhoStaysAwayReadsItInALetter) {
    Meet();
    Begin();
    Play(30s, {&anna, &ben});
    const size_t letters = Letters();
    ben.Part();
    Play(20s, {&anna});
    Finish(anna);
    EXPECT_EQ(Letters(), letters) << "he may still come back";
    const int64_t silver = Silver();
    Play(65s, {&anna});
    ASSERT_EQ(Letters(), letters + 1);
    const S2C_MailVO letter = players.Find(ben.id, mailbox).mails.back();
    EXPECT_TRUE(letter.is_show) << "he has it already";
    EXPECT_FALSE(letter.resources.empty());
    EXPECT_EQ(Silver(), silver);
}

// He catches up with the battle, and reads how it has ended.
TEST_F(DroppingOut, WhoIsBackInTimeReadsTheResultInPlaceOfALetter) {
    Meet();
    Begin();
    Play(30s, {&anna, &ben});
    const int64_t silver = Silver();
    const size_t letters = Letters();
    ben.Part();
    Play(20s, {&anna});
    Finish(anna);
    ben.Reconnect();
    ben.Ask(ask::IS_NEED_RECONNECT_BATTLE);
    EXPECT_EQ(ben.Listen().back(), answer::START_BATTLE_INFO.id);
    ben.Ask(ask::READY_FINISH);
    Finish(ben);
    ben.Ask(ask::GET_BATTLE_RESULT);
    const S2C_GVEBattleResult result = ben.Told(answer::GET_BATTLE_RESULT);
    EXPECT_TRUE(result.is_win);
    EXPECT_FALSE(result.users_reward.at(0).resources.empty());
    EXPECT_EQ(Silver(), silver + 200) << "once";
    EXPECT_EQ(Letters(), letters);
}

// He may ask how it has ended before it has.
TEST_F(DroppingOut, WhoAsksTooEarlyLosesNothing) {
    Meet();
    Begin();
    Play(130s, {&anna, &ben});
    const int64_t silver = Silver();
    ben.Part();
    Play(125s, {&anna});
    ben.Reconnect();
    ben.Ask(ask::GET_BATTLE_RESULT);
    EXPECT_EQ(ben.Listen().back(), answer::RECREATE_ROOM_ERROR.id);
    EXPECT_EQ(players.Find(ben.id, mailbox).mails.back().title, "BATTLE_GOES_ON_MAIL_TITLE");
    Finish(anna);
    EXPECT_EQ(Silver(), silver + 200);
}

}  // namespace
}  // namespace game
