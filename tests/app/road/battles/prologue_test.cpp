#include "battle/commands/quitting_commands.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/shops/shop_ui.h"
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
    TapOn(*hud.shopRefreshButton);
    ASSERT_TRUE(Await([&] { return hud.shop_new_ui->cards_gob.Active(); }));
    const int32_t offered = hud.shop_new_ui->shopItems[0]->face->Skin();
    TapOn(*hud.shop_new_ui->shopItems[0]);
    EXPECT_TRUE(Await([&] { return OwnPlayer::Vo()->hero_backpack[0] == offered; }));
    SendCommand(command::quit_game);  // its button comes later
    EXPECT_TRUE(ComeBack());
    EXPECT_FALSE(BattleHud::Current());
}

}  // namespace
}  // namespace game
