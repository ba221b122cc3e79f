#include "tests/battle/level_trial.h"

#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
#include <memory>
#include <sstream>
#include <utility>

#include "base/storage/json_manager.h"
#include "battle/commands/quitting_commands.h"
#include "battle/local_server/raid_ready.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "battle/raid/raid_message.h"
#include "battle/recordings/battle_replay.h"
#include "battle/recordings/unit_places.h"
#include "battle/robots/robot_players.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/lookup.h"
#include "config/records/maps.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {

S2C_RoomPlayerState LevelTrial::Player(int32_t session_id) const {
    S2C_RoomPlayerState player{.session_id = session_id, .is_blue_team = true};
    player.skill_info.id = -1;
    for (const int32_t hero : heroes)
        player.gve_hero_list[hero] = {.id = hero, .level = hero_level, .quality = hero_quality};
    for (const int32_t talent : talents) player.endless_talent_skill_map[talent] = 1;
    return player;
}

std::vector<S2C_RoomPlayerState> LevelTrial::TeamMates() const {
    std::vector<S2C_RoomPlayerState> mates;
    const size_t seats = robots.size() + 1;
    for (const int32_t level : robots) {
        const auto seat = static_cast<int32_t>(mates.size()) + 1;
        if (mode == GameMode::raid) {
            const int32_t session_id = first_companion + seat;
            mates.push_back(GveRobotPlayer(session_id, RaidRobotLevel(session_id)));
            continue;
        }
        if (!IsMode(mode, ModeFamily::versus)) {
            mates.push_back(GveRobotPlayer(-seat, level, battle_level));
            continue;
        }
        S2C_RoomPlayerState& robot = mates.emplace_back();
        robot.session_id = first_companion + seat;
        robot.is_blue_team = static_cast<size_t>(seat) < seats / 2;
        robot.robot_level = level;
        robot.skill_info.id = -1;
        for (const int32_t hero : heroes) robot.gve_hero_list[hero].id = hero;
    }
    if (mode == GameMode::tutorial) {
        S2C_RoomPlayerState& companion = mates.emplace_back();
        companion.session_id = first_companion;
        companion.is_blue_team = true;
        companion.skill_info.id = -1;
        for (const int32_t hero : heroes) companion.gve_hero_list[hero].id = hero;
    }
    return mates;
}

std::vector<int32_t> LevelTrial::SeasonHeroes() const {
    std::vector<int32_t> all = heroes;
    for (const S2C_RoomPlayerState& mate : TeamMates()) {
        for (const int32_t hero : mate.gve_hero_list.Keys()) {
            if (!Has(all, hero)) all.push_back(hero);
        }
    }
    return all;
}

LevelTrial::Result LevelTrial::Play(const ScriptedPlayer::Style& style, int32_t seed) const {
    constexpr int32_t longest = 30 * 60 * 15;  // frames
    LoadSampleTables();
    const BattleConfigVO& level = *FindModeRow(mode)->tables().GetBattleConfigVO(battle_level);
    const auto file = [](std::string_view folder, std::string_view name) {
        return SampleContent().Resource(engine::Concat(folder, '/', name, ".bytes"));
    };
    TestBattle::Options options{
        .mode = mode,
        .battle_level = battle_level,
        .seed = seed,
        .map = std::make_shared<const BattleMap>(TableOf<MapDataConfigVO>(file("map", level.map_key))),
        .spawns = TableOf<BattleSpawnsConfigVO>(file("battle_spawns", level.spawns_path)),
        .season_heroes = SeasonHeroes(),
        .monsters = monsters};
    for (const std::string& id : options.spawns.enemys.Keys()) {
        EnemyVO enemy = *options.spawns.enemys.Find(id);
        enemy.hp = enemy.hp * health / 100;
        options.spawns.enemys.Add(id) = enemy;
    }
    options.players = players;
    options.team_mates = TeamMates();
    const S2C_RoomPlayerState own = Player(1);
    options.room_player.gve_hero_list = own.gve_hero_list;
    options.room_player.endless_talent_skill_map = own.endless_talent_skill_map;

    bool is_over = false;
    Result result;
    std::vector<ScriptedPlayer> all;
    for (int32_t session_id = 1; session_id <= players; ++session_id) {
        const auto first = pads.begin() + static_cast<std::ptrdiff_t>(own_pads) * (session_id - 1);
        const auto end = own_pads == 0 ? pads.end() : first + static_cast<std::ptrdiff_t>(own_pads);
        all.emplace_back(style, seed + session_id - 1, std::vector(first, end), session_id);
    }
    TestBattle battle(options);
    battle.Do([&] {
        FindModeRow(mode)->hear_end([&](const Verdict& verdict) {
            is_over = true;
            result.won = verdict.result != ExitGameType::Lose;  // a lesson ends when the player leaves
            result.wave = verdict.wave;
        });
    });
    int32_t lost_at = 0;  // frame
    while (!is_over && battle.Frame() < longest) {
        const int32_t keeps_place = (mode == GameMode::mgve ? 1 : 2) * 60 * 30;  // frames
        if (lost_at == 0 && loses_last && battle.Do(loses_last)) lost_at = battle.Frame();
        if (lost_at > 0 && battle.Frame() == lost_at + keeps_place)
            battle.Command(battle.Frame() + 1, players, command::quit_game());
        for (int32_t session_id = 1; session_id <= players - (lost_at > 0 ? 1 : 0); ++session_id) {
            ScriptedPlayer& player = all[static_cast<size_t>(session_id - 1)];
            D2D_PlayerActionsVO action{.session_id = session_id};
            action.cmds = battle.Do([&] { return player.Next(battle.Frame() / 30.0); });
            if (action.cmds.args.empty()) continue;
            battle.Command(battle.Frame() + 1, session_id, action.cmds);
            battle.Do([&] { UnitPlaces::FromIds(action); });
            std::vector<int32_t>& sent = result.commands.emplace_back(std::move(action.cmds.args));
            sent.insert(sent.begin(), {battle.Frame() + 1, session_id});
        }
        for (int32_t left = 15; left > 0; --left) {
            battle.Play(1);
            if (mode != GameMode::raid) continue;
            // What the room tells all others; there are none.
            for (const D2D_CommondVO& told : battle.Net().NewCommands()) {
                battle.Command(battle.Frame() + 1, 1, told);
                if (told.args.size() < 2 ||
                    told.args[1] == static_cast<int32_t>(SyncMeaasgeType::Player_Damage))
                    continue;
                // In a recording it's somebody else's copy: the client says the same again.
                std::vector<int32_t>& sent = result.commands.emplace_back(told.args);
                sent.insert(sent.begin(), {battle.Frame() + 1, first_companion + 1});
            }
        }
        if (watch && !battle.Do(watch)) break;
    }
    EXPECT_TRUE(is_over || watch);
    result.seconds = battle.Frame() / 30;
    for (const ScriptedPlayer& player : all) {
        result.merges += player.merges;
        result.idle_seconds += player.idle_seconds;
    }
    return result;
}

namespace {

std::string RaidStart(const LevelTrial& level, const std::vector<S2C_RoomPlayerState>& players,
                      int32_t seed) {
    const RaidRoom raid = TestBattle::Options().raid;
    S2C_RaidReadyFinish start{.random_seed = seed,
                              .phase = raid.phase,
                              .season_heroes = level.SeasonHeroes(),
                              .room_states = raid.room_states,
                              .level = raid.level,
                              .difficulty = raid.difficulty};
    for (const S2C_RoomPlayerState& player : players) {
        start.players.push_back(RaiderOf(player));
        start.sites.push_back(player.session_id);
    }
    return tolvi::JsonManager::JsonVoToString(start);
}

// Of all other modes.
std::string RoomStart(const LevelTrial& level, const std::vector<S2C_RoomPlayerState>& players,
                      int32_t seed) {
    const bool is_siege = IsMode(level.mode, ModeFamily::bsyz);
    const bool is_assault = IsMode(level.mode, ModeFamily::jskp);
    const bool is_in_room = !is_siege && !is_assault;
    std::vector<int32_t> sites;
    for (const S2C_RoomPlayerState& player : players) sites.push_back(player.session_id);

    std::ostringstream text;
    text << "{\n        \"" << (IsMode(level.mode, ModeFamily::endless) ? "random_seed" : "reandom_seed")
         << "\": " << seed << ", \"battle_level\": " << level.battle_level
         << (is_siege ? "" : ", \"gacha_num\": 4")
         << ", \"sites\": " << tolvi::JsonManager::JsonVoToString(sites) << ",\n"
         << "        \"season_heroes\": " << tolvi::JsonManager::JsonVoToString(level.SeasonHeroes())
         << ",\n        " << (is_assault ? "\"player\": " : "\"players\": [");
    std::string_view comma;
    for (const S2C_RoomPlayerState& player : players) {
        text << comma << (is_in_room ? "{\"player\": {\n" : "{\n")
             << "            \"session_id\": " << player.session_id << ',';
        if (player.robot_level != 0) text << " \"robot_level\": " << player.robot_level << ',';
        const std::string_view side = player.is_blue_team ? "true" : "false";
        text << (is_siege ? "\n"
                          : engine::Concat(" \"is_blue_team\": ", side, ", \"skill_info\": {\"id\": -1},\n"))
             << "            \"gve_hero_list\": {";
        comma = "";
        for (const int32_t id : player.gve_hero_list.Keys()) {
            const S2C_BattleHeroInfo& hero = player.gve_hero_list.At(id);
            text << comma << '"' << id << "\": {\"id\": " << id;
            if (hero.level != 0) text << ", \"level\": " << hero.level;
            if (hero.quality != 0) text << ", \"quality\": " << hero.quality;
            text << '}';
            comma = ", ";
        }
        text << '}';
        if (!player.endless_talent_skill_map.Empty()) {
            text << ",\n            \"endless_talent_skill_map\": "
                 << tolvi::JsonManager::JsonVoToString(player.endless_talent_skill_map);
        }
        if (is_assault) text << ", \"monster\": " << tolvi::JsonManager::JsonVoToString(level.monsters);
        text << "\n        " << (is_in_room ? "}}" : "}");
    }
    text << (is_assault ? "" : "]") << "\n    }";
    return text.str();
}

}  // namespace

std::string RecordingOf(const LevelTrial& level, std::string_view about, const LevelTrial::Result& result,
                        int32_t seed) {
    constexpr int32_t after_the_end = 300;  // frames
    std::vector<S2C_RoomPlayerState> players = level.TeamMates();
    for (int32_t session_id = level.players; session_id > 0; --session_id)
        players.insert(players.begin(), level.Player(session_id));

    std::ostringstream text;
    text << "{\n    \"about\": \"" << about << "\",\n    \"mode\": " << static_cast<int32_t>(level.mode)
         << ",\n    \"start\": "
         << (level.mode == GameMode::raid ? RaidStart(level, players, seed) : RoomStart(level, players, seed))
         << ",\n    \"frames\": " << result.seconds * 30 + after_the_end << ",\n    \"commands\": [";
    std::string_view comma = "\n        ";
    for (const std::vector<int32_t>& command : result.commands) {
        text << comma << tolvi::JsonManager::JsonVoToString(command);
        comma = ",\n        ";
    }
    text << "\n    ],\n    \"expected\": {}\n}\n";
    const engine::WorldScope world(std::make_shared<engine::World>());
    const BattleOutcome outcome = Replay(RecordedBattle::Read(text.str()), [](std::string_view path) {
        return SampleContent().Resource(path);
    });
    return RecordedBattle::WithOutcome(text.str(), outcome);
}

void ExpectPlayers(const LevelTrial& level, const std::vector<ExpectedPlayer>& players,
                   int32_t longest_seconds, int32_t battles) {
    const engine::LogCapture log;
    const char* recordings = std::getenv("RECORD_BATTLES");
    for (const ExpectedPlayer& player : players) {
        int32_t wins = 0, seconds = 0, waves = 0;
        for (int32_t seed = 1; seed <= battles; ++seed) {
            const LevelTrial::Result result = level.Play(player.style, seed);
            wins += result.won ? 1 : 0;
            seconds += result.seconds;
            waves += result.wave;
            if (!recordings || seed > 1) continue;
            engine::WriteTextFile(engine::Concat(recordings, '/', player.who, ".json"),
                                  RecordingOf(level, player.who, result, seed));
        }
        const std::string how = engine::Concat(player.who, ": ", wins, " wins, ends after ",
                                               seconds / battles, " s in wave ", waves / battles);
        if (recordings) std::puts(how.c_str());
        EXPECT_GE(wins, player.least_wins) << how;
        EXPECT_LE(wins, player.most_wins) << how;
        EXPECT_LT(seconds / battles, longest_seconds) << how;
    }
    for (const auto& line : log.Lines()) {
        if (line.level != engine::LogLevel::Error) continue;
        ADD_FAILURE() << line.message;
        break;
    }
}

}  // namespace game
