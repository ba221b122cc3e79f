#include "tools/local_server/battles/run_proofs.h"

#include <optional>
#include <thread>

#include "battle/recordings/recorded_battle.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "net/messages/gve.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/ranks/best_runs.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct RunProofs : Together {
    // The server fights on another thread.
    void Await(const auto& is_done) {
        while (!is_done()) {
            std::this_thread::yield();
            service.Tick(now += std::chrono::milliseconds(1));
        }
    }
    // Plays all that was recorded, as if Anna and others did it now.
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
            relay.TakeFor(command[1], anna.id, {.args = {command.begin() + 2, command.end()}});
        }
        play_until(battle.frames);
        return {.id = id,
                .mode = static_cast<GameMode>(battle.mode),
                .members = {{.player = anna.id}},
                .players = battle.start};
    }
};

TEST_F(RunProofs, TellHowItWasReallyFought) {
    for (const char* recording : {"gve_won", "gve_lost", "mgve_won"}) {
        SCOPED_TRACE(recording);
        const std::string file = engine::Concat(ContentFolder(), "/battles/", recording, ".json");
        const auto battle = RecordedBattle::Read(engine::ReadTextFile(file).value_or(""));
        std::optional<C2S_SendGVEBattleResult> proven;
        ProveRun(service.For(anna.id), Play(battle),
                 [&](const Asked&, const C2S_SendGVEBattleResult& result) { proven = result; });
        Await([&] { return proven.has_value(); });
        EXPECT_EQ(proven->is_win, std::string_view(recording).ends_with("won"));
        EXPECT_EQ(proven->end_frame, battle.expected.frame);
        EXPECT_GT(proven->wave_index, 0);
    }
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
    Await([&] { return own().self_ranking > 0; });
    EXPECT_GT(own().self_ranking, proven_places);
    EXPECT_FALSE(own().self_info.is_win);
}

}  // namespace
}  // namespace game
