#include "tools/local_server/battles/level_pace.h"

#include "battle/recordings/recorded_battle.h"
#include "config/records/battle_levels.h"
#include "engine/io/files.h"
#include "net/messages/gve.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/rooms/room_answers.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The players of these battles have fought as well as they could.
TEST_F(WithTables, LetNobodyWinSoonerThanEnemiesCome) {
    const struct {
        const char* recording;
        int32_t level;
        LevelPace (*pace)(const GameService& service, const Room& room);
    } battles[] = {{"gve_won", 3, PaceOf<GveBattleConfigVO>},
                   {"mgve_won", 1, PaceOf<MgveBattleConfigVO>},
                   {"endless_won", 901, PaceOf<EndlessBattleConfigVO>},
                   {"abyss_won", 1, PaceOf<EndlessBattleConfigVO>},
                   {"bsyz_won", 1, PaceOf<BSYZBattleConfigVO>}};
    for (const auto& battle : battles) {
        SCOPED_TRACE(battle.recording);
        const std::string file = engine::Concat(ContentFolder(), "/battles/", battle.recording, ".json");
        const int32_t end = RecordedBattle::Read(engine::ReadTextFile(file).value_or("")).expected.frame;
        const LevelPace pace = battle.pace(service, {.level = battle.level});
        EXPECT_TRUE(pace.CanWin(end));
        EXPECT_FALSE(pace.CanWin(end / 3));
        EXPECT_TRUE(pace.CanReach(1, end));
        EXPECT_FALSE(pace.CanReach(2, 300));
        for (const int32_t wave : {-1, 2'000'000'000}) EXPECT_FALSE(pace.CanReach(wave, end));
    }
}

// The next wave then comes long before its time.
TEST_F(WithTables, BelieveWhoBeatsTheLastBossAtOnce) {
    constexpr int32_t boss = 12, behind_him = 13, too_soon = 6000, soon = 8100;  // he comes in frame 7158
    const LevelPace pace = PaceOf<GveBattleConfigVO>(service, {.level = 3});
    for (const int32_t wave : {boss, behind_him}) {
        EXPECT_FALSE(pace.CanReach(wave, too_soon));
        EXPECT_TRUE(pace.CanReach(wave, soon));
    }
    EXPECT_FALSE(pace.CanReach(behind_him + 1, soon));
}

// The frames that the server has sent count, and those that a client tells only for the last moment.
TEST_F(Together, AreRankedForWhatTheyCanHaveDone) {
    service.rooms.wants_time = true;
    const auto best = [&] {
        const C2S_GameRank wanted{.type = 2, .chapter = four_seats};
        return anna.Ask(ask::GVE_RANK_LIST, answer::GVE_RANK_LIST, wanted);
    };
    const auto fight = [&](std::chrono::seconds time) {
        Meet();
        Begin();
        service.rooms.relay.speed = 100;
        Pass(time);
        for (Guest* guest : {&anna, &ben}) {
            guest->AskById(
                ask::BATTLE_RESULT,
                C2S_SendGVEBattleResult{.is_win = true, .wave_index = 2, .end_frame = -2'000'000'000});
            guest->Ask(ask::GET_BATTLE_RESULT);
            service.Tick(now += std::chrono::milliseconds(33));  // the next report comes a little later
        }
        return ben.Told(answer::GET_BATTLE_RESULT).is_win;
    };
    EXPECT_FALSE(fight(std::chrono::seconds(0)));
    EXPECT_EQ(best().self_ranking, 0);
    EXPECT_TRUE(fight(std::chrono::seconds(6)));
    EXPECT_GE(best().self_info.waste_time, 500'000);
    EXPECT_EQ(best().self_info.waste_time,
              ben.Ask(ask::GVE_RANK_LIST, answer::GVE_RANK_LIST, {.type = 2, .chapter = four_seats})
                  .self_info.waste_time);
}

// He leaves just before the last boss comes.
TEST_F(Together, WinThoughAMateHasJustLeft) {
    service.rooms.wants_time = true;
    Meet();
    Begin();
    const LevelPace pace = PaceOf<GveBattleConfigVO>(service, *service.rooms.Of(anna.id));
    const auto frame = [&] { return service.rooms.relay.FrameOf(anna.id); };
    const auto play_until = [&](int32_t end) {
        for (int32_t left = end - frame(); left > 0; left = end - frame()) {
            service.rooms.relay.speed = std::min(left, 100);
            Pass(std::chrono::milliseconds(33));
        }
    };
    int32_t victory = 1;
    while (!pace.CanWin(victory)) ++victory;
    play_until(victory - 1);
    ben.Ask(ask::QUIT_GAME);
    play_until(victory + 100);
    const int32_t end = frame() - 60;
    anna.AskById(ask::BATTLE_RESULT,
                 C2S_SendGVEBattleResult{.is_win = true, .wave_index = 2, .end_frame = end});
    anna.Ask(ask::GET_BATTLE_RESULT);
    EXPECT_TRUE(anna.Told(answer::GET_BATTLE_RESULT).is_win);
    const C2S_GameRank wanted{.type = 2, .chapter = four_seats};
    EXPECT_EQ(anna.Ask(ask::GVE_RANK_LIST, answer::GVE_RANK_LIST, wanted).self_info.waste_time,
              int64_t{end} * 1000 / 30);
}

}  // namespace
}  // namespace game
