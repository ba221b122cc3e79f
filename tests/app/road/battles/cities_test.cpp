#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/text/text_of.h"
#include "app/trials/auto_fighter.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/quitting_commands.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/players/player_in_game_vo.h"
#include "net/messages/story_records.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/canvases/hall_screens.h"
#include "ui/jskp/jskp_level_ui.h"
#include "ui/main/hall_mode.h"

namespace game {
namespace {

TEST_F(BattleRoadTest, TheHallTellsHowManyCitiesAreWon) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    BattleReadyManager::WinCities(1, Store<UserCurrentDBVO>().session_id);
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_JSKP_PREPAER");
    const auto levels = [] { return HallScreens::Held<JSKPLevelUI>(); };
    ASSERT_TRUE(
        Await([&] { return IsThere("GAME_STATE_JSKP_PREPAER") && levels()->start_button->Visible(); }));
    const HallMode& card = *HallMode::To("GAME_STATE_JSKP_PREPAER");
    EXPECT_EQ(levels()->name_text->Value(), TextOf("JSKP_LEVEL_1_NAME")) << "whatever he has won";
    TapOn(*levels()->land->Pad(0));
    TapOn(*levels()->land->Pad(1));
    TapOn(*levels()->start_button);
    const auto is_fighting = [] { return BattleHud::Current() && TimeUtils::GetCurrentTimeIndex() > 0; };
    ASSERT_TRUE(Await(is_fighting));
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.battle_level, 2);
    const std::string before = card.Progress();
    RunInBattle([] { JSKPGameDataInBattleManager::Instance().Gameover(true); });
    EXPECT_TRUE(ComeBack());
    EXPECT_NE(card.Progress(), before) << "the hall tells how far he has come";
}

// Nothing moves until he takes one of them or leaves, whatever else he does.
TEST_F(BattleRoadTest, ABattleForCitiesWaitsForWhoeverDrawsHeroes) {
    Start();
    ASSERT_EQ(Play(), "");
    const auto is_waiting = [] { return LocalServerManager::Instance().IsPause(); };
    for (const bool takes_one : {true, false}) {
        SCOPED_TRACE(takes_one);
        ASSERT_TRUE(Settle());
        constexpr int32_t hero = 603800;  // besides those of the level
        S2C_MeZombieStartMqCheck& prepared = BattleReadyManager::Instance().jskp_battle_info;
        prepared = {};
        StartBattle({"jskp", 1});
        ASSERT_TRUE(Await([&] { return prepared.battle_level != 0; }));
        prepared.hero_infos[hero] = {.id = hero, .level = 1};
        prepared.season_heroes.push_back(hero);
        ASSERT_TRUE(Await([] { return OwnPlayer::Vo() && OwnPlayer::Vo()->heroInBattleSMID.Count() > 0; }));
        const BattleHud& hud = *BattleHud::Current();
        TapOn("refresh_button");
        ASSERT_TRUE(Await([&] { return hud.HasCards() && is_waiting(); }));
        SendCommand(command::population_level_up);
        EXPECT_TRUE(is_waiting());
        if (takes_one) {
            TapOn("shopItems_1");
            EXPECT_FALSE(is_waiting());
            EXPECT_TRUE(Await([&] { return OwnPlayer::Vo()->hero_backpack.Contains(hero); }));
        }
        SendCommand(command::quit_game);
        EXPECT_TRUE(ComeBack());
    }
}

}  // namespace
}  // namespace game
