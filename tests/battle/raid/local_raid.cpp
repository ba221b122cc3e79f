#include "tests/battle/raid/local_raid.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <memory>
#include <optional>
#include <sstream>

#include "base/storage/json_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/local_server/raid_ready.h"
#include "battle/local_server/raid_rooms.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/recordings/battle_replay.h"
#include "battle/recordings/unit_places.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/text.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "tests/battle/raid/test_raid.h"
#include "tools/pack_content/sample_content.h"

namespace game {

namespace {

constexpr int32_t own = 1;  // session id

engine::Bytes FileOf(std::string_view path) {
    return SampleContent().Resource(path);
}

PreparedBattle Prepare(const LocalRaid& raid, int32_t seed) {
    const TestRaid::Options options{.level = raid.level, .phase = raid.phase, .difficulty = raid.difficulty};
    const TestBattle::Options first = TestRaid::RoomOf(options, 0);
    PreparedBattle battle{.session_id = own,
                          .battle_level = first.battle_level,
                          .random_seed = seed,
                          .season_heroes = raid.heroes,
                          .raid = {.phase = raid.phase, .level = raid.level, .difficulty = raid.difficulty}};
    for (const int32_t hero : raid.heroes) battle.hero_infos[hero].id = hero;
    for (int32_t room = 1; room < first.raid.RoomCount(); ++room) {
        const TestBattle::Options other = TestRaid::RoomOf(options, room);
        battle.raid_files[other.battle_level] = {std::make_shared<const BattleSpawnsConfigVO>(other.spawns),
                                                 other.map};
    }
    return battle;
}

// Of other rooms, and so often that nobody would want to keep it: only screens look at it.
bool IsMereReport(const D2D_PlayerActionsVO& action) {
    switch (static_cast<SyncMeaasgeType>(action.cmds.args[1])) {
        case SyncMeaasgeType::Player_Damage:
            return true;
        case SyncMeaasgeType::Update_CannonReadyBossHP:
        case SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP:
            return action.session_id != own;
        default:
            return false;
    }
}

// What players say themselves: it matters who.
bool IsOfPlayer(const D2D_PlayerActionsVO& action) {
    switch (static_cast<SyncMeaasgeType>(action.cmds.args[1])) {
        case SyncMeaasgeType::Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting:
        case SyncMeaasgeType::Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy:
        case SyncMeaasgeType::Treasure_Map_Submit_Fragment:
            return true;
        default:
            return false;
    }
}

// What the client says to all rooms, it says again when the battle is fought again: in a recording it's
// somebody else's copy.
std::vector<int32_t> Recorded(int32_t frame, D2D_PlayerActionsVO action) {
    UnitPlaces::FromIds(action);
    constexpr auto to_all = static_cast<int32_t>(FrameSyncActionType::sync_message);
    const std::vector<int32_t>& args = action.cmds.args;
    const bool is_to_all = args.size() > 1 && args[0] == to_all;
    if (is_to_all && IsMereReport(action)) return {};
    const bool is_copy = is_to_all && action.session_id == own && !IsOfPlayer(action);
    std::vector<int32_t> command = {frame, is_copy ? first_companion + 1 : action.session_id};
    command.insert(command.end(), args.begin(), args.end());
    return command;
}

}  // namespace

LocalRaid::Result LocalRaid::Play(int32_t seed) const {
    constexpr int32_t longest = 10 * 60 * BATTLE_DEFINE::FRAME_RATE;
    const engine::WorldScope world(std::make_shared<engine::World>());
    const PreparedBattle prepared = Prepare(*this, seed);
    const RecordedBattle fresh{
        .mode = static_cast<int32_t>(GameMode::raid), .start = RaidReadyOf(prepared, 0), .frames = longest};
    std::optional<bool> is_won;
    const auto hear = engine::Callback<void(const C2S_RaidBattleResult&)>(
        [&](const C2S_RaidBattleResult& result) { is_won = result.is_win; });
    RaidRooms others(prepared);
    std::vector<std::vector<int32_t>> commands;
    const auto join = [&](D2D_SyncFrameAction& frame) {
        others.Play();
        others.Exchange(frame);
        for (const D2D_PlayerActionsVO& action : frame.actions) {
            std::vector<int32_t> command = Recorded(frame.frame_index, action);
            if (!command.empty()) commands.push_back(std::move(command));
        }
    };
    const std::unique_ptr<ReplayRun> run =
        ReplayRun::Begin(fresh, FileOf, {.shows_effects = false, .joined = join});
    EVENT_DEFINE::RAID_BATTLE_RESULT.Listen(hear);

    ScriptedPlayer player(style, seed, pads, own);
    const RaidPhase& rules = FindRaidPhase(level, phase);
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    while (!is_won && run->Step()) {
        const int32_t frame = TimeUtils::GetCurrentTimeIndex();
        if (frame % 15 == 0) {
            D2D_CommondVO command = player.Next(frame / static_cast<double>(BATTLE_DEFINE::FRAME_RATE));
            if (!command.args.empty()) battle.SendPlayerAction(std::move(command));
        }
        if (!answers || !rules.answer || frame % BATTLE_DEFINE::FRAME_RATE != 0) continue;
        RaidRobots me(0, frame, {own});
        rules.answer(me);
        for (D2D_PlayerActionsVO& action : me.TakeActions()) battle.SendPlayerAction(std::move(action.cmds));
    }
    EVENT_DEFINE::RAID_BATTLE_RESULT.Ignore(hear);
    EXPECT_TRUE(is_won) << "it doesn't end";

    Result result{.won = is_won.value_or(false),
                  .seconds = TimeUtils::GetCurrentTimeIndex() / BATTLE_DEFINE::FRAME_RATE};
    if (const char* folder = std::getenv("RECORD_BATTLES")) {
        std::ostringstream list;
        std::string_view comma = "\n        ";
        for (const std::vector<int32_t>& command : commands) {
            list << comma << tolvi::JsonManager::JsonVoToString(command);
            comma = ",\n        ";
        }
        constexpr int32_t after_the_end = 30;  // frames
        const std::string how = result.won ? "won" : "lost";
        const std::string text = engine::Concat(
            "{\n    \"about\": \"Phase ", level, '.', phase, " of a raid, ", how,
            " in all rooms.\",\n    \"mode\": ", fresh.mode,
            ",\n    \"start\": ", tolvi::JsonManager::JsonVoToString(fresh.start.Get<S2C_RaidReadyFinish>()),
            ",\n    \"frames\": ", TimeUtils::GetCurrentTimeIndex() + after_the_end, ",\n    \"commands\": [",
            list.str(), "\n    ],\n    \"expected\": {}\n}\n");
        const engine::WorldScope again(std::make_shared<engine::World>());
        engine::WriteTextFile(engine::Concat(folder, "/raid_", level, '_', phase, '_', how, ".json"),
                              RecordedBattle::WithOutcome(text, Replay(RecordedBattle::Read(text), FileOf)));
    }
    return result;
}

}  // namespace game
