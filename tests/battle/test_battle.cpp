#include "tests/battle/test_battle.h"

#include <algorithm>
#include <future>
#include <sstream>
#include <string>

#include "base/async_action_manager.h"
#include "base/fake_random.h"
#include "base/game_event_manager.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "base/serialization/byte_buf.h"
#include "base/utils.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/soldier_system.h"
#include "battle/local_server/raid_ready.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/ready_battle.h"
#include "battle/players/jskp_players.h"
#include "battle/players/raid_players.h"
#include "battle/players/tower_players.h"
#include "engine/core/deferred_free.h"
#include "net/messages/battle.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/allocations.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;

void TestNet::SendSupplement(const S2C_FrameSupplement& frames) const {
    tolvi::ByteBuf bytes(frames.bit_length());
    frames.write(bytes);
    S2C_MessageVO message;
    message.type = S2C_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT;
    message.data = S2C_GzipCompressedData{.length = frames.bit_length(),
                                          .data = tolvi::Utils::ByteArrayToGZip(bytes.GetRaw())};
    handler_(message);
}

int TestNet::Count(int32_t type) const {
    return static_cast<int>(
        std::count_if(sent.begin(), sent.end(), [&](const Sent& one) { return one.type == type; }));
}

std::vector<D2D_CommondVO> TestNet::NewCommands() {
    std::vector<D2D_CommondVO> commands;
    for (; taken_ < sent.size(); ++taken_) {
        if (sent[taken_].type != C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION) continue;
        commands.push_back(sent[taken_].data.Get<C2S_SyncAction>().action.cmds);
    }
    return commands;
}

std::shared_ptr<const BattleMap> TestBattle::SampleMap() {
    static const auto map = [] {
        BattleMap made;
        for (int32_t pad = 0; pad < 2; ++pad) {
            DiTaiConfigVO& row = made.pads.Add();
            row.index = pad;
            row.is_blue_team = true;
            row.pos_x = 3 + 2 * pad;
            row.pos_z = 1;
            row.neighbour = {1 - pad};
        }
        for (int seat = 0; seat < 4; ++seat) {
            DoorGroupData& group = made.door_group.Add();
            MakeEnemyDoorData& door = group.doors.Add();
            door.level_name = "m1";
            door.oncePath_name = "p0";
            door.forward_x = 1;
            group.shadow_door.Create() = door;
        }
        constexpr int32_t straight = 1000, side = 100;
        std::vector<FixedVec3> table = {{2, straight, 2}, {2 + straight, 4 * side, 2}};
        const Fixed step = Fixed::Of("0.01");
        for (int32_t i = 0; i < straight; ++i) table.push_back({step * i, 0, 0});
        const FixedVec3 directions[] = {{1, 0, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 0, -1}};
        FixedVec3 at{10, 0, 0};
        for (const FixedVec3 direction : directions) {
            for (int32_t i = 0; i < side; ++i, at += direction * step) table.push_back(at);
        }
        made.paths = MapPaths(std::move(table), {{"p0", 0}, {"l0", 1}});
        return std::make_shared<const BattleMap>(std::move(made));
    }();
    return map;
}

S2C_TowerBattlePlayerInfo TestBattle::SamplePlayer(int32_t hp) {
    S2C_TowerBattlePlayerInfo player{.tower_level = 1, .hp = hp};
    for (const int32_t hero : {600100, 600200}) player.battle_array[hero].id = hero;
    return player;
}

S2C_RoomPlayerState TestBattle::SampleRoomPlayer() {
    S2C_RoomPlayerState player{.name = "player", .skill_info = {.id = -1}, .is_blue_team = true};
    for (const int32_t hero : {600100, 600200}) player.gve_hero_list[hero].id = hero;
    return player;
}

BattleSpawnsConfigVO TestBattle::SampleSpawns() {
    BattleSpawnsConfigVO file;
    for (const bool is_boss : {false, true}) {
        const std::string id = is_boss ? "boss" : "e1";
        EnemyVO& enemy = file.enemys.Add(id);
        enemy.id = id;
        enemy.type = is_boss ? EnemyType::FINAL_BOSS_1 : EnemyType::NORMAL;
        enemy.hp = is_boss ? 1000 : 100;
        enemy.move_speed = 100;
        enemy.life_time = -1;
        enemy.pop = 1;
        enemy.attack = is_boss ? 3 : 1;
        enemy.size = 1;
    }
    for (int32_t wave = 1; wave <= 4; ++wave) {
        WaveSVO& spawn = file.spawns.Add();
        spawn.enemy_id = wave == 4 ? "boss" : "e1";
        spawn.wave = std::min(wave, 3);
        spawn.count = wave == 4 ? 1 : 2;
        spawn.interval = 30;
        spawn.door_open_time = -1;
        spawn.door_close_time = -1;
    }
    return file;
}

namespace {

void SetRaid(const TestBattle::Options& options) {
    BattleUserDB& db = BattleUserDBManager::Instance().userDB;
    db.level = options.raid.level;
    db.phase = options.raid.phase;
    db.difficulty = options.raid.difficulty;
    db.room_index = options.raid.room_index;
    db.room_states = options.raid.room_states;
    db.raid_random_seed = options.seed;
    for (int32_t id = 1; id <= options.raid.RoomCount() * options.players; ++id) {
        db.raid_all_players[id].session_id = id;
    }
}

}  // namespace

TestBattle::TestBattle(const Options& options)
    : world_(options.world ? options.world : std::make_shared<engine::World>()),
      has_thread_(options.has_thread) {
    LoadSampleTables();
    const engine::WorldScope scope(world_);
    BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
    const BattleStart start{.game_mode = options.mode,
                            .battle_level = options.battle_level,
                            .random_event = options.random_event,
                            .season_heroes = options.season_heroes,
                            .map = options.map};
    BeginBattle(start);
    BattleConfigManager::Instance().AddConfigData(options.spawns);

    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    if (IsMode(options.mode, ModeFamily::bsyz | ModeFamily::raid)) battle.userDB.hero_shop_num = 3;
    const bool is_raid = IsMode(options.mode, ModeFamily::raid);
    const int32_t first = is_raid ? options.raid.room_index * options.players + 1 : 1;
    const int32_t self = std::max(options.client, first);
    battle.current_session_id = self;
    battle.game_speed = options.game_speed;

    std::vector<S2C_TowerBattlePlayerInfo> players;
    std::vector<S2C_ReadyFinishPlayerState> room_players;
    for (int32_t session_id = first; session_id < first + options.players; ++session_id) {
        battle.userDB.sites.push_back(session_id);
        players.push_back(options.player);
        players.back().session_id = session_id;
        const auto unlike = options.unlike.find(session_id);
        room_players.push_back({unlike == options.unlike.end() ? options.room_player : unlike->second});
        room_players.back().player.session_id = session_id;
        if (IsMode(options.mode, ModeFamily::versus)) {
            room_players.back().player.is_blue_team = session_id % 2 != 0;
        }
    }
    for (const S2C_RoomPlayerState& mate : options.team_mates) {
        battle.userDB.sites.push_back(mate.session_id);
        room_players.push_back({mate});
    }
    if (is_raid) SetRaid(options);
    tolvi::FakeRandom::SetRandomSeed(options.seed);
    tolvi::LazyStateMachineGuidUtils::Clear();
    PlayerInGameManager::CreatInstance(options.mode);
    PlayerInGameManager* manager = PlayerInGameManager::Instance();
    if (auto* towers = dynamic_cast<TowerPlayerInGameManager*>(manager)) {
        towers->InitData(options.battle_level, options.mode, players);
    } else if (auto* cities = dynamic_cast<JSKPPlayerInGameManager*>(manager)) {
        cities->InitData(options.battle_level, options.mode, room_players, options.monsters);
    } else if (auto* rooms = dynamic_cast<RoomPlayerInGameManager*>(manager)) {
        rooms->InitData(options.battle_level, options.mode, room_players);
    } else if (auto* raids = dynamic_cast<RaidPlayerInGameManager*>(manager)) {
        std::vector<S2C_RaidReadyFinishPlayer> raiders;
        for (const S2C_ReadyFinishPlayerState& player : room_players) {
            raiders.push_back(RaiderOf(player.player));
        }
        raids->InitData(options.battle_level, options.mode, raiders);
    }
    frames.Init();
    Script(options.missed_script);
    std::vector<D2D_SyncFrameAction> missed;
    for (int32_t index = 1; index <= options.missed_frames; ++index) {
        missed.push_back(FrameWithCommands(index));
    }
    frames.AddChaseFrame(std::move(missed), options.missed_frames);

    logic_ = GameStateLogicInstance::Make(options.mode);
    logic_->Enter();
    frames.InitData(
        options.client == 0, net_, self, logic_->Calls(start),
        has_thread_ ? BattleSyncFrameManager::Runs::OnItsThread : BattleSyncFrameManager::Runs::ByHand);
    while (frames.IsChaseFrame()) {
        if (!has_thread_) frames.ProgressFrame(now_);
        frames.MainThreadSync();
    }
}

// What the battle has handed over.
void TestBattle::RunMainThread() {
    tolvi::AsyncActionManager::Instance().MainThreadUpdate();
    tolvi::GameEventManager::Instance().MainThreadUpdate();
}

TestBattle::~TestBattle() {
    Stop();
}

int32_t TestBattle::MakeEnemy(std::string_view id) {
    return Do([&] {
        EnemySpawn spawn;
        spawn.config = BattleConfigManager::Instance().GetEnemyDataByID(id);
        spawn.owner_session_id = 1;
        spawn.forward = {1, 0, 0};
        spawn.once_path_id = "p0";
        return SoldierSystem::Of(BattleConfigManager::Instance().game_mode())->MakeOfWave(spawn);
    });
}

void TestBattle::Script(std::string_view lines) {
    std::istringstream text{std::string(lines)};
    for (std::string line; std::getline(text, line);) {
        std::istringstream numbers(line);
        int32_t frame = 0, session_id = 0;
        if (!(numbers >> frame >> session_id)) continue;
        std::vector<int32_t> args;
        for (int32_t number = 0; numbers >> number;) args.push_back(number);
        Command(frame, session_id, {std::move(args)});
    }
}

void TestBattle::Command(int32_t frame, int32_t session_id, D2D_CommondVO command) {
    commands_.push_back(
        {.frame_index = frame, .actions = {{.session_id = session_id, .cmds = std::move(command)}}});
}

D2D_SyncFrameAction TestBattle::FrameWithCommands(int32_t index) const {
    D2D_SyncFrameAction frame{.frame_index = index};
    for (const D2D_SyncFrameAction& command : commands_) {
        if (command.frame_index == index) frame.actions.push_back(command.actions[0]);
    }
    return frame;
}

void TestBattle::Play(int32_t frames, const std::function<void()>& draw_screens) {
    Do([&] {
        BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
        const int32_t end = TimeUtils::GetCurrentTimeIndex() + frames;
        for (int32_t index = end - frames + 1; index <= end; ++index) {
            battle.AddBattleFrame(FrameWithCommands(index));
            do {
                if (!has_thread_) battle.ProgressFrame(now_ += 33);
                battle.MainThreadSync();
                RunMainThread();
                if (draw_screens) draw_screens();
                engine::DeferredFree::Rest();
            } while (index == end && TimeUtils::GetCurrentTimeIndex() < end);
        }
    });
}

void TestBattle::Stop() {
    Do([] { BattleSyncFrameManager::Instance().Stop(); });
}

int TestBattle::AllocationsOfATick() {
    return Do([&] {
        TimeUtils::SetCurrentTimeIndex(TimeUtils::GetCurrentTimeIndex() + 1);
        const int before = test::Allocations();
        logic_->BattleThreadFrameUpdate();
        const int allocations = test::Allocations() - before;
        RunMainThread();
        engine::DeferredFree::Rest();
        return allocations;
    });
}

uint64_t TestBattle::Digest() const {
    std::promise<uint64_t> digest;
    Do([&] { RunInBattle([&] { digest.set_value(logic_->Digest()); }); });
    return digest.get_future().get();
}

int32_t TestBattle::Frame() const {
    return Do([] { return TimeUtils::GetCurrentTimeIndex(); });
}

}  // namespace game
