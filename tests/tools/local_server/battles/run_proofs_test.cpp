#include "tools/local_server/battles/run_proofs.h"

#include <string_view>
#include <thread>

#include "battle/recordings/recorded_battle.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "net/messages/endless_records.h"
#include "net/messages/gve.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/mgve/mgve_runs.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/rooms/room_answers.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct RunProofs : Together {
    // The server fights on another thread.
    void Await(GameService& server, const auto& is_done) {
        while (!is_done()) {
            std::this_thread::yield();
            server.Tick(now += std::chrono::milliseconds(1));
        }
    }
    // Plays all that was recorded, as if Anna did it now.
    Room Play(const RecordedBattle& battle) {
        constexpr int32_t id = 99;
        BattleRelay& relay = service.rooms.relay;
        const auto play_until = [&](int32_t frame) {
            for (; relay.FrameOf(anna.id) < frame; relay.Expect(anna.id))
                relay.Tick(now += std::chrono::milliseconds(33));
        };
        relay.Leave(anna.id);
        relay.Join(id, anna.id, 0, false);
        for (const std::vector<int32_t>& command : battle.commands) {
            play_until(command[0] - 1);
            relay.TakeOwn(anna.id, {.args = {command.begin() + 2, command.end()}});
        }
        play_until(battle.frames);
        const auto by_anna = [&](auto start) -> Payload {
            start.sites = {anna.id};
            start.players.at(0).player.session_id = anna.id;
            return start;
        };
        return {.id = id,
                .mode = static_cast<GameMode>(battle.mode),
                .members = {{.player = anna.id}},
                .players = battle.start.Is<S2C_ReadyFinishData>()
                               ? by_anna(battle.start.Get<S2C_ReadyFinishData>())
                               : by_anna(battle.start.Get<S2C_EndlessGVEReadyFinishData>())};
    }
};

// The server ends before it knows, and the next one goes on with it.
TEST_F(RunProofs, RankForWhatWasReallyDone) {
    for (const char* recording : {"gve_lost", "gve_won", "mgve_won", "endless_lost"}) {
        SCOPED_TRACE(recording);
        const std::string file = engine::Concat(ContentFolder(), "/battles/", recording, ".json");
        const auto battle = RecordedBattle::Read(engine::ReadTextFile(file).value_or(""));
        ProveRun(service.For(anna.id), Play(battle));
        GameService next(players);
        next.tables = ServerTables(SampleContent());
        next.content = service.content;
        const int32_t seconds = battle.frames / 30;  // it ends before the last one
        const bool is_won = std::string_view(recording).ends_with("won");
        if (battle.mode == static_cast<int32_t>(GameMode::mgve)) {
            const auto best = [&] { return MgveRuns::Of(next.For(anna.id)).best; };
            Await(next, [&] { return best().wave_index > 0; });
            EXPECT_LT(best().use_time, seconds);
            EXPECT_GT(best().damage, engine::BigInt()) << "to the last boss";
        } else {
            const auto kept = [&] {
                for (const BestRun& one : players.Find(anna.id, best_runs).runs)
                    if (static_cast<int32_t>(one.mode) == battle.mode) return one.run;
                return S2C_GVERankPlayerInfo();
            };
            Await(next, [&] { return kept().wave_index > 0 && kept().is_win == is_won; });
            EXPECT_LT(kept().waste_time, seconds * second);
        }
    }
}

// The next server may know more fields. One that throws would keep it from all that are saved behind.
TEST_F(RunProofs, OfOtherVersionsAreLeftOut) {
    EXPECT_FALSE(Unpacked<S2C_ReadyFinishData>(Packed(C2S_IntHolder{.int_value = 1})));
}

// They only wait, and claim to have beaten the last boss.
TEST_F(RunProofs, LeadNobodyWhoHasNotFought) {
    service.rooms.wants_time = true;
    const auto own = [&] {
        return anna.Ask(ask::GVE_RANK_LIST, answer::GVE_RANK_LIST, {.type = 2, .chapter = four_seats});
    };
    Meet();
    Begin();
    service.rooms.relay.speed = 100;
    Pass(std::chrono::milliseconds(4400));
    C2S_SendGVEBattleResult result{.is_win = true, .wave_index = 13};
    for (const Guest* guest : {&anna, &ben}) result.statistics[guest->id].final_damage = 2'000'000'000;
    anna.AskById(ask::BATTLE_RESULT, result);
    EXPECT_EQ(own().self_ranking, 0);
    Await(service, [&] { return own().self_ranking > 0; });
    EXPECT_GT(own().self_ranking, proven_places);
    EXPECT_FALSE(own().self_info.is_win);
}

TEST_F(RunProofs, GoOnWhenTheFirstPlayerHasLeft) {
    service.rooms.wants_time = true;
    Meet();
    Begin();
    Pass(std::chrono::seconds(1));
    anna.AskById(ask::QUIT_GAME, C2S_SendGVEBattleResult());
    service.rooms.relay.speed = 100;
    Pass(std::chrono::milliseconds(4400));
    ben.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 13});
    const auto kept = [&] { return players.Find(ben.id, best_runs).runs; };
    Await(service, [&] { return !kept().empty(); });
    EXPECT_GT(kept()[0].run.waste_time, 10 * second);
}

// In the abyss each key has a ranking, in which there are fewer.
TEST_F(RunProofs, AreWantedForTheRankingOfAKey) {
    service.rooms.wants_time = true;
    constexpr int32_t level = 3, key = 100432, wave = 20;
    const C2S_Message_VO told{.data = C2S_SendEndlessGVEBattleResult{.wave_index = wave}};
    const Asked asked{service, players, 0, anna.id, told};
    Room room{.mode = GameMode::endless, .level = level, .members = {{.player = anna.id}}, .is_alone = true};
    const auto is_believed = [&] {
        KeepBestRun(asked, room);
        return !players.Find(anna.id, best_runs).runs.empty();
    };
    room.own = S2C_EndlessGVERoomInfo{.index_to_key_info = {{1, {.goods_id = key}}}};
    EXPECT_FALSE(is_believed());
    room.own = {};
    EXPECT_TRUE(is_believed()) << "too many have come further";
}

}  // namespace
}  // namespace game
