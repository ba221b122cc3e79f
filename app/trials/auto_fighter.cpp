#include "app/trials/auto_fighter.h"

#include <algorithm>
#include <memory>
#include <numeric>
#include <utility>
#include <vector>

#include "app/feature.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/recordings/recorded_battle.h"
#include "battle/robots/scripted_player.h"
#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/lookup.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

using engine::Concat;

// Those of recorded battles of this mode, in the order in which they were taken, those of this level first.
// The rest of all that there are comes last. Monsters have lanes.
std::vector<int32_t> GoodPads(GameMode mode, int32_t level) {
    const std::string folder = engine::PackagedFolder() + "/battles";
    std::vector<int32_t> here, elsewhere;
    for (const std::string& file : engine::ListFiles(folder)) {
        const std::string text = engine::ReadTextFile(Concat(folder, '/', file)).value_or("");
        if (RecordedBattle::ModeOf(text) != static_cast<int32_t>(mode)) continue;
        const RecordedBattle battle = RecordedBattle::Read(text);
        std::vector<int32_t>& pads = battle.Start().battle_level == level ? here : elsewhere;
        for (const std::vector<int32_t>& command : battle.commands) {
            // frame, session id, code, hero, pad
            if (command.size() != 5) continue;
            const auto code = static_cast<FrameSyncActionType>(command[2]);
            if (code != command::shangzhen_by_skin &&
                code != command::jskp_shangzhen_enemy_from_enemy_backpack)
                continue;
            if (!Has(pads, command[4])) pads.push_back(command[4]);
        }
    }
    std::vector<int32_t> all(static_cast<size_t>(DitaiManager::Instance().GetDitaiLength()));
    std::iota(all.begin(), all.end(), 0);
    for (const std::vector<int32_t>& more : {elsewhere, all}) {
        for (const int32_t pad : more) {
            if (!Has(here, pad)) here.push_back(pad);
        }
    }
    // In recorded raids the player has the first seat, and each has a part of the field to hold.
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto seat = std::ranges::find(sites, BattleUserDBManager::Instance().current_session_id.Get());
    if (mode == GameMode::raid && seat != sites.end()) {
        const auto count = static_cast<int32_t>(all.size());
        const auto first = static_cast<int32_t>(seat - sites.begin()) * count / std::ssize(sites);
        for (int32_t& pad : here) pad = static_cast<int32_t>((pad + first) % count);
    }
    return here;
}

void PlaceHeroes(BattleSyncFrameManager& battle) {
    const BattleUserDBManager& db = BattleUserDBManager::Instance();
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(db.current_session_id);
    if (!player || player->heroInBattleSMID.Count() > 0) return;
    const auto heroes = player->hero_backpack.GetReadOnlyArray();
    const std::vector<int32_t> pads = GoodPads(db.userDB.current_game_mode, db.userDB.battle_level);
    for (int32_t seat = 0; seat < std::min(heroes.Count(), static_cast<int32_t>(pads.size())); ++seat)
        battle.SendPlayerAction(command::shangzhen_by_skin(heroes[seat], pads[static_cast<size_t>(seat)]));
}

// In votes and riddles, as robots do.
void TakePartInRaid() {
    const BattleUserDBManager& db = BattleUserDBManager::Instance();
    const RaidPhase& phase = FindRaidPhase(db.userDB.level, db.userDB.phase);
    if (!phase.answer) return;
    RaidRobots me(db.userDB.room_index, TimeUtils::GetCurrentTimeIndex(), {db.current_session_id});
    phase.answer(me);
    for (D2D_PlayerActionsVO& action : me.TakeActions())
        BattleSyncFrameManager::Instance().SendPlayerAction(std::move(action.cmds));
}

// Buys, merges and wears as the battle goes on.
void Play() {
    static std::shared_ptr<ScriptedPlayer> player;
    static int32_t last_frame = 0;
    const int32_t frame = TimeUtils::GetCurrentTimeIndex();
    const BattleUserDBManager& db = BattleUserDBManager::Instance();
    if (!player || frame < last_frame) {  // another battle
        std::vector<int32_t> pads = GoodPads(db.userDB.current_game_mode, db.userDB.battle_level);
        player = std::make_shared<ScriptedPlayer>(players::good, 1, std::move(pads), db.current_session_id);
    }
    const bool is_next_second = frame / BATTLE_DEFINE::FRAME_RATE != last_frame / BATTLE_DEFINE::FRAME_RATE;
    last_frame = frame;
    RunInBattle([player = player] {
        D2D_CommondVO command = player->Next(TimeUtils::GetCurrentTimeIndex() / 30.0);
        if (!command.args.empty()) BattleSyncFrameManager::Instance().SendPlayerAction(std::move(command));
    });
    if (db.userDB.is_raid() && is_next_second) RunInBattle(TakePartInRaid);
}

}  // namespace

void StartBattle(const BattleRequest& request) {
    if (const BattleRow* battle = FindBattle(request.name)) return battle->start(request.level);
    std::string known;
    for (const Feature* feature : Features()) {
        for (const BattleRow& row : feature->battles) known += Concat(' ', row.name);
    }
    engine::Throw(engine::ErrorKind::Argument,
                  Concat("no battle has the name ", request.name, "; there are:", known));
}

bool IsFoughtAlone() {
    constexpr uint32_t brought = ModeFamily::tower | ModeFamily::stone | ModeFamily::pve | ModeFamily::story;
    return IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, brought);
}

void FightOn() {
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    if (battle.state() != SyncFrameState::NORMAL) return;
    if (IsFoughtAlone()) {
        PlaceHeroes(battle);
    } else {
        Play();
    }
}

void HurryBattle() {
    constexpr int32_t fast = 8;
    BattleUserDBManager::Instance().game_speed = fast;
    LocalServerManager::Instance().SetFrameDelay(fast);
}

}  // namespace game
