#include "tools/local_server/pvp/duel_fight.h"

#include <utility>

#include "battle/modes/ready_battle.h"
#include "engine/core/guard.h"
#include "tools/local_server/battles/server_battles.h"

namespace game {

namespace {

using Winner = DuelFight::Winner;

Winner FightDuel(const S2C_PVPReadyFinishData& duel, const S2C_FrameSupplement& played,
                 const ContentFiles& content, const std::stop_token& stop) {
    const BattleStart start =
        StartOfDuel(static_cast<GameMode>(duel.mode), duel.random_seed, duel.glow_index, duel.battle_type);
    Winner winner = Winner::Unknown;
    RepeatBattle(
        {.mode = static_cast<int32_t>(start.game_mode), .start = RoomRecordOf(duel, start.battle_level)},
        played, content, stop, [&](ReplayRun& run) {
            while (run.Step()) {
                if (stop.stop_requested()) return;
            }
            const int32_t result = run.Outcome().result;
            // The outcome is that of the first player.
            const bool is_won = result == static_cast<int32_t>(ExitGameType::Win);
            winner = result == BattleOutcome::undecided          ? Winner::Nobody
                     : is_won == duel.players.at(0).is_blue_team ? Winner::Blue
                                                                 : Winner::Red;
        });
    return winner;
}

}  // namespace

DuelFight::DuelFight(S2C_PVPReadyFinishData duel, S2C_FrameSupplement played, ContentFiles content)
    : last_frame_(played.current_frame),
      thread_([this, duel = std::move(duel), played = std::move(played),
               content = std::move(content)](const std::stop_token& stop) {
          Winner winner = Winner::Unknown;
          engine::Guard("a duel on the server", [&] { winner = FightDuel(duel, played, content, stop); });
          winner_ = winner;
      }) {}

}  // namespace game
