/*
 * Replays battles stored as JSON in the content folder and compares how they end with the outcome
 * kept in each recording. Recording reads a file, Fight replays it, and Parting turns a mismatch
 * into text, so that tests compare with an empty string. A replay works on the managers of the
 * current world, which is why tests load the sample tables and open a WorldScope before they
 * fight. Tests that look into a battle under way hold a ReplayRun and question the managers while
 * it lives.
 */
#include <algorithm>
#include <filesystem>
#include <gmock/gmock.h>
#include <memory>
#include <string>
#include <vector>

#include "base/storage/json_manager.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/commands/equipment/equipment_purchase.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/recordings/battle_replay.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "net/messages/tower_records.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"
#include "tools/pack_content/sample_content.h"

namespace game {

using ::testing::AllOf;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Not;
using ::testing::StartsWith;

// GoogleTest finds this through argument-dependent lookup, which does not look into unnamed
// namespaces, so it has to stay outside the one below. A failed comparison of outcomes then shows
// JSON.
void PrintTo(const BattleOutcome& outcome, std::ostream* out) {
    *out << tolvi::JsonManager::JsonVoToString(outcome);
}

namespace {

// A file that can't be read counts as empty text, on which Read throws, so a mistyped name fails
// its test instead of replaying nothing.
RecordedBattle Recording(const std::string& name) {
    const std::string file = ContentFolder() + "/battles/" + name + ".json";
    return RecordedBattle::Read(engine::ReadTextFile(file).value_or(""));
}
std::vector<std::string> AllNames() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() + "/battles")) {
        // The stem drops the folder and the extension, which leaves just what Recording puts back
        // around it.
        names.push_back(file.path().stem());
    }
    // A directory is listed in no particular order. Sorting keeps the order of the tests, and of
    // the battles that share a world, the same everywhere.
    std::sort(names.begin(), names.end());
    return names;
}

engine::Bytes ContentOf(std::string_view path) {
    return SampleContent().Resource(path);
}

// Opens no world of its own: the scope of the caller decides whether battles share their state.
BattleOutcome Fight(const RecordedBattle& battle, const ReplayOptions& options = {}) {
    return Replay(battle, &ContentOf, options);
}

// Where the battle goes another way than it went; empty if it doesn't.
std::string Parting(const RecordedBattle& battle, ReplayOptions options = {}) {
    // The options are a copy, so pointing them at the local draws leaves those of the caller as
    // they were. WhereParted needs these draws to find the place.
    std::vector<BattleDraw> draws;
    options.draws = &draws;
    const BattleOutcome outcome = Fight(battle, options);
    if (outcome == battle.expected) return {};
    return WhereParted(battle, outcome, draws) + "If rules were changed on purpose: ./run --record all";
}

class EachRecordedBattle : public testing::TestWithParam<std::string> {};

// Four fights have to end alike: one in full, one without effects, and two joined late. The first
// must come first, as its callback fills the frames that the late ones are given to catch up with.
TEST_P(EachRecordedBattle, GoesAsItWent) {
    LoadSampleTables();
    const engine::LogCapture log;
    const RecordedBattle battle = Recording(GetParam());
    const auto fight_alone = [&](const ReplayOptions& options) {
        // A new world for each fight, so that nothing left by the one before can help or disturb
        // it.
        const engine::WorldScope world(std::make_shared<engine::World>());
        return Parting(battle, options);
    };
    std::vector<D2D_SyncFrameAction> played;
    const auto keep = [&](const D2D_SyncFrameAction& frame) { played.push_back(frame); };
    EXPECT_EQ(fight_alone({.joined = keep}), "");
    EXPECT_EQ(fight_alone({.shows_effects = false}), "") << "skipped";
    // Half is rounded down: of 901 frames, one fight misses 450 and the other all 901.
    for (const int32_t missed : {battle.frames / 2, battle.frames}) {
        EXPECT_EQ(fight_alone({.missed_frames = missed, .played = &played}), "") << "joined after " << missed;
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}
// AllNames is called when the tests are registered, before any of them runs, so the content folder
// has to exist by then. The file names become test names, for which GoogleTest takes only letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(Recordings, EachRecordedBattle, testing::ValuesIn(AllNames()),
                         [](const auto& info) { return info.param; });

// One that is recorded anew may turn out another way, and has to be fought anew.
TEST(RecordedBattles, EndAsTheirNamesSay) {
    for (const std::string& name : AllNames()) {
        // Only the stored result is read and nothing is fought, so this needs neither tables nor a
        // world. Names with neither ending, such as tower_busy, are not checked.
        const int32_t result = Recording(name).expected.result;
        if (name.ends_with("_won")) EXPECT_EQ(result, static_cast<int32_t>(ExitGameType::Win)) << name;
        if (name.ends_with("_lost")) EXPECT_EQ(result, static_cast<int32_t>(ExitGameType::Lose)) << name;
    }
}

TEST(RecordedBattles, GoAsTheyWentAfterOthers) {
    LoadSampleTables();
    // One world for all battles, unlike above: whatever a battle leaves behind in the managers
    // would make a later one part.
    const engine::WorldScope one_process(std::make_shared<engine::World>());
    const std::vector<std::string> names = AllNames();
    // With an empty folder the loop would pass without a single battle.
    EXPECT_GE(names.size(), 3u);
    for (const std::string& name : names) {
        EXPECT_EQ(Parting(Recording(name)), "") << name;
    }
}

TEST(RecordedBattles, HaveMusic) {
    LoadSampleTables();
    for (const std::string& name : AllNames()) {
        const engine::WorldScope world(std::make_shared<engine::World>());
        // No step is taken, so Begin alone has to choose the music. The run is kept in a variable
        // because it must outlive the question.
        const auto run = ReplayRun::Begin(Recording(name), &ContentOf);
        EXPECT_THAT(BattleConfigManager::Instance().GetBackgroundMusic(), Not(IsEmpty())) << name;
    }
}

// Boxes are drawn from a table of the mode, and are paid for before that.
TEST(RecordedBattles, SellBoxesThatAreNotEmpty) {
    LoadSampleTables();
    for (const char* const name : {"gve_won", "abyss_won", "mgve_won", "pvp_won", "pvp_team_won",
                                   "angels_won", "raid_1_1_won", "pve_won"}) {
        const engine::WorldScope world(std::make_shared<engine::World>());
        const auto run = ReplayRun::Begin(Recording(name), &ContentOf);
        run->Step();
        PlayerInGameVO* player = PlayerInGameManager::GetPlayer(1);
        // The player is dereferenced below, so a missing one ends the whole test, not only this
        // battle.
        ASSERT_TRUE(player) << name;
        for (const int32_t box : {1, 2, 3, 4, 5}) {
            // Money is filled up and the bag emptied before each box. Otherwise an earlier price
            // could cause a refusal, and an earlier item could hide an empty box.
            player->SetGold(10'000);
            player->SetSoul(10'000);
            player->equipment_backpack.Clear();
            EXPECT_EQ(InGameShopManager::BuyRandomEquipmentBox(1, box), Refusal::none) << name;
            EXPECT_GE(player->equipment_backpack.Count(), 1) << name << ", box " << box;
        }
    }
}

// The first frame of a recorded battle, perhaps in another mode, whose first player's heroes have this
// quality.
template <class Ask>
auto WithQuality(int32_t quality, const std::string& name, const std::string& mode, const Ask& ask) {
    LoadSampleTables();
    std::string text = engine::ReadTextFile(ContentFolder() + "/battles/" + name + ".json").value_or("");
    // Works on the text before it is parsed and changes only the first match, so the spelling has
    // to agree to the blank. If nothing matches, the test fails but the battle goes on unchanged.
    const auto replace = [&](std::string_view before, const std::string& after) {
        const size_t at = text.find(before);
        EXPECT_NE(at, text.npos) << name;
        if (at != text.npos) text.replace(at, before.size(), after);
    };
    // The first match is taken for the first player, and the quality lands in the same object. The
    // comma belongs to the pattern, as without it session 10 would match too.
    replace("\"session_id\": 1,", engine::Concat("\"session_id\": 1, \"total_quality\": ", quality, ","));
    // Fits only recordings of mode 1: with "6", the text "mode": 1, becomes "mode": 6, and the
    // rest stays.
    if (!mode.empty()) replace("\"mode\": 1,", "\"mode\": " + mode + ",");
    const engine::WorldScope world(std::make_shared<engine::World>());
    const auto run = ReplayRun::Begin(RecordedBattle::Read(text), &ContentOf);
    run->Step();
    // The question is asked while run and world still exist. The answer is returned by value, so
    // it may outlast both.
    return ask();
}

// A fifth of a percent for each step, but where all are equal.
TEST(RecordedBattles, AreEasierForHeroesOfQuality) {
    const auto bonus = [](const std::string& name, const std::string& mode) {
        return WithQuality(17, name, mode, [] {
            engine::Fixed percent;
            BuffManagerV2::Instance().GetBuffValue(1, TriggerBuffType::add_final_damage_percentage, percent);
            return percent.ToFloat();
        });
    };
    // 17 steps of 0.2 make 3.4. The tolerance leaves room for the rounding of fixed-point numbers.
    EXPECT_NEAR(bonus("gve_won", ""), 3.4, 0.01);
    EXPECT_NEAR(bonus("story_won", ""), 3.4, 0.01);
    EXPECT_NEAR(bonus("pvp_won", ""), 3.4, 0.01);
    EXPECT_EQ(bonus("pvp_won", "6"), 0) << "fair";
    EXPECT_EQ(bonus("pvp_team_won", ""), 0);
}

// There the crystal has more health, as the page of duels says.
TEST(RecordedBattles, HaveStrongerCrystalsWhereHeroesAreEqual) {
    const auto health = [](int32_t quality, const std::string& mode) {
        return WithQuality(quality, "pvp_won", mode, [&] {
            // Has to name the mode that is really played: an empty text keeps the recorded duel,
            // and the only other one used here is "6", the fair mode.
            const GameMode played = mode.empty() ? GameMode::pvp_1v1 : GameMode::pvp_fair;
            return BaseGameDataInBattleManager::Of(played)->BaseOf(true).total;
        });
    };
    const int32_t usual = health(0, "6");
    EXPECT_GT(usual, 0);
    // 39 and 40 enclose the first threshold. At 500 there are only three points more, so health
    // does not simply grow by one for every 40.
    EXPECT_EQ(health(39, "6"), usual);
    EXPECT_EQ(health(40, "6"), usual + 1);
    EXPECT_EQ(health(500, "6"), usual + 3);
    EXPECT_EQ(health(500, ""), usual) << "where quality makes heroes stronger";
}

TEST(RecordedBattles, TellWhereTheyPart) {
    LoadSampleTables();
    const RecordedBattle recorded = Recording("tower_busy");
    const auto differences = [&](const RecordedBattle& battle) {
        const engine::WorldScope world(std::make_shared<engine::World>());
        std::vector<BattleDraw> draws;
        const BattleOutcome outcome = Fight(battle, {.draws = &draws});
        return WhereParted(battle, outcome, draws);
    };
    EXPECT_EQ(differences(recorded), "");

    RecordedBattle late = recorded;
    std::vector<int32_t>& move = late.commands[5];
    // Guards what the test builds on: the sixth command belongs to frame 300. Moved to 310, it is
    // already missing at 300, so that is the frame to be reported. If tower_busy is recorded with
    // other commands, this stops the test first.
    ASSERT_EQ(move[0], 300);
    move[0] = 310;
    EXPECT_THAT(differences(late), AllOf(StartsWith("parted by frame 300: "), HasSubstr("BasicHeroManager"),
                                         HasSubstr("is the first that differs: id ")));
}

// Once a raid goes another way than it was recorded, its rooms also tell each other other things.
TEST(RecordedBattles, TellWhoJoinsLateWhatWasSaidMeanwhile) {
    LoadSampleTables();
    RecordedBattle battle = Recording("raid_4_2_won");
    // A command holds its frame, the session, the type and then the arguments, so index 2 is the
    // type. It is there in whatever Read accepts, as two numbers are refused.
    std::erase_if(battle.commands, [](const std::vector<int32_t>& command) {
        return command[2] == static_cast<int32_t>(FrameSyncActionType::accept_available_task);
    });
    std::vector<D2D_SyncFrameAction> played;
    const auto keep = [&](const D2D_SyncFrameAction& frame) { played.push_back(frame); };
    const auto fight = [&](const ReplayOptions& options) {
        const engine::WorldScope world(std::make_shared<engine::World>());
        return Fight(battle, options);
    };
    const BattleOutcome outcome = fight({.joined = keep});
    // If leaving out the tasks changed nothing, the check below would prove no more than the
    // replay of an untouched recording.
    EXPECT_FALSE(outcome == battle.expected);
    // Who has missed every frame must arrive at the outcome of this fight, not at the recorded
    // one.
    EXPECT_TRUE(fight({.missed_frames = battle.frames, .played = &played}) == outcome);
}

TEST(RecordedBattles, AreRecordedAnewInPlace) {
    const std::string text =
        R"({"about": "x", "commands": [[30, 2, 4, 600100, 0], [1, 1, 309]], "expected": {}})";
    const BattleOutcome outcome{.result = 0, .hp = 7, .draws = {-1, 2}, .digest = -5};
    const RecordedBattle battle = RecordedBattle::Read(RecordedBattle::WithOutcome(text, outcome));
    EXPECT_EQ(battle.about, "x");
    EXPECT_EQ(battle.expected, outcome);
    // The text lists frame 30 before frame 1, yet the frames come out in ascending order. The
    // first two numbers of [30, 2, 4, 600100, 0] become frame and session, and the rest the
    // arguments.
    const std::vector<D2D_SyncFrameAction> frames = battle.FramesWithCommands();
    ASSERT_EQ(frames.size(), 2u);
    EXPECT_EQ(frames[0].frame_index, 1);
    EXPECT_EQ(frames[1].actions[0].session_id, 2);
    EXPECT_EQ(frames[1].actions[0].cmds.args, (std::vector<int32_t>{4, 600100, 0}));
}

TEST(RecordedBattles, NonsenseIsNoBattle) {
    const engine::LogCapture log;
    // Empty text, broken JSON, a command without a type, and a command in frame 0, while frame 1
    // is accepted above.
    for (const char* text : {"", "{", R"({"commands": [[1, 1]]})", R"({"commands": [[0, 1, 309]]})"}) {
        EXPECT_THROW(RecordedBattle::Read(text), engine::Error) << text;
    }
    const engine::WorldScope world(std::make_shared<engine::World>());
    LoadSampleTables();
    // These two are built without Read, so the replay itself has to refuse them: one has a mode
    // but no start, the other starts a battle 99.
    EXPECT_THROW(Fight({.mode = 1}), engine::Error);
    EXPECT_THROW(Fight({.start = S2C_TowerReadyFinishData{.battle_id = 99}}), engine::Error);
}

}  // namespace
}  // namespace game
