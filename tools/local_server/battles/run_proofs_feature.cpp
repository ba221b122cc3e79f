#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>
#include <memory>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

#include "base/serialization/own_records.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "net/messages/endless_records.h"
#include "tools/local_server/battles/run_proofs.h"
#include "tools/local_server/battles/server_battles.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/mgve/mgve_runs.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/rooms/room_answers.h"
#include "tools/local_server/running_servers.h"

// Fights battles of friends again before they lead a ranking.
namespace game {

namespace {

using Result = C2S_SendGVEBattleResult;

// A run that isn't proven yet, as it's saved.
struct OpenRun {
    std::string uid;
    GameMode mode = GameMode::gve;
    bool is_alone = false;
    int64_t week = 0;               // in which it was fought
    S2C_GzipCompressedData battle;  // the record with which it began, with all that was played
    std::string server;             // which proves it (running_servers.h)

    static const tolvi::RecordType Type;
};
RECORD(OpenRun, uid, mode, is_alone, week, battle, server);
struct OpenRuns {
    std::vector<OpenRun> runs;

    static const tolvi::RecordType Type;
};
RECORD(OpenRuns, runs);
constexpr Kept<OpenRuns> open_runs{"open_runs"};

// How it ends. If its players have left it before, it ends there.
template <class Start>
std::optional<Result> FightRun(GameMode mode, Start begun, const ContentFiles& content,
                               const std::stop_token& stop) {
    const S2C_FrameSupplement played{.frames = std::exchange(begun.all_frame, {}),
                                     .current_frame = std::exchange(begun.current_frame, 0)};
    const auto told = std::make_shared<std::optional<Result>>();
    const auto hear = [told]<class End>(const End& end) {
        if (!*told)
            *told = {.is_win = end._result.is_win,
                     .wave_index = end._result.wave_index,
                     .statistics = end._result.statistics,
                     .end_frame = end._result.end_frame};
    };
    // It ends with the player whom it follows: so that's whoever has stayed longest.
    const int32_t last = std::ranges::max(begun.sites, {}, [&](int32_t id) {
        return id > 0 ? LeftAt(played.frames, id).value_or(played.current_frame + 1) : 0;
    });
    const auto fight = [&](ReplayRun& run) {
        BattleUserDBManager::Instance().current_session_id = last;
        EVENT_DEFINE::GVE_BATTLE_RESULT.Listen(engine::Callback<void(const GVE_BATTLE_RESULTVO&)>(hear));
        EVENT_DEFINE::ENDLESS_BATTLE_RESULT.Listen(
            engine::Callback<void(const ENDLESS_BATTLE_RESULTVO&)>(hear));
        while (run.Step()) {
            if (stop.stop_requested()) return;
        }
        BaseGameDataInBattleManager* const battle = BaseGameDataInBattleManager::Of(mode);
        if (battle && !*told) battle->QuitGame();
    };
    RepeatBattle({.mode = static_cast<int32_t>(mode), .start = std::move(begun)}, played, content, stop,
                 fight);
    return *told;
}

// What rankings ask of the room in which it was fought.
template <class Start>
Room RoomOf(const OpenRun& run, const Start& begun) {
    Room room{.mode = run.mode,
              .level = begun.battle_level,
              .speed_up = begun.select_speed_up_arr,
              .battle_uid = run.uid,
              .is_alone = run.is_alone};
    for (const int32_t player : begun.sites) room.members.push_back({.player = player});
    if constexpr (requires { begun.index_to_key_info; })
        room.own = S2C_EndlessGVERoomInfo{.index_to_key_info = begun.index_to_key_info};
    return room;
}

struct RunProof {
    template <class Start>
    RunProof(int32_t player, const OpenRun& run, Start begun, ContentFiles content)
        : player(player),
          week(run.week),
          room(RoomOf(run, begun)),
          thread_([this, begun = std::move(begun),
                   content = std::move(content)](const std::stop_token& stop) mutable {
              engine::Guard("a run on the server",
                            [&] { result = FightRun(room.mode, std::move(begun), content, stop); });
              is_over = true;
          }) {}

    const int32_t player;
    const int64_t week;
    const Room room;
    std::optional<Result> result;  // once it is over; none if it can't be repeated
    std::atomic<bool> is_over = false;
    GameService::Clock::time_point next_try;  // to save it

  private:
    std::jthread thread_;  // the last one: it uses all
};
struct RunProofs {
    std::vector<std::unique_ptr<RunProof>> open;
};

void ForgetRun(const Asked& asked, const std::string& uid) {
    asked.players.Change(asked.player, open_runs, [&](OpenRuns& own, Player&) {
        std::erase_if(own.runs, [&](const OpenRun& run) { return run.uid == uid; });
    });
}

template <class Start>
void BeginWith(GameService& service, int32_t player, const OpenRun& run) {
    auto begun = Unpacked<Start>(run.battle);
    if (!begun) return ForgetRun(service.For(player), run.uid);
    service.Remember<RunProofs>().open.push_back(
        std::make_unique<RunProof>(player, run, std::move(*begun), service.content));
}
void Begin(GameService& service, int32_t player, const OpenRun& run) {
    const bool is_abyss = run.mode == GameMode::endless;
    (is_abyss ? BeginWith<S2C_EndlessGVEReadyFinishData> : BeginWith<S2C_ReadyFinishData>)(service, player,
                                                                                           run);
}

// Those of the server before this one.
void TakeUp(GameService& service) {
    const Players& players = service.For(0).players;
    for (const int32_t player : players.Ids()) {
        const auto own = players.See(player, open_runs);
        for (const OpenRun& run : own->runs) {
            if (!IsOtherServer(run.server)) Begin(service, player, run);
        }
    }
}

void Keep(const Asked& asked, const RunProof& proof) {
    ForgetRun(asked, proof.room.battle_uid);
    if (!proof.result) {
        engine::LogWarning("nobody knows how player ", proof.player, " has fought");
    } else if (proof.room.mode == GameMode::mgve) {
        // What has ended just before Monday counts for the new week, like what ends after it.
        constexpr int64_t just_before = 10 * 60;  // seconds
        if (proof.week >= Calendar::WeekOf(std::time(nullptr) - just_before))
            MgveRuns::Keep(asked, *proof.result);
    } else {
        for (const Said& message : KeepRunOf(asked, proof.room, *proof.result))
            asked.service.Tell(asked.player, message);
    }
}

void KeepProven(GameService& service) {
    service.DoOnceIn(1, "take up runs", [&] { TakeUp(service); });
    std::erase_if(service.Remember<RunProofs>().open, [&](const std::unique_ptr<RunProof>& proof) {
        if (!proof->is_over || service.Now() < proof->next_try) return false;
        proof->next_try = service.Now() + std::chrono::minutes(1);
        return engine::Guard(
            "a proven run", [&] { service.SaveTogether([&] { Keep(service.For(proof->player), *proof); }); });
    });
}

}  // namespace

void ProveRun(const Asked& asked, const Room& room) {
    constexpr size_t most = 10'000;  // frames with commands; nobody has as many who plays
    // His own place may have ended.
    const BattleRelay& relay = asked.service.rooms.relay;
    const auto there = std::ranges::find_if(
        room.members, [&](const RoomMember& member) { return relay.Plays(member.player); });
    if (there == room.members.end()) return;
    S2C_FrameSupplement played = relay.PlayedSince(there->player, 0);
    if (played.frames.size() > most) return;
    const auto pack = [&](auto battle) {
        battle.all_frame = std::move(played.frames);
        battle.current_frame = played.current_frame;
        return Packed(battle);
    };
    const OpenRun run{.uid = room.battle_uid,
                      .mode = room.mode,
                      .is_alone = room.is_alone,
                      .week = Calendar::ThisWeek(),
                      .battle = room.players.Is<S2C_ReadyFinishData>()
                                    ? pack(room.players.Get<S2C_ReadyFinishData>())
                                    : pack(room.players.Get<S2C_EndlessGVEReadyFinishData>()),
                      .server = ServerIn()};
    asked.players.Change(asked.player, open_runs, [&](OpenRuns& own, Player&) { own.runs.push_back(run); });
    asked.service.WhenSaved(
        [&service = asked.service, player = asked.player, run] { Begin(service, player, run); });
}

namespace server_features {
extern const ServerFeature run_proofs{.tick = KeepProven};
}

}  // namespace game
