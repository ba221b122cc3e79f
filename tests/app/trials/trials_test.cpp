#include "app/battles/level_files.h"
#include "app/feature.h"
#include "app/trials/screen_preview.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

// What a hook throws and what a layout file gets wrong is logged, and the rest is there all the same.
// There are so many that each test takes its part of them.
constexpr int parts = 12;
class TrialsTest : public ScreenTest, public testing::WithParamInterface<int> {
  protected:
    void ExpectNoComplaint(const std::string& scene) {
        SCOPED_TRACE(scene);
        const engine::LogCapture log;
        LoadScene(scene);
        // A screen comes when its template has been loaded, behind it the sky or a battle. A window that an
        // earlier one has opened may follow it.
        if (const SceneObject* preview = runtime.ActiveScene().Find("preview")) {
            const int behind = runtime.ActiveScene().Find("battle") ? 0 : 1;
            EXPECT_TRUE(
                Wait([&] { return preview->ChildCount() > behind && preview->Child(behind).Active(); }));
        }
        for (int frame = 0; frame < 60; ++frame) runtime.Frame();
        for (const auto& line : log.Lines()) {
            EXPECT_TRUE(line.level != engine::LogLevel::Error &&
                        line.message.find("layout:") == std::string::npos)
                << line.message;
        }
        const auto gone = runtime.UnloadScene(scene);
        runtime.Run([&] { return gone->Done(); });
    }
};

TEST_P(TrialsTest, AreShownWithoutAComplaint) {
    int count = 0;
    const auto is_next = [&] { return count++ % parts == GetParam(); };
    LevelFiles() = [](std::string_view path) { return SampleContent().Resource(path); };
    ASSERT_TRUE(
        ParallelBehaviorConfigManager::Instance().Read(SampleContent().Resource("behavior/pvp.bytes")));
    for (const Feature* feature : Features()) {
        for (const SceneRow& row : feature->scenes) {
            if (is_next()) ExpectNoComplaint(engine::Concat(row.name, row.example));
        }
        for (const TrialRow& row : feature->trials) {
            if (!is_next()) continue;
            const std::string address(row.address);
            runtime.DefineScene(address, [&](engine::Scene&) { BuildScreenPreview(address); });
            ExpectNoComplaint(address);
        }
    }
}
INSTANTIATE_TEST_SUITE_P(Part, TrialsTest, testing::Range(0, parts));

}  // namespace
}  // namespace game
