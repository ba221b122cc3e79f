#include "battle/modes/ready_battle.h"

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/tower_players.h"

namespace game {

void ReadyTowerBattle(const S2C_TowerReadyFinishData& ready, int32_t own_session_id) {
    BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
    frames.Stop();

    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    BattleUserDB& db = battle.userDB;
    db.battle_level = ready.battle_id;
    db.season_heroes = {ready.season_heroes.begin(), ready.season_heroes.end()};
    db.sites.clear();
    if (db.is_stone()) db.is_blue_team = true;
    for (const S2C_TowerBattlePlayerInfo& player : ready.players) {
        db.sites.push_back(player.session_id);
        if (player.session_id == own_session_id) db.is_blue_team = true;
    }
    battle.is_has_hero_tutorial = false;
    battle.is_hero_tutorial_finish = false;
    battle.current_session_id = own_session_id;
    battle.game_speed = ready.battle_speed;

    // Before the players, who draw numbers and ids while they are made.
    tolvi::FakeRandom::SetRandomSeed(ready.random_seed);
    tolvi::LazyStateMachineGuidUtils::Clear();
    PlayerInGameManager::CreatInstance(db.current_game_mode);
    if (auto* players = PlayerInGameManager::GetInstance<TowerPlayerInGameManager>()) {
        players->InitData(ready.battle_id, db.current_game_mode, ready.players);
    }
    frames.Init();
    frames.AddChaseFrame(ready.all_frame, ready.current_frame);
}

}  // namespace game
