#include "ui/downloads/auto_check_ui.h"

#include <gtest/gtest.h>

#include "app/assets/bundle_cache.h"
#include "base/game_event_manager.h"
#include "engine/bundles/bundle.h"
#include "engine/io/files.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

struct AutoCheckTest : ScreenTest {};

// What can't be read any more goes, so that it's fetched again.
TEST_F(AutoCheckTest, FindsDamagedDownloads) {
    const engine::Bytes bundle = engine::PackBundle({{"sky", engine::Bytes(5000, 7)}});
    const std::string folder = encryptedCachePath();
    engine::WriteFile(folder + "/whole", bundle);
    AutoCheckUI& screen =
        engine::MakeView<AutoCheckUI>(SceneObject::Make("screen", engine::Canvas::All().front()->Object()));
    screen.Open();
    const auto check = [&] {
        Press(screen.start_check);
        EXPECT_FALSE(screen.quit->Interactable());
        runtime.Run([&] {
            tolvi::GameEventManager::Instance().MainThreadUpdate();
            return screen.quit->Interactable();
        });
        EXPECT_EQ(screen.percent->Value(), 1);
        return screen.count_text->Value();
    };
    const std::string all_right = check();
    engine::Bytes cut = bundle;
    cut.resize(cut.size() / 2);
    engine::WriteFile(folder + "/cut", cut);
    EXPECT_NE(check(), all_right);
    EXPECT_TRUE(engine::FileExists(folder + "/whole"));
    EXPECT_FALSE(engine::FileExists(folder + "/cut"));
    EXPECT_EQ(check(), all_right);
    engine::DeleteFile(folder + "/whole");
}

}  // namespace
}  // namespace game
