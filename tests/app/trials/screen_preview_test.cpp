/*
 * Checks how a screen is looked up by its address and how its preview follows the layout file on
 * disk. Both tests call HallScreens::Define first, so that the addresses are known. The second one
 * runs the runtime until the label of the login button matches what was last written to the file.
 */
#include "app/trials/screen_preview.h"

#include <gmock/gmock.h>

#include "engine/assets/assets.h"
#include "engine/io/files.h"
#include "engine/ui/control.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/support/temporary_folder.h"
#include "ui/canvases/hall_screens.h"

namespace game {

namespace {

using engine::Assets;
using engine::Button;
using engine::Runtime;
using engine::SceneObject;
using engine::WriteTextFile;

class ScreenPreviewTest : public engine::UiTest {
  protected:
    // Gives an empty string while the preview, the screen or the button is still missing, so it
    // can be polled while the screen loads.
    std::string LoginLabel() const {
        const SceneObject* top = Runtime::Current().ActiveScene().Find("preview");
        const SceneObject* screen = top ? top->Find("login(Clone)") : nullptr;
        const SceneObject* button = screen ? screen->Find("login_button") : nullptr;
        return button ? button->Get<Button>()->Label() : "";
    }
};

TEST_F(ScreenPreviewTest, AnUnknownAddressIsNamedWithTheNearestOnes) {
    HallScreens::Define();
    CheckScreen("test/login");
    try {
        CheckScreen("test/logn");
        FAIL();
    } catch (const engine::Error& problem) {
        EXPECT_THAT(problem.what(), testing::HasSubstr("no screen test/logn; the nearest are test/login,"));
    }
}

TEST_F(ScreenPreviewTest, FollowsTheLayoutFile) {
    const test::TemporaryFolder folder;
    const std::string file = folder / "assets/trials/TestLoginUI.layout";
    engine::SetPackagedFolder(folder.Path());
    engine::SetPersistentFolder(folder / "own");
    ASSERT_TRUE(WriteTextFile(file, "login_button text=Go\n"));
    const auto files = Assets::Current().Files().Initialise();
    runtime.Run([&] { return files->Done(); });

    HallScreens::Define();
    BuildScreenPreview("test/login");
    runtime.Run([&] { return LoginLabel() == "Go"; });
    ASSERT_TRUE(WriteTextFile(file, "login_button text=\"Enter the game\"\n"));
    runtime.Run([&] { return LoginLabel() == "Enter the game"; });
    // The two children are the sky and the current screen, so a screen left over from the first
    // layout would make three.
    EXPECT_EQ(Runtime::Current().ActiveScene().Find("preview")->ChildCount(), 2) << "the old one is gone";
}

}  // namespace

}  // namespace game
