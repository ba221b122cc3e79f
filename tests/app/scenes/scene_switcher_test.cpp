// Scenes that cannot be loaded, on the way of a player.
#include "tests/app/road/client_test.h"
#include "ui/canvases/login_scene_canvas_ui.h"

namespace game {
namespace {

struct SceneSwitcherTest : ClientTest {
    // It breaks so many times while it's built.
    void Spoil(const std::string& scene, int times) {
        runtime.DefineScene(scene, [this, scene, times](engine::Scene&) {
            times > 1 ? Spoil(scene, times - 1) : DefineScenes();
            throw std::runtime_error("broken");
        });
    }
    static SceneSwitcher& Scenes() { return Game::Instance()->scenes; }
};

TEST_F(SceneSwitcherTest, AMissingHallIsTriedAgain) {
    Spoil("main", 2);
    Start();
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(Play(), "场景加载失败，请重试");
        Touch(LogoSceneCanvasUI::Instance()->loginErrorUI->btn_close);
    }
    EXPECT_EQ(Play(), "");
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
}

// Whichever scene is missing, the player is back in the hall, reads why, and may start another battle.
TEST_F(SceneSwitcherTest, AMissingBattleLeadsBackToTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    for (const char* missing : {"battle_clean", "no such scene"}) {
        if (missing == std::string("battle_clean")) Spoil(missing, 1);
        Scenes().battle_scene_name = "no such scene";
        ASSERT_TRUE(Scenes().StartSwitchBattleScene(GameMode::tower)) << missing;
        EXPECT_FALSE(Scenes().StartSwitchMainScene()) << "one at a time";
        ASSERT_TRUE(Await([] { return !Message().empty(); })) << missing;
        EXPECT_EQ(Message(), "战斗场景加载失败，请重试");
        Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
        EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
        EXPECT_TRUE(Settle());
        EXPECT_EQ(Scenes().current_scene(), GameScene::main_scene);
        EXPECT_TRUE(Await([] { return !BattleCleanSceneCanvasUI::Instance(); }));
    }
}

}  // namespace
}  // namespace game
