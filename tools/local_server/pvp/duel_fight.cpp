#include "tools/local_server/pvp/duel_fight.h"

#include <condition_variable>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "battle/modes/ready_battle.h"
#include "engine/core/guard.h"
#include "engine/core/world.h"
#include "tools/local_server/battles/server_battles.h"

namespace game {

namespace {

using Winner = DuelFight::Winner;

// Each takes a processor, and the memory of a battle.
class DuelTurn {
  public:
    explicit DuelTurn(const std::stop_token& stop) {
        constexpr int most = 2;
        std::unique_lock lock(mutex_);
        has_come_ = next_.wait(lock, stop, [] { return under_way_ < most; });
        if (has_come_) ++under_way_;
    }
    ~DuelTurn() {
        if (!has_come_) return;
        const std::scoped_lock lock(mutex_);
        --under_way_;
        next_.notify_one();
    }
    DuelTurn(const DuelTurn&) = delete;
    DuelTurn& operator=(const DuelTurn&) = delete;

    bool HasCome() const { return has_come_; }

  private:
    static inline std::mutex mutex_;
    static inline std::condition_variable_any next_;
    static inline int under_way_ = 0;
    bool has_come_ = false;
};

// All that it was told is forgotten with it.
Winner FightDuel(S2C_PVPReadyFinishData duel, S2C_FrameSupplement played, const ContentFiles& content,
                 const std::stop_token& stop) {
    const DuelTurn turn(stop);
    if (!turn.HasCome()) return Winner::Unknown;
    LoadBattleTables(content);
    const engine::WorldScope world(std::make_shared<engine::World>());
    const BattleStart start =
        StartOfDuel(static_cast<GameMode>(duel.mode), duel.random_seed, duel.glow_index, duel.battle_type);
    RecordedBattle battle{.mode = static_cast<int32_t>(start.game_mode),
                          .start = RoomRecordOf(duel, start.battle_level),
                          .frames = played.current_frame};
    for (const D2D_SyncFrameAction& frame : played.frames) {
        for (const D2D_PlayerActionsVO& action : frame.actions) {
            std::vector<int32_t>& command = battle.commands.emplace_back();
            command = {frame.frame_index, action.session_id};
            command.insert(command.end(), action.cmds.args.begin(), action.cmds.args.end());
        }
    }
    const std::unique_ptr<ReplayRun> run = ReplayRun::Begin(battle, content, {.shows_effects = false});
    while (run->Step()) {
        if (stop.stop_requested()) return Winner::Unknown;
    }
    const int32_t result = run->Outcome().result;
    if (result == BattleOutcome::undecided) return Winner::Nobody;
    // The outcome is that of the first player.
    const bool is_won = result == static_cast<int32_t>(ExitGameType::Win);
    return is_won == duel.players.at(0).is_blue_team ? Winner::Blue : Winner::Red;
}

}  // namespace

DuelFight::DuelFight(S2C_PVPReadyFinishData duel, S2C_FrameSupplement played, ContentFiles content)
    : last_frame_(played.current_frame),
      thread_([this, duel = std::move(duel), played = std::move(played),
               content = std::move(content)](const std::stop_token& stop) mutable {
          Winner winner = Winner::Unknown;
          engine::Guard("a duel on the server",
                        [&] { winner = FightDuel(std::move(duel), std::move(played), content, stop); });
          winner_ = winner;
      }) {}

}  // namespace game
