#include "app/trials/auto_fighter.h"

#include <algorithm>
#include <numeric>
#include <vector>

#include "app/feature.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/recordings/recorded_battle.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace {

using engine::Concat;

constexpr auto place_hero = static_cast<int32_t>(FrameSyncActionType::shangzhen_from_backpack);

// Those of the recorded battle that was fought there, or else of any in this mode, or else all that there
// are.
std::vector<int32_t> GoodPads(GameMode mode, int32_t level) {
    const std::string folder = engine::PackagedFolder() + "/battles";
    std::vector<int32_t> pads(static_cast<size_t>(DitaiManager::Instance().GetDitaiLength()));
    std::iota(pads.begin(), pads.end(), 0);
    for (const std::string& file : engine::ListFiles(folder)) {
        const RecordedBattle battle =
            RecordedBattle::Read(engine::ReadTextFile(Concat(folder, '/', file)).value_or(""));
        if (battle.mode != static_cast<int32_t>(mode)) continue;
        std::vector<int32_t> used;
        for (const std::vector<int32_t>& command : battle.commands) {
            // frame, session id, code, hero, pad
            if (command.size() == 5 && command[2] == place_hero) used.push_back(command[4]);
        }
        if (used.empty()) continue;
        pads = std::move(used);
        if (battle.BattleLevel() == level) break;
    }
    return pads;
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

bool PlaceHeroes() {
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    const BattleUserDBManager& db = BattleUserDBManager::Instance();
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(db.current_session_id);
    if (battle.state() != SyncFrameState::NORMAL || !player || player->heroInBattleSMID.Count() > 0)
        return false;
    const auto heroes = player->hero_backpack.GetReadOnlyArray();
    const std::vector<int32_t> pads = GoodPads(db.userDB.current_game_mode, db.userDB.battle_level);
    for (int32_t seat = 0; seat < std::min(heroes.Count(), static_cast<int32_t>(pads.size())); ++seat)
        battle.SendPlayerAction({.args = {place_hero, heroes[seat], pads[static_cast<size_t>(seat)]}});
    return !pads.empty();
}

void HurryBattle() {
    constexpr int32_t fast = 8;
    BattleUserDBManager::Instance().game_speed = fast;
    LocalServerManager::Instance().SetFrameDelay(fast);
}

}  // namespace game
