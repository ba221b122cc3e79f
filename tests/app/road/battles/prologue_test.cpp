#include "battle/commands/quitting_commands.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {
namespace {

TEST_F(BattleRoadTest, HeroesAreDrawnAndBoughtByHand) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    TapOn(*MainSceneCanvasUI::Instance()->mainUI->start_button);
    ASSERT_TRUE(Await([] {
        return BattleHud::Current() && BattleSyncFrameManager::Instance().state() == SyncFrameState::NORMAL;
    }));
    const BattleHud& hud = *BattleHud::Current();
    TapOn("refresh_button");
    ASSERT_TRUE(Await([&] { return hud.HasCards(); }));
    const int32_t offered = OwnPlayer::Vo()->hero_shop[0].hero_skin_id;
    TapOn("shopItems_1");
    EXPECT_TRUE(Await([&] { return OwnPlayer::Vo()->hero_backpack[0] == offered; }));
    SendCommand(command::quit_game);  // its button comes later
    EXPECT_TRUE(ComeBack());
    EXPECT_FALSE(BattleHud::Current());
}

}  // namespace
}  // namespace game
