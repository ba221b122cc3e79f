#include <optional>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/trials/screen_preview.h"
#include "engine/templates/view_template.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_key_ui.h"
#include "ui/scripts/hosted_screen_ui.h"

namespace game {
namespace {

struct ScriptButtonsTest : ScreenTest {
    // On the page of ./run --screen.
    bool IsSeen(const std::string& screen, std::string_view button) {
        runtime.DefineScene(screen, [&](engine::Scene&) { BuildScreenPreview(screen); });
        LoadScene(screen);
        SceneObject& preview = *runtime.ActiveScene().Find("preview");
        EXPECT_TRUE(Wait([&] { return preview.ChildCount() > 1 && preview.Child(1).Active(); }));
        for (int frame = 0; frame < 30; ++frame) runtime.Frame();  // what the server tells comes later
        const bool is_seen = preview.FindBelow(button) != nullptr;
        const auto gone = runtime.UnloadScene(screen);
        runtime.Run([&] { return gone->Done(); });
        return is_seen;
    }
};

TEST_F(ScriptButtonsTest, AreThereWithWhatTheyLeadTo) {
    constexpr std::pair<const char*, std::string_view> buttons[] = {
        {"test/home", "loft_button"},           {"test/home", "dispath_button"},
        {"test/handbook", "switch_button"},     {"test/collection", "fetter_button"},
        {"test/hero", "equip_button"},          {"test/hero", "btn_to_recommend"},
        {"test/presets", "recommend_button"},   {"test/gve_rank", "recommend_button"},
        {"test/endless_key", "replace_button"}, {"test/endless_key", "transaction_button"}};
    Store<FunctionOpening>().function_off.emplace();
    std::optional<RunningTestScripts> scripts;
    for (const bool are_there : {false, true}) {
        if (are_there) scripts.emplace();
        for (const auto& [screen, button] : buttons)
            EXPECT_EQ(IsSeen(screen, button), are_there) << button << " of " << screen;
    }
}

// The hall and its pages stay while a player signs out, and scripts begin when he signs in again.
TEST_F(ScriptButtonsTest, AreThereAgainWithTheScripts) {
    auto& key = engine::MakeView<EndlessKeyUI>(SceneObject::Make("view", root));
    EXPECT_FALSE(key.open_button.Active());
    key.Object().SetActive(false);
    const RunningTestScripts scripts;
    key.Object().SetActive(true);
    EXPECT_TRUE(key.open_button.Active());
}

TEST_F(ScriptButtonsTest, WhoComesAnotherWayReadsThatItIsToCome) {
    LoadScene("main");
    YVKBridgeManager::Instance().OpenEndlessTransactionUI();
    const auto page = [] { return HallScreens::Held<PlainPageUI>(); };
    ASSERT_TRUE(Wait([&] { return page().Active(); }));
    Press(page()->hosted_back_button);
    EXPECT_FALSE(page().Active());
}

}  // namespace
}  // namespace game
