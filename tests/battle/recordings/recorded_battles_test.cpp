#include <filesystem>
#include <gmock/gmock.h>
#include <map>
#include <string>

#include "base/storage/json_manager.h"
#include "battle/recordings/battle_replay.h"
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

}  // namespace
}  // namespace game
