#include <algorithm>
#include <atomic>
#include <chrono>
#include <memory>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

#include "battle/loop/battle_events.h"
#include "battle/modes/battle_data.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "tools/local_server/battles/run_proofs.h"
#include "tools/local_server/battles/server_battles.h"
#include "tools/local_server/game_service.h"

// Fights battles of friends again before they lead a ranking.
namespace game {

namespace {

using Result = C2S_SendGVEBattleResult;

// Also of a battle that its players have left before the end.
std::optional<Result> FightRun(GameMode mode, const Payload& begun, const S2C_FrameSupplement& played,
                               const ContentFiles& content, const std::stop_token& stop) {
    const auto told = std::make_shared<std::optional<Result>>();
    const auto hear = [told](const GVE_BATTLE_RESULTVO& end) {
        if (!*told) *told = end._result;
    };
    RepeatBattle(
        {.mode = static_cast<int32_t>(mode), .start = begun}, played, content, stop, [&](ReplayRun& run) {
            EVENT_DEFINE::GVE_BATTLE_RESULT.Listen(engine::Callback<void(const GVE_BATTLE_RESULTVO&)>(hear));
            while (run.Step()) {
                if (stop.stop_requested()) return;
            }
            BattleData* const battle = BattleData::Of(mode);
            if (battle && !*told) battle->QuitGame();
        });
    return *told;
}

struct RunProof {
    RunProof(int32_t player, KeepProven keep, GameMode mode, Payload begun, S2C_FrameSupplement played,
             ContentFiles content)
        : player(player),
          keep(std::move(keep)),
          thread_([this, mode, begun = std::move(begun), played = std::move(played),
                   content = std::move(content)](const std::stop_token& stop) {
              engine::Guard("a run on the server",
                            [&] { result = FightRun(mode, begun, played, content, stop); });
              is_over = true;
          }) {}

    const int32_t player;
    const KeepProven keep;
    std::optional<Result> result;  // once it is over; none if it can't be repeated
    std::atomic<bool> is_over = false;
    GameService::Clock::time_point next_try;  // to keep it

  private:
    std::jthread thread_;  // the last one: it uses all
};
struct RunProofs {
    std::vector<std::unique_ptr<RunProof>> open;
};

void KeepProvenRuns(GameService& service) {
    std::erase_if(service.Remember<RunProofs>().open, [&](const std::unique_ptr<RunProof>& proof) {
        if (!proof->is_over || service.Now() < proof->next_try) return false;
        proof->next_try = service.Now() + std::chrono::minutes(1);
        if (!proof->result) engine::LogWarning("nobody knows how player ", proof->player, " has fought");
        return !proof->result || engine::Guard("a proven run", [&] {
            proof->keep(service.For(proof->player), *proof->result);
        });
    });
}

}  // namespace

void ProveRun(const Asked& asked, const Room& room, KeepProven keep) {
    // His own place may have ended.
    const BattleRelay& relay = asked.service.rooms.relay;
    const auto there = std::ranges::find_if(
        room.members, [&](const RoomMember& member) { return relay.Plays(member.player); });
    if (there == room.members.end()) return;
    asked.service.Remember<RunProofs>().open.push_back(
        std::make_unique<RunProof>(asked.player, std::move(keep), room.mode, room.players,
                                   relay.PlayedSince(there->player, 0), asked.service.content));
}

namespace server_features {
extern const ServerFeature run_proofs{.tick = KeepProvenRuns};
}

}  // namespace game
