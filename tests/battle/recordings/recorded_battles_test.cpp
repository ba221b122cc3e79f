#include <filesystem>
#include <gmock/gmock.h>
#include <map>
#include <string>

#include "base/storage/json_manager.h"
#include "battle/recordings/battle_replay.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/io/files.h"
#include "tests/battle/test_battle.h"
#include "tools/pack_content/sample_content.h"

namespace game {

void PrintTo(const BattleOutcome& outcome, std::ostream* out) {
    *out << tolvi::JsonManager::JsonVoToString(outcome);
}

namespace {

std::map<std::string, RecordedBattle> Recordings() {
    std::map<std::string, RecordedBattle> recordings;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder() + "/battles")) {
        recordings[file.path().stem()] = RecordedBattle::Read(engine::ReadTextFile(file.path()).value_or(""));
    }
    return recordings;
}

BattleOutcome Fight(const RecordedBattle& battle, const ReplayOptions& options = {}) {
    return Replay(
        battle, [](std::string_view path) { return SampleContent().Resource(path); }, options);
}

// When this fails after the rules were changed on purpose: ./run --record all
TEST(RecordedBattles, GoAsTheyWent) {
    TestBattle::LoadSampleTables();
    const engine::LogCapture log;
    const auto recordings = Recordings();
    EXPECT_GE(recordings.size(), 3u);
    const auto one_process = std::make_shared<engine::World>();
    for (const auto& [name, battle] : recordings) {
        SCOPED_TRACE(name);
        const auto fight_alone = [&battle = battle](const ReplayOptions& options) {
            const engine::WorldScope world(std::make_shared<engine::World>());
            return Fight(battle, options);
        };
        EXPECT_EQ(fight_alone({}), battle.expected);
        EXPECT_EQ(fight_alone({.shows_effects = false}), battle.expected) << "skipped";
        for (const int32_t missed : {battle.frames / 2, battle.frames}) {
            EXPECT_EQ(fight_alone({.missed_frames = missed}), battle.expected) << "joined after " << missed;
        }
        const engine::WorldScope world(one_process);
        for (int times = 1; times <= 2; ++times) {
            EXPECT_EQ(Fight(battle), battle.expected) << "after other battles";
        }
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST(RecordedBattles, AreRecordedAnewInPlace) {
    const std::string text =
        R"({"about": "x", "commands": [[30, 2, 4, 600100, 0], [1, 1, 309]], "expected": {}})";
    const BattleOutcome outcome{.result = 0, .hp = 7, .draws = {-1, 2}, .digest = -5};
    const RecordedBattle battle = RecordedBattle::Read(RecordedBattle::WithOutcome(text, outcome));
    EXPECT_EQ(battle.about, "x");
    EXPECT_EQ(battle.expected, outcome);
    const std::vector<D2D_SyncFrameAction> frames = battle.FramesWithCommands();
    ASSERT_EQ(frames.size(), 2u);
    EXPECT_EQ(frames[0].frame_index, 1);
    EXPECT_EQ(frames[1].actions[0].session_id, 2);
    EXPECT_EQ(frames[1].actions[0].cmds.args, (std::vector<int32_t>{4, 600100, 0}));
}

TEST(RecordedBattles, NonsenseIsNoBattle) {
    const engine::LogCapture log;
    for (const char* text : {"", "{", R"({"commands": [[1, 1]]})", R"({"commands": [[0, 1, 309]]})"}) {
        EXPECT_THROW(RecordedBattle::Read(text), engine::Error) << text;
    }
    const engine::WorldScope world(std::make_shared<engine::World>());
    TestBattle::LoadSampleTables();
    EXPECT_THROW(Fight({.mode = 1}), engine::Error);
    EXPECT_THROW(Fight({.start = {.battle_id = 99}}), engine::Error);
}

}  // namespace
}  // namespace game
