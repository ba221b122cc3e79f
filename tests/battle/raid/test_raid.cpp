/*
 * Builds a raid out of separate battles, one for each room of a phase, and keeps them in step.
 * RoomOf turns the options into the setup of one room by way of the sample tables, and the
 * constructor makes a battle from it for each room. Play then moves all battles by one frame and
 * hands what each room told to all of them for the next frame. Commands from a test take the same
 * way in, also one frame ahead.
 */
#include "tests/battle/raid/test_raid.h"

#include <utility>

#include "battle/commands/raid_choices_commands.h"
#include "battle/raid/raid_events.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "config/records/maps.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {

TestBattle::Options TestRaid::RoomOf(const Options& options, int32_t room_index) {
    // Has to come first, as the lookups below read the tables that it loads.
    LoadSampleTables();
    const RaidPhases* phase =
        RaidConfigManager::Instance().GetRaidPhaseByPhaseId(options.phase, options.level, options.difficulty);
    const RaidPhaseRoom* row = RaidConfigManager::Instance().GetPhaseRoom({.phase = options.phase,
                                                                           .difficulty = options.difficulty,
                                                                           .room_id = room_index,
                                                                           .level = options.level});
    const BattleConfigVO* level =
        row ? RaidBattleConfigManager::Instance().GetBattleConfigVO(row->battle_level) : nullptr;
    // A missing row leaves level null, so this check also covers row, which is dereferenced below.
    if (!phase || !level) engine::Throw(engine::ErrorKind::Format, "there is no such room of a raid");
    const auto file = [](std::string_view folder, std::string_view name) {
        return SampleContent().Resource(engine::Concat(folder, '/', name, ".bytes"));
    };
    constexpr auto started = static_cast<int32_t>(RaidRoomState::STARTED);
    TestBattle::Options battle{
        .mode = GameMode::raid,
        .battle_level = row->battle_level,
        .seed = options.seed,
        .players = options.players,
        .map = std::make_shared<const BattleMap>(TableOf<MapDataConfigVO>(file("map", level->map_key))),
        .spawns = TableOf<BattleSpawnsConfigVO>(file("battle_spawns", level->spawns_path)),
        .season_heroes = options.heroes,
        .raid = {.level = options.level,
                 .phase = options.phase,
                 .difficulty = options.difficulty,
                 .room_index = room_index,
                 .room_states = std::vector<int32_t>(phase->number.size(), started)}};
    // Emptied first, so that the player owns the heroes of the options and none from the defaults.
    battle.room_player.gve_hero_list = {};
    for (const int32_t hero : options.heroes) battle.room_player.gve_hero_list[hero].id = hero;
    return battle;
}

TestRaid::TestRaid(const Options& options) : options_(options) {
    const int32_t rooms = RoomOf(options, 0).raid.RoomCount();
    for (int32_t i = 0; i < rooms; ++i) {
        // Each room has an allocation of its own, so the reference caught by the listener below
        // stays valid while rooms_ grows.
        OneRoom& room = *rooms_.emplace_back(std::make_unique<OneRoom>());
        room.battle = std::make_unique<TestBattle>(RoomOf(options, i));
        room.battle->Do([&] {
            EVENT_DEFINE::RAID_BATTLE_RESULT.Listen(engine::Callback<void(const C2S_RaidBattleResult&)>(
                [&room](const C2S_RaidBattleResult& result) { room.result = result; }));
        });
    }
}

void TestRaid::Command(int32_t session_id, std::vector<int32_t> numbers) {
    // Session ids count from 1 through the rooms: with two players each, 1 and 2 give index 0, and
    // 3 and 4 give index 1.
    OneRoom& room = *rooms_[static_cast<size_t>((session_id - 1) / options_.players)];
    room.battle->Command(Frame() + 1, session_id, {std::move(numbers)});
}

void TestRaid::Say(int32_t session_id, SyncMeaasgeType type, int32_t room_index,
                   std::vector<int32_t> values) {
    const D2D_CommondVO command =
        command::sync_message(static_cast<int32_t>(type), Frame(), room_index, values);
    for (const auto& room : rooms_) room->battle->Command(Frame() + 1, session_id, command);
}

void TestRaid::Tell(int32_t room_index) {
    for (const D2D_CommondVO& command : Room(room_index).Net().NewCommands()) {
        for (int32_t client = 0; client < options_.clients; ++client) {
            // With two players in each room, the first client of room 1 speaks as 1 * 2 + 0 + 1 =
            // 3. With two clients each command reaches every room twice, under the ids 3 and 4.
            const int32_t session_id = room_index * options_.players + client + 1;
            for (const auto& room : rooms_) room->battle->Command(Frame() + 1, session_id, command);
        }
    }
}

void TestRaid::Play(int32_t frames) {
    for (; frames > 0; --frames) {
        // All rooms play before any is heard. Frame() reads only the first room, and it holds for
        // the others once they have played as well.
        for (const auto& room : rooms_) room->battle->Play(1);
        for (int32_t i = 0; i < RoomCount(); ++i) Tell(i);
    }
}

}  // namespace game
