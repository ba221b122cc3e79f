#include <gmock/gmock.h>
#include <sqlite3.h>
#include <string>

#include "config/constants/frame_sync_action_type.h"
#include "net/messages/gve.h"
#include "net/messages/mail.h"
#include "net/messages/pvp.h"
#include "tests/support/temporary_folder.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/mgve/mgve_runs.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/recharge/orders.h"
#include "tools/local_server/recharge/stakes.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""ms;
using std::chrono_literals::operator""s;
using testing::Contains;
using testing::Not;

struct InAFolder {
    const test::TemporaryFolder folder;
};
struct OnDisk : InAFolder, Together {
    OnDisk() : Together(folder / "players.json") {
        sqlite3_open((folder / "players.db").c_str(), &database_);
    }
    ~OnDisk() override { sqlite3_close(database_); }

    int Do(const char* text, int (*row)(void*, int, char**, char**) = nullptr, void* result = nullptr) {
        return sqlite3_exec(database_, text, row, result, nullptr);
    }
    // Nothing can be saved until it's emptied.
    void FillDisk() {
        ASSERT_EQ(Do("CREATE TRIGGER full BEFORE INSERT ON records BEGIN SELECT RAISE(ABORT, 'full'); END"),
                  SQLITE_OK);
    }
    void EmptyDisk() { ASSERT_EQ(Do("DROP TRIGGER full"), SQLITE_OK); }
    // How often something was saved.
    int Changes() {
        int last = 0;
        const auto read = [](void* result, int, char** columns, char**) {
            *static_cast<int*>(result) = std::atoi(columns[0]);
            return 0;
        };
        Do("SELECT max(change) FROM records", read, &last);
        return last;
    }

  private:
    sqlite3* database_ = nullptr;
};

constexpr Kept<Orders> notes{"notes"};
constexpr Common<Orders> board{"board"};

TEST_F(OnDisk, AllThatBelongsTogetherIsSavedOrNothing) {
    const auto change = [&] {
        players.Change(anna.id, notes, [](Orders& own, Player&) { ++own.count; });
        players.Change([&](game::Changes& all) {
            ++all.Of(board).count;
            all.Of(ben.id, notes).count = 7;
        });
        players.Change(anna.id, notes, [](Orders& own, Player&) { ++own.count; });
        EXPECT_EQ(players.Find(anna.id, notes).count % 2, 0) << "seen at once";
    };
    const auto counts = [&](const Players& all) {
        return std::vector{all.Find(anna.id, notes).count, all.Find(ben.id, notes).count,
                           all.Find(board).count};
    };
    const int64_t before = players.LastChange();
    EXPECT_THROW(players.Together([&] {
        change();
        players.Register("carl", "");
        throw std::runtime_error("a fault");
    }),
                 std::runtime_error);
    FillDisk();
    EXPECT_THROW(players.Together(change), engine::Error);
    EmptyDisk();
    EXPECT_EQ(counts(players), (std::vector{0, 0, 0}));
    EXPECT_EQ(players.Ids().size(), 2u);
    EXPECT_GT(players.LastChange(), before) << "rankings that were made meanwhile are wrong";

    const int saved = Changes();
    players.Together(change);
    EXPECT_EQ(Changes(), saved + 1);
    EXPECT_EQ(counts(players), (std::vector{2, 7, 1}));
    EXPECT_EQ(counts(Players(folder / "players.json")), (std::vector{2, 7, 1}));
}

// Its players wait, and what Anna has paid for it counts once.
TEST_F(OnDisk, ABattleBeginsOnceItCanBeSaved) {
    constexpr auto buy_vip = static_cast<int32_t>(FrameSyncActionType::buy_vip);
    Meet();
    anna.Ask(ask::START_BATTLE);
    players.Change(anna.id, orders, [](Orders& own, Player&) { own.cards = {1}; });
    FillDisk();
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::READY_FINISH);
    EXPECT_FALSE(service.rooms.relay.Plays(anna.id));
    EmptyDisk();
    Wait(21);
    const S2C_FrameSupplement played = service.rooms.relay.PlayedSince(anna.id, 0);
    ASSERT_EQ(played.frames.size(), 1u);
    EXPECT_EQ(played.frames[0].frame_index, 1);
    EXPECT_EQ(std::ranges::count_if(played.frames[0].actions,
                                    [](const auto& action) { return action.cmds.args[0] == buy_vip; }),
              1);
}

// His friend has lost the connection, and gets his share.
TEST_F(OnDisk, TheEndOfABattleIsOneChange) {
    Meet();
    Begin();
    players.Change(anna.id, stake, [&](Stake& own, Player&) {
        own = {.battle_uid = service.rooms.Of(anna.id)->battle_uid, .cards = {1}};
    });
    const auto silver = [&](const Guest& guest) { return players.Find(guest.id)->character.resources[0]; };
    const int64_t before[] = {silver(anna), silver(ben)};
    ben.Part();
    for (int seconds = 0; seconds < 8; ++seconds) {
        Pass(1s);
        anna.AskById(ask::PING);
        anna.Ask(ask::FRAME_VERIFY);
    }
    const auto report = [&] {
        anna.Listen();
        anna.AskById(ask::BATTLE_RESULT,
                     C2S_SendGVEBattleResult{.is_win = true, .wave_index = 13, .end_frame = 100});
        return anna.Listen();
    };
    FillDisk();
    EXPECT_THAT(report(), Not(Contains(answer::BATTLE_FINISH_REPLY.id))) << "her client says it again";
    EmptyDisk();
    EXPECT_EQ(silver(anna), before[0]);
    EXPECT_TRUE(BattlesOf(service.For(anna.id), anna.id).empty());
    EXPECT_FALSE(players.Find(anna.id, stake).battle_uid.empty());

    const int saved = Changes();
    EXPECT_THAT(report(), Contains(answer::BATTLE_FINISH_REPLY.id));
    EXPECT_EQ(Changes(), saved + 1);
    EXPECT_GT(silver(anna), before[0]);
    EXPECT_GT(silver(ben), before[1]);
    for (const Guest* guest : {&anna, &ben}) {
        EXPECT_EQ(BattlesOf(service.For(guest->id), guest->id).size(), 1u);
        EXPECT_TRUE(players.Find(guest->id, stake).battle_uid.empty());
    }
    const int64_t paid = silver(ben);
    EXPECT_THAT(report(), Contains(answer::BATTLE_FINISH_REPLY.id));
    EXPECT_EQ(silver(ben), paid) << "once";
}

TEST_F(OnDisk, AWonDuelKeepsItsStar) {
    for (Guest* guest : {&anna, &ben}) Search(*guest);
    Pass(300ms);
    for (Guest* guest : {&anna, &ben}) Confirm(*guest);
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
    const auto star = [&] { return RankOf(service.For(anna.id), GameMode::pvp_1v1_rank).rank_star; };
    const int32_t before = star();
    anna.Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = true});  // waits for his word
    FillDisk();
    ben.Ask(ask::PVP_QUIT_ROOM);
    Wait(2);
    EXPECT_EQ(star(), before);
    EmptyDisk();
    Wait(62);
    EXPECT_EQ(star(), before + 1);
    anna.Ask(ask::PVP_GET_BATTLE_RESULT);
    EXPECT_TRUE(anna.Told(answer::PVP_BATTLE_RESULT).is_blue_team_win);
    EXPECT_EQ(star(), before + 1);
}

TEST_F(OnDisk, PrizesOfAWeekComeWhenTheyCanBeSaved) {
    constexpr Common<C2S_IntHolder> paid_week{"mgve_week"};
    const int64_t last = Calendar::ThisWeek() - 1;
    players.Change([&](game::Changes& all) {
        all.Of(paid_week).int_value = static_cast<int32_t>(last);
        all.Of(anna.id, mgve_runs) = {.week = last, .best = {.session_id = anna.id, .wave_index = 9}};
    });
    const auto letters = [&] {
        return std::ranges::count(anna.Ask(ask::MAIL_GET_ALL, answer::MAIL_GET_ALL).mails, "MGVE_MAIL_TITLE",
                                  &S2C_MailVO::title);
    };
    FillDisk();
    Pass(1s);
    EmptyDisk();
    EXPECT_EQ(letters(), 0);
    Pass(61s);
    EXPECT_EQ(letters(), 1);
}

}  // namespace
}  // namespace game
