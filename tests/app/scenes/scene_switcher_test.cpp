// Scenes that cannot be loaded, on the way of a player.
#include "app/assets/addressables_asset_utils.h"
#include "battle/modes/ready_battle.h"
#include "tests/app/road/client_test.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/start/battle_place.h"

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

void ExpectPlacesOfBattles() {
    const struct {
        GameMode mode;
        int32_t level;
        const char *server, *name, *of;
    } ways[] = {
        {GameMode::gve, 1, "127.0.0.1", "并肩第一课", "守护远征"},
        {GameMode::gve, 1, "", "练习", "守护远征"},
        {GameMode::stone, 1, "", "灵石试炼", "英雄之石"},
        {GameMode::no_in_game, 0, "", "", ""},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(way.name);
        Game::Instance()->battle_server_ip_address = way.server;
        BeginBattle({.game_mode = way.mode, .battle_level = way.level});
        const BattlePlace place = BattlePlace::Next();
        EXPECT_EQ(place.level, way.name);
        EXPECT_EQ(place.mode, way.of);
        EXPECT_EQ(place.landscape.empty(), way.mode == GameMode::no_in_game);
    }
}

// What the way into a battle tells is true. Whichever scene is missing, the player is back in the hall, reads
// why, and may start another battle.
TEST_F(SceneSwitcherTest, AMissingBattleLeadsBackToTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ExpectPlacesOfBattles();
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

// As from the map of the guild war, while his room begins. A second loading screen would stay over the
// battle.
TEST_F(SceneSwitcherTest, ABattleWaitsUntilHeIsBackFromTheLastPlace) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    AddressablesAssetUtils::SceneManagerUnLoadScene("main");
    ASSERT_TRUE(Await([] { return !MainSceneCanvasUI::Instance(); }));
    Scenes().LeaveBattle();
    EXPECT_FALSE(Scenes().StartSwitchBattleScene(GameMode::tower));
    EXPECT_TRUE(Await([] { return Scenes().StartSwitchBattleScene(GameMode::tower); }));
    EXPECT_TRUE(MainSceneCanvasUI::Instance());
    EXPECT_FALSE(BattleCleanSceneCanvasUI::Instance());
}

}  // namespace
}  // namespace game
