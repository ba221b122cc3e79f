/*
 * Invents battles from a seed and checks that they go the same way under different conditions. The
 * first fight lets players make up commands, writes these into a script and keeps a digest of each
 * manager at regular frames. The same script is then fought again in the ways listed in the table,
 * and the digests are compared with those of the first fight. On a difference, two more battles
 * run side by side to find the frame where it begins. All chance comes from Dice with a known
 * seed, so the seed and the mode are enough to repeat a failure.
 */
#include <cstdlib>
#include <gtest/gtest.h>
#include <map>
#include <string>
#include <vector>

#include "battle/commands/command_tables.h"
#include "battle/commands/quitting_commands.h"
#include "battle/loop/mode_rows.h"
#include "battle/robots/robot_players.h"
#include "battle/robots/scripted_player.h"
#include "battle/units/unit_records.h"
#include "config/constants/battle_define.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/records/maps.h"
#include "engine/core/log.h"
#include "tests/battle/raid/test_raid.h"
#include "tests/battle/random/random_players.h"
#include "tests/battle/random/random_tables.h"
#include "tests/support/table_file.h"

// Players do whatever comes to their minds, and yet every client has to see the same battle.
namespace game {
namespace {

using Code = FrameSyncActionType;

// ---- Where they do it

// All modes whose battles run.
std::vector<GameMode> PlayableModes() {
    // The position in this list matters: the test picks the mode by seed modulo its size, so a new
    // mode changes which battle a seed stands for.
    std::vector<GameMode> modes;
    for (const ModeRows* family : AllModeRows()) {
        for (const ModeRow& row : *family) {
            if (row.battle) modes.push_back(row.mode);
        }
    }
    return modes;
}

BattleSpawnsConfigVO RandomSpawns(Dice& dice, GameMode mode) {
    struct Kind {
        const char* id;
        int32_t type, least_health, most_health, speed;
    };
    // Waves pick from this table by index: 0 to 2 are the usual enemies, 3 to 6 come as a single
    // extra one. A new row in between would shift these ranges. The rest is there to be found by
    // its id.
    static constexpr Kind kinds[] = {{"walker", EnemyType::NORMAL, 60, 300, 90},
                                     {"runner", EnemyType::NORMAL, 40, 200, 200},
                                     {"stranger", EnemyType::RANDOM_BOSS, 1, 1, 0},
                                     {"wave boss", EnemyType::WAVE_BOSS, 300, 900, 50},
                                     {"gold boss", EnemyType::GOLD_BOSS, 300, 900, 50},
                                     {"in a hurry", EnemyType::LIMITED_TIME_BOSS, 300, 900, 50},
                                     {"stone bearer", EnemyType::ALCHEMY_EQUIP_BOSS, 100, 500, 70},
                                     {"last", EnemyType::FINAL_BOSS_1, 900, 4000, 45},
                                     {"target", EnemyType::FINAL_DAMAGE_ENEMY, 900, 9000, 45},
                                     {"gold_1", EnemyType::GOLD_ENEMY, 50, 300, 80},
                                     {"gold_6", EnemyType::GOLD_ENEMY, 150, 600, 80},
                                     {"raider_0", EnemyType::NORMAL, 60, 300, 120},
                                     {"raider_1", EnemyType::NORMAL, 200, 600, 120},
                                     {"raider_2", EnemyType::WAVE_BOSS, 600, 2000, 90},
                                     {"virtual_enemy_ice", EnemyType::NORMAL, 1, 1, 0},
                                     {"virtual_enemy_door", EnemyType::NORMAL, 1, 1, 0},
                                     {"virtual_enemy_tunnel", EnemyType::NORMAL, 1, 1, 0},
                                     {"virtual_enemy_heal", EnemyType::NORMAL, 1, 1, 0}};
    BattleSpawnsConfigVO file;
    for (const Kind& kind : kinds) {
        EnemyVO& enemy = file.enemys.Add(kind.id);
        enemy.id = kind.id;
        enemy.type = kind.type;
        // Each roll moves the dice on. Adding, dropping or reordering one here changes all that is
        // rolled after it, and with it the battle behind every seed.
        enemy.hp = dice.Roll(kind.least_health, kind.most_health);
        enemy.move_speed = kind.speed;
        enemy.armor = dice.Roll(0, 3);
        enemy.drop_args = kind.type == EnemyType::LIMITED_TIME_BOSS ? dice.Roll(200, 700) : dice.Roll(0, 2);
        enemy.life_time = -1;
        enemy.pop = enemy.level = enemy.attack = enemy.damage_summon = 1;
        enemy.size = 1;
        enemy.coin = 3;
        enemy.soul = 2;
        enemy.control_protect_time = 2;
        enemy.resist_c_time = 60;
    }
    RandomEnemyVO& strangers = file.random_enemy.Add("stranger");
    strangers.id = "stranger";
    // Both names have to be ids from the table above, as do those of the gold boss below.
    strangers.random_enemys = {"walker", "runner"};
    GoldBossInfo& gold = file.gold_boss_info.Add("gold boss");
    gold.id = "gold boss";
    gold.per_damage_to_gold = 10;
    gold.per_damage_to_soul = 20;
    gold.gold_limit = gold.soul_limit = 100;

    const auto add = [&](const char* id, int32_t wave, int32_t count) {
        WaveSVO& row = file.spawns.Add();
        row.enemy_id = id;
        row.wave = wave;
        row.count = count;
        row.interval = dice.Roll(8, 40);
        row.spawn_enemy_time = dice.Roll(10, 60);
        row.ui_bar_interval = dice.Roll(80, 160);
        row.door_open_time = row.door_close_time = -1;
    };
    const int32_t waves = dice.Roll(3, 5);
    for (int32_t wave = 1; wave <= waves; ++wave) {
        // Rolled in a statement of its own: as an argument beside the other roll, it could be
        // evaluated before or after it, and one seed would give different battles with different
        // compilers.
        const char* const usual = kinds[dice.Roll(0, 2)].id;  // compilers order arguments as they like
        add(usual, wave, dice.Roll(2, 9));
        if (dice.Percent(50)) add(kinds[dice.Roll(3, 6)].id, wave, 1);
    }
    // Comes on top of the usual enemies of the last wave. Only pve gets the target instead of the
    // final boss.
    add(mode == GameMode::pve ? "target" : "last", waves, dice.Roll(1, 2));
    return file;
}

std::shared_ptr<const BattleMap> Map(const char* file) {
    return std::make_shared<const BattleMap>(TableOf<MapDataConfigVO>(SampleContent().Resource(file)));
}

TestBattle::Options RandomBattle(uint64_t seed, GameMode mode) {
    // Loaded at the first call and shared by all battles after it; they are const, so no battle
    // can change the map of another.
    static const std::shared_ptr<const BattleMap> maps[] = {Map("map/m1.bytes"), Map("map/m2.bytes")};
    // The options depend on nothing but seed and mode. The test counts on it: it calls this again
    // for each way and has to get the same battle.
    Dice dice(seed);
    TestBattle::Options options{.mode = mode, .seed = dice.Roll(1, 100'000)};
    const bool is_alone = mode == GameMode::story || mode == GameMode::pve || mode == GameMode::jskp;
    options.players = is_alone ? 1 : dice.Roll(1, 2);
    options.monsters = {"raider"};
    // One player may get either map; two always play on the first, and then no roll is spent on
    // it.
    options.map = maps[options.players == 1 ? dice.Roll(0, 1) : 0];
    options.spawns = RandomSpawns(dice, mode);
    options.player = TestBattle::SamplePlayer(dice.Roll(5, 200));
    options.room_player.equip_combine_list = {{.id = 7, .level = 1}};
    options.room_player.formation_info.formation_info = {{.id = 5, .level = 2}};
    for (const int32_t id : RandomTables::heroes) {
        S2C_TowerBattleHeroInfo& hero = options.player.battle_array[id];
        hero.id = id;
        hero.star = dice.Roll(0, 4);
        // The rolls stand in a braced list, which is evaluated from left to right, unlike the
        // arguments of a call.
        if (dice.Percent(50)) hero.wearing_equips = {{1, dice.Percent(50) ? 1 : 11}, {2, 2}};
    }
    if (dice.Percent(50)) options.room_player.robot_level = dice.Roll(1, 5);  // helps where robots play
    // Each player varies a copy of room_player, so all that they share has to be set before this
    // loop.
    for (int32_t session_id = 1; session_id <= options.players; ++session_id)
        options.unlike[session_id] = AnyPlayer(dice, options.room_player);
    if (mode == GameMode::gve) options.team_mates = {GveRobotPlayer(-1, dice.Roll(1, 3))};
    if (mode == GameMode::angle_and_demon) options.battle_level = 2;
    if (mode == GameMode::pvp_1v1_rank) options.random_event = dice.Roll(1, 5);
    // A raid brings its own level, map and enemies, which replace those rolled above. Only room 0
    // is fought here; the players and their heroes stay as rolled.
    if (mode == GameMode::raid) {
        TestRaid::Options raid{.players = options.players};
        raid.level = dice.Roll(1, 4);
        raid.phase = dice.Roll(0, 2);
        raid.difficulty = dice.Roll(1, 2);
        TestBattle::Options room = TestRaid::RoomOf(raid, 0);
        options.battle_level = room.battle_level;
        options.raid = room.raid;
        options.map = room.map;
        options.spawns = std::move(room.spawns);
    }
    return options;
}

// ---- How they are fought

constexpr int32_t frames = 900;

using Digests = std::vector<ManagerDigest>;
using Trail = std::map<int32_t, Digests>;  // by frame

// Names the managers whose digests differ, such as "a, b"; an empty text means that the battles
// agree. Both lists need the same managers in the same order, as they are compared by index.
std::string Difference(const Digests& a, const Digests& b) {
    std::string names;
    for (size_t i = 0; i < a.size(); ++i) {
        if (a[i].digest != b[i].digest) names += engine::Concat(names.empty() ? "" : ", ", a[i].name);
    }
    return names;
}

// Whoever plays well sees more of a battle.
constexpr ScriptedPlayer::Style sensible{
    .slowness = 0.2, .first_action = 1, .swaps = true, .equips = true, .skips = 1};

// The first fight: only here the players think.
Trail InventBattle(uint64_t seed, GameMode mode, std::string& script) {
    const TestBattle::Options options = RandomBattle(seed, mode);
    // The inverted seed gives the players a sequence of their own. With the plain seed they would
    // repeat the rolls that RandomBattle has just made.
    Dice dice(~seed);
    TestBattle battle(options);
    // The only way for commands into this battle, so that none is missing from the script. A line
    // holds the frame, the session id and then the numbers: "12 1 5 3" gives {5, 3} from player 1
    // in frame 12. Having nothing to do leaves no line.
    const auto command = [&](int32_t frame, int32_t session_id, const std::vector<int32_t>& numbers) {
        if (numbers.empty()) return;
        battle.Command(frame, session_id, {numbers});
        script += engine::Concat(frame, ' ', session_id);
        for (const int32_t number : numbers) script += engine::Concat(' ', number);
        script += '\n';
    };
    Trail trail;
    const int32_t start = dice.Roll(1, 60);
    std::map<int32_t, ScriptedPlayer> planners;  // by session id
    for (int32_t session_id = 1; session_id <= options.players; ++session_id) {
        // About half of the players in modes with cards get a planner. In other modes the
        // condition ends before the dice are rolled.
        if (!IsMode(mode, ModeFamily::with_cards) || dice.Percent(50)) continue;
        planners.try_emplace(session_id, sensible, options.seed, std::vector{0, 1, 2, 3}, session_id);
    }
    // Rolls from 450 to 1800 while the battle lasts 900 frames, so somebody leaves in about a
    // third of the battles with two players, and not before the middle.
    const int32_t quits = dice.Roll(frames / 2, 2 * frames);
    for (int32_t frame = 1; frame <= frames; ++frame) {
        if (frame == start) command(frame, 1, {static_cast<int32_t>(Code::make_enemy)});
        if (frame == quits && options.players > 1) command(frame, options.players, command::quit_game().args);
        for (auto& planner : planners) {
            const double now = static_cast<double>(frame) / BATTLE_DEFINE::FRAME_RATE;
            // Runs inside the battle, because the planner looks at its present state to find the
            // next move.
            command(frame, planner.first, battle.Do([&] { return planner.second.Next(now).args; }));
        }
        for (int32_t session_id = 1; session_id <= options.players; ++session_id) {
            // Players with a planner seldom act at random, as that would spoil their plans. The
            // others do so in half of the first 59 frames and later in one of ten.
            const int32_t chance = planners.contains(session_id) ? 3 : frame < 60 ? 50 : 10;
            if (!dice.Percent(chance)) continue;
            command(frame, session_id, battle.Do([&] { return Choose(dice, mode, session_id); }));
        }
        // The commands above are meant for this very frame, so they have to be handed over before
        // it is played.
        battle.Play(1);
        if (mode == GameMode::raid) {
            // Hands the room's own messages back to it in the next frame. They go into the script
            // as well, so the later fights get them from there.
            for (const D2D_CommondVO& told : battle.Net().NewCommands()) command(frame + 1, 1, told.args);
        }
        // The state after this frame. The later fights look at the same multiples.
        if (frame % frames_between_looks == 0) trail[frame] = battle.DigestByManager();
    }
    return trail;
}

struct Way {
    const char* name;
    bool in_used_world, shows_nothing, catches_up;
};
// The first three change one thing each, which tells where a difference comes from; the last has
// all of them at once.
constexpr Way ways[] = {{"with nothing shown", false, true, false},
                        {"after others in the same process", true, false, false},
                        {"caught up", false, false, true},
                        {"after others, caught up, with nothing shown", true, true, true}};

// What a fight differs in from the first one.
TestBattle::Options Changed(TestBattle::Options options, const Way& way, const std::string& script,
                            int32_t missed, const std::shared_ptr<engine::World>& used_world) {
    // Set for each way, since the later fights have no players who think. Only missed_frames makes
    // a battle start late.
    options.missed_script = script;
    // The same world for all seeds, so it still carries what battles of other modes have left
    // behind.
    if (way.in_used_world) options.world = used_world;
    if (way.shows_nothing) options.game_speed = 30;
    if (way.catches_up) options.missed_frames = missed;
    return options;
}

// Fights both again, frame by frame.
std::string FirstDifference(const TestBattle::Options& first, const TestBattle::Options& other) {
    TestBattle a(first), b(other);
    // The other battle starts at its missed frame, so this one has to be played up to there before
    // they can be compared.
    if (other.missed_frames > 0) a.Play(other.missed_frames);
    // Compares before it plays, so a difference present right after catching up is found at once;
    // the frame at the end is included.
    for (int32_t frame = other.missed_frames; frame <= frames; ++frame) {
        const std::string names = Difference(a.DigestByManager(), b.DigestByManager());
        if (!names.empty()) return engine::Concat("from frame ", frame, " on: ", names);
        a.Play(1);
        b.Play(1);
    }
    return "not when it was fought once more";
}

// For a long run: RANDOM_BATTLES=5000 build/release/test_battle --gtest_filter=RandomBattles.*
uint64_t BattlesToFight(size_t modes) {
    const char* wanted = std::getenv("RANDOM_BATTLES");
    // Modes take turns by seed, so twice their number gives each mode two battles.
    return wanted ? std::strtoull(wanted, nullptr, 10) : 2 * modes;
}

TEST(RandomBattles, GoTheSameWayHoweverTheyAreFought) {
    const RandomTables tables;
    const std::vector<GameMode> modes = PlayableModes();
    const auto used_world = std::make_shared<engine::World>();
    for (uint64_t seed = 0; seed < BattlesToFight(modes.size()); ++seed) {
        const engine::LogCapture log;  // nonsense is refused with a word
        const GameMode mode = modes[seed % modes.size()];
        std::string script;
        const Trail expected = InventBattle(seed, mode, script);
        // From 1 to 899: at least one frame is missed and at least one is left to play. The dice
        // are fresh, so the number depends on the seed alone.
        const int32_t missed = Dice(seed).Roll(1, frames - 1);
        for (const Way& way : ways) {
            const TestBattle::Options first = RandomBattle(seed, mode);
            const TestBattle::Options changed = Changed(first, way, script, missed, used_world);
            std::string names;
            {
                TestBattle battle(changed);
                for (int32_t frame = changed.missed_frames; names.empty() && frame < frames;) {
                    // Goes on to the next look, also from a frame between two looks. If these were
                    // 30 frames apart, a battle that missed 45 would first play 15, up to 60.
                    const int32_t next = (frame / frames_between_looks + 1) * frames_between_looks;
                    battle.Play(next - frame);
                    frame = next;
                    // at() throws for a frame that isn't in the trail, so the length of a battle
                    // has to be a multiple of frames_between_looks.
                    names = Difference(expected.at(frame), battle.DigestByManager());
                }
            }
            if (names.empty()) continue;
            TestBattle::Options alone = first;
            // The first fight got its commands from the players; fought again, it needs them from
            // the script.
            alone.missed_script = script;
            ADD_FAILURE() << "seed " << seed << ", " << FindModeRow(mode)->name << ", " << way.name << ": "
                          << names << "; " << FirstDifference(alone, changed);
        }
    }
}

}  // namespace
}  // namespace game
