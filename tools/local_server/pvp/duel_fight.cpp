#include "tools/local_server/pvp/duel_fight.h"

#include <memory>
#include <utility>
#include <vector>

#include "battle/modes/ready_battle.h"
#include "engine/core/guard.h"
#include "engine/core/world.h"
#include "tools/local_server/battles/server_battles.h"

namespace game {

DuelFight::DuelFight(S2C_PVPReadyFinishData duel, S2C_FrameSupplement played, ContentFiles content)
    : duel_(std::move(duel)), played_(std::move(played)), content_(std::move(content)) {}

void DuelFight::Run(const std::stop_token& stop) {
    Winner winner = Winner::Nobody;
    engine::Guard("a duel on the server", [&] { winner = Fight(stop); });
    winner_ = winner;
}

DuelFight::Winner DuelFight::Fight(const std::stop_token& stop) const {
    LoadBattleTables(content_);
    const engine::WorldScope world(std::make_shared<engine::World>());
    const BattleStart start = StartOfDuel(static_cast<GameMode>(duel_.mode), duel_.random_seed,
                                          duel_.glow_index, duel_.battle_type);
    RecordedBattle battle{.mode = static_cast<int32_t>(start.game_mode),
                          .start = RoomRecordOf(duel_, start.battle_level),
                          .frames = played_.current_frame};
    for (const D2D_SyncFrameAction& frame : played_.frames) {
        for (const D2D_PlayerActionsVO& action : frame.actions) {
            std::vector<int32_t>& command = battle.commands.emplace_back();
            command = {frame.frame_index, action.session_id};
            command.insert(command.end(), action.cmds.args.begin(), action.cmds.args.end());
        }
    }
    const std::unique_ptr<ReplayRun> run = ReplayRun::Begin(battle, content_, {.shows_effects = false});
    while (!stop.stop_requested() && run->Step()) {
    }
    const int32_t result = run->Outcome().result;
    if (result == BattleOutcome::undecided) return Winner::Nobody;
    // The outcome is that of the first player.
    const bool is_won = result == static_cast<int32_t>(ExitGameType::Win);
    return is_won == duel_.players.at(0).is_blue_team ? Winner::Blue : Winner::Red;
}

}  // namespace game
