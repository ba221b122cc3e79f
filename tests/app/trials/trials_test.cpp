#include "app/feature.h"
#include "app/trials/screen_preview.h"
#include "engine/core/log.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

class TrialsTest : public ScreenTest {};

// What a hook throws and what a layout file gets wrong is logged, and the screen is there all the same.
TEST_F(TrialsTest, AreShownWithoutAComplaint) {
    for (const Feature* feature : Features()) {
        for (const TrialRow& trial : feature->trials) {
            SCOPED_TRACE(trial.address);
            const engine::LogCapture log;
            runtime.DefineScene("trial",
                                [&](engine::Scene&) { BuildScreenPreview(std::string(trial.address)); });
            LoadScene("trial");
            const SceneObject& preview = *runtime.ActiveScene().Find("preview");
            ASSERT_TRUE(Wait([&] { return preview.ChildCount() == 2 && preview.Child(1).Active(); }));
            for (int frame = 0; frame < 60; ++frame) runtime.Frame();
            for (const auto& line : log.Lines()) {
                EXPECT_TRUE(line.level != engine::LogLevel::Error &&
                            line.message.find("layout:") == std::string::npos)
                    << line.message;
            }
        }
    }
}

}  // namespace
}  // namespace game
