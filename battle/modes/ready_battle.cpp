#include "battle/modes/ready_battle.h"

#include <algorithm>
#include <utility>

#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/endless_players.h"
#include "battle/players/jskp_players.h"
#include "battle/players/pvp_players.h"
#include "battle/players/raid_players.h"
#include "battle/players/room_player_of.h"
#include "battle/players/room_players.h"
#include "battle/players/tower_players.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "battle/tutorials/tutorial_guid_utils.h"
#include "config/managers/battles/random_event_config_manager.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

// Before the players, who draw numbers and ids while they are made.
void MakeReadyForPlayers(int32_t random_seed, const std::vector<int32_t>& season_heroes,
                         int32_t own_session_id) {
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    battle.userDB.season_heroes = {season_heroes.begin(), season_heroes.end()};
    battle.current_session_id = own_session_id;
    tolvi::FakeRandom::SetRandomSeed(random_seed);
    tolvi::LazyStateMachineGuidUtils::Clear();
    TutorialGuidUtils::Clear();
    PlayerInGameManager::CreatInstance(battle.userDB.current_game_mode);
}

// Once they are there.
void MakeReadyForFrames(const std::vector<D2D_SyncFrameAction>& all_frame, int32_t current_frame) {
    BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
    frames.Init();
    frames.AddChaseFrame(all_frame, current_frame);
}

}  // namespace

void BeginBattle(const BattleStart& start) {
    BattleSyncFrameManager::Instance().Stop();
    BattleUserDBManager::Instance().Begin(start);
    BattleConfigManager::Instance().SetBattle(start.game_mode, start.battle_level);
}

void ReadyTowerBattle(const S2C_TowerReadyFinishData& ready, int32_t own_session_id) {
    BattleUserDB& db = BattleUserDBManager::Instance().userDB;
    db.battle_level = ready.battle_id;
    for (const S2C_TowerBattlePlayerInfo& player : ready.players) db.sites.push_back(player.session_id);
    BattleUserDBManager::Instance().game_speed = ready.battle_speed;
    BattleUserDBManager::Instance().SetBattleFunction(-1, false, TutorialType::NONE, false);
    MakeReadyForPlayers(ready.random_seed, ready.season_heroes, own_session_id);
    if (auto* players = PlayerInGameManager::GetInstance<TowerPlayerInGameManager>()) {
        players->InitData(ready.battle_id, db.current_game_mode, ready.players);
    }
    MakeReadyForFrames(ready.all_frame, ready.current_frame);
}

int32_t RandomEventOf(GameMode mode, int32_t random_seed) {
    return RandomEventOf(mode, random_seed, RandomEventConfigManager::Instance().GetRandomConfigLength());
}
int32_t RandomEventOf(GameMode mode, int32_t random_seed, int32_t events) {
    if (IsMode(mode, ModeFamily::angels)) return static_cast<int32_t>(GameRandomEventType::angle_and_demon);
    return mode == GameMode::pvp_1v1_rank && events > 0 ? random_seed % events : 0;
}

BattleStart StartOfDuel(GameMode mode, int32_t random_seed, int32_t glow_index, int32_t battle_type) {
    constexpr int32_t angels_level = 20, large_field = 21;
    const GameRandomEventType event{RandomEventOf(mode, random_seed)};
    BattleStart start{.game_mode = mode, .random_event = static_cast<int32_t>(event)};
    if (event == GameRandomEventType::angle_and_demon) {
        start.game_mode = GameMode::angle_and_demon;
        start.battle_level = angels_level;
    } else if (AreHeroesEqual(mode) || event == GameRandomEventType::jing_dian_2) {
        start.battle_level = large_field;
    } else {
        start.battle_level =
            std::max(PVPLevelCampaignConfigManager::Instance().GetBattleLevel(glow_index, battle_type), 1);
    }
    return start;
}

namespace {

// `init_players` makes them, from the same arguments as RoomPlayerInGameManager::InitData.
template <class InitPlayers>
void ReadyRoom(const S2C_ReadyFinishData& ready, int32_t own_session_id, const InitPlayers& init_players) {
    BattleUserDB& db = BattleUserDBManager::Instance().userDB;
    db.battle_level = ready.battle_level;
    db.sites = ready.sites;
    constexpr int32_t most_places = 20;  // each takes memory, whatever the server says
    db.hero_shop_num = std::clamp(ready.gacha_num, 0, most_places);
    for (const S2C_ReadyFinishPlayerState& entry : ready.players) {
        const S2C_RoomPlayerState& player = entry.player;
        if (player.session_id == own_session_id) db.is_blue_team = player.is_blue_team;
        if (player.is_leader && db.leader_session_id == -1) db.leader_session_id = player.session_id;
    }
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    battle.game_speed = ready.battle_spped;
    const GameMode mode = db.current_game_mode;
    const bool is_prologue = IsMode(mode, ModeFamily::prologue);
    battle.SetBattleFunction(is_prologue || mode == GameMode::tutorial ? ready.battle_level : -1, is_prologue,
                             battle.curTutorial_type, BattleTutorialManager::Instance().is_special_channel);
    if (IsMode(mode, ModeFamily::gve | ModeFamily::endless) && mode != GameMode::tutorial)
        BattleConfigManager::Instance().ApplyBattleMultipliers(ready.select_speed_up_arr);
    MakeReadyForPlayers(ready.reandom_seed, ready.season_heroes, own_session_id);
    init_players(ready.battle_level, mode, ready.players);
    MakeReadyForFrames(ready.all_frame, ready.current_frame);
}

}  // namespace

void ReadyRoomBattle(const S2C_ReadyFinishData& ready, int32_t own_session_id) {
    ReadyRoom(ready, own_session_id, [](const auto&... start) {
        if (auto* players = PlayerInGameManager::GetInstance<RoomPlayerInGameManager>())
            players->InitData(start...);
    });
}

void ReadyBsyzBattle(const S2C_WinOrDieReadyFinishData& ready, int32_t own_session_id) {
    constexpr int32_t shop_places = 3;
    std::vector<S2C_ReadyFinishPlayerState> players;
    for (const S2C_WinOrDieRoomPlayerState& player : ready.players) players.push_back({RoomPlayerOf(player)});
    ReadyRoomBattle({.reandom_seed = ready.reandom_seed,
                     .battle_level = ready.battle_level,
                     .battle_spped = 1,
                     .players = std::move(players),
                     .all_frame = ready.all_frame,
                     .current_frame = ready.current_frame,
                     .gacha_num = shop_places,
                     .sites = ready.sites,
                     .season_heroes = ready.season_heroes},
                    own_session_id);
}

void ReadyJskpBattle(const S2C_ZombieReadyFinishData& ready, int32_t own_session_id) {
    ReadyRoom({.reandom_seed = ready.reandom_seed,
               .battle_level = ready.battle_level,
               .battle_spped = ready.battle_speed,
               .players = {{RoomPlayerOf(ready.player)}},
               .all_frame = ready.all_frame,
               .current_frame = ready.current_frame,
               .gacha_num = ready.gacha_num,
               .sites = ready.sites,
               .season_heroes = ready.season_heroes},
              own_session_id, [&](const auto&... start) {
                  if (auto* players = PlayerInGameManager::GetInstance<JSKPPlayerInGameManager>())
                      players->InitData(start..., ready.player.monster);
              });
}

int32_t BattleLevelOf(const S2C_RaidReadyFinish& ready) {
    const RaidPhaseRoom* room = RaidConfigManager::Instance().GetPhaseRoom({.phase = ready.phase,
                                                                            .difficulty = ready.difficulty,
                                                                            .room_id = ready.room_index,
                                                                            .level = ready.level});
    return FieldOf(room, &RaidPhaseRoom::battle_level);
}

void ReadyRaidBattle(const S2C_RaidReadyFinish& ready, int32_t own_session_id) {
    constexpr int32_t shop_places = 3;
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    BattleUserDB& db = battle.userDB;
    db.is_blue_team = true;
    db.room_states = ready.room_states;
    db.level = ready.level;
    db.phase = ready.phase;
    db.difficulty = ready.difficulty;
    db.room_index = ready.room_index;
    db.lobby_room_id = ready.lobby_room_id;
    db.sites = ready.sites;
    db.hero_shop_num = shop_places;
    if (const int32_t level = BattleLevelOf(ready); level != 0) db.battle_level = level;
    db.raid_all_players.Clear();
    for (const S2C_RaidReadyFinishPlayer& player : ready.players) {
        db.raid_all_players[player.session_id] = {.session_id = player.session_id,
                                                  .name = player.name,
                                                  .image = player.image,
                                                  .ornament_map = player.ornament_map};
    }
    for (const S2C_SimpleUserInfo& player : ready.other_room_players) {
        db.raid_all_players[player.session_id] = player;
    }
    db.raid_random_seed = ready.random_seed;
    battle.game_speed = 1;
    MakeReadyForPlayers(ready.random_seed, ready.season_heroes, own_session_id);
    if (auto* players = PlayerInGameManager::GetInstance<RaidPlayerInGameManager>())
        players->InitData(db.battle_level, db.current_game_mode, ready.players);
    MakeReadyForFrames(ready.all_frame, ready.current_frame);
}

void ReadyEndlessBattle(const S2C_EndlessGVEReadyFinishData& ready, int32_t own_session_id) {
    ReadyRoom({.reandom_seed = ready.random_seed,
               .battle_level = ready.battle_level,
               .battle_spped = ready.battle_speed,
               .players = ready.players,
               .all_frame = ready.all_frame,
               .current_frame = ready.current_frame,
               .gacha_num = ready.gacha_num,
               .sites = ready.sites,
               .season_heroes = ready.season_heroes,
               .select_speed_up_arr = ready.select_speed_up_arr},
              own_session_id, [&](const auto&... start) {
                  if (auto* players = PlayerInGameManager::GetInstance<EndlessPlayerInGameManager>())
                      players->InitData(start..., {ready.alchemy_infos, ready.index_to_key_info});
              });
}

S2C_ReadyFinishData RoomRecordOf(const S2C_PVPReadyFinishData& ready, int32_t battle_level) {
    S2C_ReadyFinishData room{.reandom_seed = ready.random_seed,
                             .battle_level = battle_level,
                             .battle_spped = 1,
                             .all_frame = ready.all_frame,
                             .current_frame = ready.current_frame,
                             .gacha_num = ready.gacha_num,
                             .sites = ready.sites,
                             .season_heroes = ready.season_heroes,
                             .select_speed_up_arr = {0, 0}};
    for (const S2C_PVPReadyFinishPlayerState& player : ready.players)
        room.players.push_back({.player = RoomPlayerOf(player)});
    return room;
}

void ReadyPvpBattle(const S2C_PVPReadyFinishData& ready, int32_t own_session_id) {
    BattleUserDB& db = BattleUserDBManager::Instance().userDB;
    db.room_uuid = ready.room_uuid;
    db.pvp_is_rank = ready.is_rank;
    ReadyRoomBattle(RoomRecordOf(ready, db.battle_level), own_session_id);
}

}  // namespace game
