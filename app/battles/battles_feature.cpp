#include <algorithm>

#include "app/battles/battle_entry.h"
#include "app/battles/game_state_playing.h"
#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "app/scenes/sub_scenes.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/ready_battle.h"
#include "config/constants/define.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "net/messages/shared.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "net/messages/win_or_die.h"
#include "net/socket_utils.h"
#include "ui/canvases/battle_canvas_ui.h"

namespace game {

namespace {

using namespace S2C_MESSAGE_TYPE;
namespace ask = C2S_MESSAGE_TYPE;

constexpr auto alone = BattleServer::ItsOwnAlone;
// The first row that fits counts.
constexpr BattleStartRow starts[] = {
    {TOWER_START_BATTLE_INFO, ask::TOWER_READY_FINISH, GameMode::tower},
    {STONE_START_BATTLE, ask::STONE_READY_FINISH, GameMode::stone},
    {STORY_START_BATTLE_INFO, ask::STORY_READY_FINISH, GameMode::story},
    {PVE_START_BATTLE_INFO, ask::PVE_READY_FINISH, GameMode::pve},
    {SINGLE_PROLOGUE_START_BATTLE_INFO, ask::SINGLE_PROLOGUE_READY_FINISH, GameMode::single_prologue},
    {JSKP_START_BATTLE_INFO, ask::JSKP_READY_FINISH, GameMode::jskp},
    {REPLAY_START_BATTLE_INFO, ask::REPLAY_READY_FINISH, GameMode::gve_replay},
    {REPLAY_ENDLESS_START_BATTLE, ask::REPLAY_ENDLESS_READY_FINISH, GameMode::endless_replay},

    {START_BATTLE_INFO, ask::TRAIN_READY_FINISH, GameMode::train, {}, DEFINE::TRAIN_ROOM_ID},
    {START_BATTLE_INFO, ask::TRAIN_READY_FINISH, GameMode::tutorial, {}, DEFINE::BASE_ROOM_ID},
    {START_BATTLE_INFO, ask::TRAIN_READY_FINISH, GameMode::tutorial, {}, DEFINE::GVETUTORIAL_ROOM_ID},
    {START_BATTLE_INFO, ask::READY_FINISH, GameMode::gve, alone},
    {ENDLESS_START_BATTLE_INFO,
     ask::TRAIN_ENDLESS_READY_FINISH,
     GameMode::endless_train,
     {},
     DEFINE::TRAIN_ROOM_ID},
    {ENDLESS_START_BATTLE_INFO, ask::ENDLESS_READY_FINISH, GameMode::endless, alone},
    {MGVE_START_BATTLE_INFO, ask::MGVE_READY_FINISH, GameMode::mgve, alone},
    {BSYZ_START_BATTLE_INFO, ask::BSYZ_READY_FINISH, GameMode::bsyz_train, {}, DEFINE::TRAIN_ROOM_ID},
    {WIN_OR_DIE_START_BATTLE, ask::WIN_OR_DIE_READY_FINISH_DATA, GameMode::bsyz, BattleServer::ItsOwn},
};

// Some of these messages carry a record only when they come from this machine.
void Start(const S2C_MessageVO& message) {
    if (!message.data.Is<S2C_StartBattleInfo>()) return;
    const auto& info = message.GetData<S2C_StartBattleInfo>();
    const auto row = std::find_if(std::begin(starts), std::end(starts), [&](const BattleStartRow& row) {
        return row.start == message.type && (row.room_id == 0 || row.room_id == info.battle_room_id);
    });
    if (row != std::end(starts)) BattleEntry::Instance().Start(*row, info);
}

// Two sides: where they fight comes from what the server has drawn.
void StartDuel(const S2C_PVPStartBattleInfo& info) {
    const int32_t room = info.battle_room_id;
    constexpr int32_t angels_event = 4, large_field_event = 6;
    constexpr int32_t angels_level = 20, level_of_teams = 21, large_field = 22;
    const auto mode = static_cast<GameMode>(info.mode);
    const int32_t event = RandomEventOf(mode, info.random_seed);
    const bool has_teams = mode == GameMode::pvp_nvn || mode == GameMode::pvp_fair;
    const bool is_training =
        room == DEFINE::PVPTUTORIAL_ROOM_ID || room == DEFINE::BASE_ROOM_ID || room == DEFINE::TRAIN_ROOM_ID;

    BattleStartRow row{.ask_ready = ask::PVP_READY_FINISH, .mode = mode, .server = BattleServer::ItsOwn};
    int32_t level = has_teams                    ? level_of_teams
                    : event == large_field_event ? large_field
                                                 : PVPLevelCampaignConfigManager::Instance().GetBattleLevel(
                                                       info.glow_index, info.pvp_battle_type);
    if (event == angels_event) {
        row.mode = GameMode::angle_and_demon;
        level = angels_level;
    } else if (is_training) {
        row = {.ask_ready = ask::TRAIN_PVP_READY_FINISH, .mode = GameMode::pvp_train};
    } else if (mode == GameMode::wpvp) {
        row.ask_ready = ask::WPVP_READY_FINISH;
    }
    BattleUserDBManager::Instance().userDB.pvp_random_event_id = event;
    BattleEntry::Instance().Start(row, {.battle_room_id = room,
                                        .ip_address = info.ip_address,
                                        .port = info.port,
                                        .battle_level = std::max(level, 1)});
}

// The next level of a story stands on the field of the last one.
template <class Record>
void LoadLandscape(const Record& record) {
    if (BattleReadyManager::Instance().story_battle_is_continue) return;
    tolvi::OrderedMap<int32_t, int32_t> map_skins;
    const auto add = [&](const auto& player) {
        if constexpr (requires { player.map_skin; }) map_skins[player.session_id] = player.map_skin.id;
    };
    if constexpr (requires { record.players; }) {
        for (const auto& entry : record.players) {
            if constexpr (requires { entry.player; }) {
                add(entry.player);
            } else {
                add(entry);
            }
        }
    }
    SubScenes::Instance().LoadSubScene(map_skins);
}

// Heroes whose skills are taught in their first battle with others.
bool HasHeroTutorial() {
    return BattleUserDBManager::Instance().userDB.current_game_mode == GameMode::gve &&
           !TutorialDBManager::Instance().IsFinish(TutorialType::HERO_TUTORIAL) &&
           TutorialBaseConfigManager::Instance().GetHeroAttr().Count() > 0;
}

template <class Record>
void EnterBattle(const Record& record) {
    BattleUserDBManager::Instance().is_has_hero_tutorial = HasHeroTutorial();
    LoadLandscape(record);
    BattleEntry::Instance().Enter(record.season_heroes);
}
template <class Record, void (*ready)(const Record& record, int32_t own_session_id)>
void TakeReady(const Record& record) {
    ready(record, Store<UserCurrentDBVO>().session_id);
    EnterBattle(record);
}
// Servers pack what this machine tells as it is.
template <class Record, void (*ready)(const Record& record, int32_t own_session_id)>
void Ready(const S2C_MessageVO& message) {
    if (!BattleEntry::Instance().IsWaitingForPlayers()) return;
    if (message.data.Is<Record>()) {
        TakeReady<Record, ready>(message.GetData<Record>());
    } else if (message.data.Is<S2C_GzipCompressedData>()) {
        TakeReady<Record, ready>(
            SocketUtils::ReadClassDataByGzip<Record>(message.GetData<S2C_GzipCompressedData>()));
    }
}

// A battle of before, as its first player saw it. Its frames come one by one, like those of a new one.
template <class Record, void (*ready)(const Record& record, int32_t own_session_id)>
void ReadyReplay(const S2C_MessageVO& message) {
    if (!BattleEntry::Instance().IsWaitingForPlayers() || !message.data.Is<Record>()) return;
    Record record = message.GetData<Record>();
    record.all_frame.clear();
    record.current_frame = 0;
    ready(record, record.players.empty() ? 0 : record.players[0].player.session_id);
    EnterBattle(record);
}

void TakeFrame(const D2D_SyncFrameAction& frame) {
    BattleSyncFrameManager::Instance().AddBattleFrame(frame);
}

// ---- without the screens that lead to them

void TakeFloor(const S2C_TowerEnterBattleNode& floor, int32_t level) {
    NextBattle();
    BattleReadyManager& ready = BattleReadyManager::Instance();
    ready.tower_battle_info = floor;
    ready.season_heroes = floor.season_heroes;
    ready.SetStoryBossData(level > 0 ? level : floor.battle_id, floor.random_seed);
}
void StartTower(int32_t level) {
    Preparation& next = NextBattle();
    next.Listen(TOWER_GET_BATTLE_INFO, [level](const S2C_TowerEnterBattleNode& floor) {
        TakeFloor(floor, level);
        StartLocalBattle(ask::TOWER_START_BATTLE);
    });
    next.Ask(ask::TOWER_GET_BATTLE_INFO);
}
void StartStone(int32_t level) {
    const int32_t hero = BattleReadyManager::Instance().stone_hero_id;
    Preparation& next = NextBattle();
    next.Listen(STONE_STORY_BATTLE_INFO, [level](const S2C_TowerEnterBattleNode& floor) {
        TakeFloor(floor, level);
        StartLocalBattle(ask::STONE_START_BATTLE);
    });
    next.Ask(ask::STONE_STORY_BATTLE_INFO, {.int_value = hero});
}

// What the player brings along: records that tell of it have some of these fields.
template <class Start>
void TakeHeroes(const Start& start) {
    NextBattle();
    BattleReadyManager& ready = BattleReadyManager::Instance();
    ready.hero_infos = start.hero_infos;
    ready.total_quality = start.total_quality;
    ready.season_heroes = start.season_heroes;
    if constexpr (requires { start.hero_soul_unlock; }) {
        ready.hero_soul_unlock = start.hero_soul_unlock;
        ready.hero_soul_battle_attributes_map = start.hero_soul_battle_attributes_map;
    }
    if constexpr (requires { start.lineup_hero_info_map; }) {
        ready.endless_talent_skill_map = start.endless_talent_skill_map;
        ready.lineup_hero_info_map = start.lineup_hero_info_map;
    }
    if constexpr (requires { start.pet_equip_list; }) {
        ready.pet_equip_list = start.pet_equip_list;
        ready.combine_equip_list = start.combine_equip_list;
    }
}

void StartStory(int32_t level) {
    const StoryDBManager& story = StoryDBManager::Instance();
    BattleReadyManager::Instance().SetStoryBossData(
        level > 0 ? level : std::max(story.GetStorySelectLevel(), 1), story.infos.random_seed);
    Preparation& next = NextBattle();
    next.Listen(STORY_START_MQ_CHECK, [](const S2C_StoryStartMqCheck& start) {
        TakeHeroes(start);
        StartLocalBattle(ask::STORY_START_BATTLE);
    });
    next.Ask(ask::STORY_START_MQ_CHECK);
}

void StartWorldBoss(int32_t level) {
    BattleReadyManager& ready = BattleReadyManager::Instance();
    const auto seed = static_cast<int32_t>(Server::Now() % 99'999 + 1);
    ready.SetWorldBossData(std::max(level, 1), ready.LoadBossDamage(Store<UserCurrentDBVO>().session_id),
                           seed);
    Preparation& next = NextBattle();
    next.Listen(WORLD_BOSS_START_MQ_CHECK, [](const S2C_WorldBossStartMqCheck& start) {
        TakeHeroes(start);
        StartLocalBattle(ask::PVE_START_BATTLE);
    });
    next.Ask(ask::WORLD_BOSS_START_MQ_CHECK);
}

void StartPrologue(int32_t level) {
    if (level == 0) level = Store<CampaignProgress>().GetNextPrologueLevel();
    Preparation& next = NextBattle();
    next.Listen(SINGLE_PROLOGUE_START_MQ_CHECK, [](const S2C_PrologueStartMqCheck& start) {
        TakeHeroes(start);
        BattleReadyManager& ready = BattleReadyManager::Instance();
        ready.SetSinglePrologueBossData(start.prologue_battle_level, start.prologue_random_seed);
        ready.vip_actions = start.vip_list;
        StartLocalBattle(ask::SINGLE_PROLOGUE_START_BATTLE);
    });
    next.Ask(ask::SINGLE_PROLOGUE_START_MQ_CHECK, {.int_value = std::max(level, 1)});
}

// With monsters against cities.
void StartAssault(int32_t level) {
    Preparation& next = NextBattle();
    next.Listen(ZOMBIE_START_MQ_CHECK, [](const S2C_MeZombieStartMqCheck& start) {
        BattleReadyManager::Instance().jskp_battle_info = start;
        NextBattle();
        StartLocalBattle(ask::JSKP_START_BATTLE);
    });
    next.Ask(ask::ZOMBIE_START_MQ_CHECK, {.int_value = std::max(level, 1)});
}

// The modes of rooms: by the same rules and against the same waves, but with nobody else.
template <GameMode mode, int32_t first_level, auto ask_ready>
void StartTraining(int32_t level) {
    Preparation& next = NextBattle();
    next.Listen(SINGLE_PROLOGUE_START_MQ_CHECK, [level](const S2C_PrologueStartMqCheck& start) {
        const int32_t chosen =
            level > 0 ? level : first_level;  // before the question and its answer are forgotten
        TakeHeroes(start);
        BattleReadyManager::Instance().SetStoryBossData(chosen, start.prologue_random_seed);
        LocalServerManager::Instance().Init();
        BattleEntry::Instance().Start({.ask_ready = ask_ready, .mode = mode},
                                      {.battle_room_id = DEFINE::TRAIN_ROOM_ID, .battle_level = chosen});
    });
    next.Ask(ask::SINGLE_PROLOGUE_START_MQ_CHECK, {.int_value = 1});
}

constexpr BattleRow battles[] = {
    {"tower", StartTower},
    {"stone", StartStone},
    {"story", StartStory},
    {"pve", StartWorldBoss},
    {"tutorial", StartTraining<GameMode::tutorial, 1, ask::TRAIN_READY_FINISH>},
    {"gve", StartTraining<GameMode::gve, 3, ask::TRAIN_READY_FINISH>},
    {"mgve", StartTraining<GameMode::mgve, 1, ask::TRAIN_READY_FINISH>},
    {"endless", StartTraining<GameMode::endless, 1, ask::TRAIN_ENDLESS_READY_FINISH>},
    {"bsyz", StartTraining<GameMode::bsyz, 1, ask::BSYZ_READY_FINISH>},
    {"pvp", StartTraining<GameMode::pvp_1v1, 1, ask::TRAIN_PVP_READY_FINISH>},
    {"pvp_team", StartTraining<GameMode::pvp_nvn, 21, ask::TRAIN_PVP_READY_FINISH>},
    {"single_prologue", StartPrologue},
    {"jskp", StartAssault},
};
constexpr Way ways[] = {{"btn_start_battle"}, {"btn_continue"}};

constexpr MessageHandler handlers[] = {
    {TOWER_START_BATTLE_INFO, Start},
    {STONE_START_BATTLE, Start},
    {STORY_START_BATTLE_INFO, Start},
    {PVE_START_BATTLE_INFO, Start},
    {SINGLE_PROLOGUE_START_BATTLE_INFO, Start},
    {JSKP_START_BATTLE_INFO, Start},
    {REPLAY_START_BATTLE_INFO, Start},
    {REPLAY_ENDLESS_START_BATTLE, Start},
    {START_BATTLE_INFO, Start},
    {ENDLESS_START_BATTLE_INFO, Start},
    {MGVE_START_BATTLE_INFO, Start},
    {BSYZ_START_BATTLE_INFO, Start},
    {WIN_OR_DIE_START_BATTLE, Start},
    On<PVP_START_BATTLE_INFO, StartDuel>(),
    On<WPVP_START_BATTLE_INFO, StartDuel>(),
    {TOWER_READY_FINISH, Ready<S2C_TowerReadyFinishData, ReadyTowerBattle>},
    {STONE_READY_FINISH, Ready<S2C_TowerReadyFinishData, ReadyTowerBattle>},
    {STORY_READY_FINISH, Ready<S2C_ReadyFinishData, ReadyRoomBattle>},
    {STORY_CONTINUE_READY_FINISH, Ready<S2C_ReadyFinishData, ReadyRoomBattle>},
    {PVE_READY_FINISH, Ready<S2C_ReadyFinishData, ReadyRoomBattle>},
    {TRAIN_READY_FINISH, Ready<S2C_ReadyFinishData, ReadyRoomBattle>},
    {TRAIN_ENDLESS_READY_FINISH, Ready<S2C_EndlessGVEReadyFinishData, ReadyEndlessBattle>},
    {BSYZ_READY_FINISH, Ready<S2C_WinOrDieReadyFinishData, ReadyBsyzBattle>},
    {TRAIN_PVP_READY_FINISH, Ready<S2C_PVPReadyFinishData, ReadyPvpBattle>},
    {SINGLE_PROLOGUE_READY_FINISH, Ready<S2C_ReadyFinishData, ReadyRoomBattle>},
    {JSKP_READY_FINISH, Ready<S2C_ZombieReadyFinishData, ReadyJskpBattle>},
    {REPLAY_READY_FINISH, ReadyReplay<S2C_ReadyFinishData, ReadyRoomBattle>},
    {REPLAY_ENDLESS_READY_FINISH, ReadyReplay<S2C_EndlessGVEReadyFinishData, ReadyEndlessBattle>},
    {READY_FINISH, Ready<S2C_ReadyFinishData, ReadyRoomBattle>},
    {ENDLESS_READY_FINISH, Ready<S2C_EndlessGVEReadyFinishData, ReadyEndlessBattle>},
    {MGVE_READY_FINISH, Ready<S2C_ReadyFinishData, ReadyRoomBattle>},
    {WIN_OR_DIE_READY_FINISH_DATA, Ready<S2C_WinOrDieReadyFinishData, ReadyBsyzBattle>},
    {PVP_READY_FINISH, Ready<S2C_PVPReadyFinishData, ReadyPvpBattle>},
    {WPVP_READY_FINISH_DATA, Ready<S2C_PVPReadyFinishData, ReadyPvpBattle>},
    On<SYNC_PLAYER_ACTION, TakeFrame>(),
};
constexpr CanvasRow canvases[] = {SceneCanvas<BattleCanvasUI>("battle")};
constexpr StateRow states[] = {GameState<GameStatePlaying>("GAME_STATE_PLAYING")};

}  // namespace

namespace features {
extern const Feature battles{
    .canvases = canvases, .states = states, .handlers = handlers, .battles = game::battles, .ways = ways};
}

}  // namespace game
