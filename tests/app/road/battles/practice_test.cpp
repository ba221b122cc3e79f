#include "app/settlement/settlement_state.h"
#include "app/states/state_events.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/trials/auto_fighter.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/quitting_commands.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "net/messages/battle.h"
#include "net/messages/rooms.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/training/train_ui.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/gve/room_replay_ui.h"

namespace game {
namespace {

// Modes of rooms, fought alone.
class PracticeRoadTest : public ModeRoadTest {};

TEST_P(PracticeRoadTest, LeadsBackIntoTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    EXPECT_TRUE(PlayBattle(GetParam()));
}
INSTANTIATE_TEST_SUITE_P(In, PracticeRoadTest, testing::Values("endless", "bsyz"), PracticeRoadTest::NameOf);

TEST_F(BattleRoadTest, WhoTrainsTurnsToOtherLevelsWhileHeFights) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    StartBattle({"train", 7});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING") && BattleHud::Current(); }));
    TrainUI& training = *BattleHud::Current()->Object().Root().FindBelow("trainUI")->Get<TrainUI>();
    engine::DropDown& levels = *training.battle_level_drop_down;
    ASSERT_GT(levels.Options().size(), 1u);
    training.SetTrainSpeed(8);
    const auto level = [] { return BattleUserDBManager::Instance().userDB.battle_level; };
    for (int change = 1; change <= 10; ++change) {
        const int32_t before = level();
        TapOn(*training.make_all_enemy_button);
        levels.SetValue(change % 2);
        ASSERT_TRUE(Await([&] { return level() != before; })) << change;
    }
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(ComeBack());
}

TEST_F(BattleRoadTest, WhoWaitsForABattleSeesHowMuchOfItIsThere) {
    struct Bar {
        void Take(float progress, float) { told.push_back(progress); }
        std::vector<float> told;
    } bar;
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const auto listener = engine::Bind<&Bar::Take>(&bar);
    EVENT_DEFINE::UPDATE_LOADING_PROGRESS.Listen(listener);
    StartBattle({"train", 7});
    EXPECT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    EVENT_DEFINE::UPDATE_LOADING_PROGRESS.Ignore(listener);
    EXPECT_TRUE(std::ranges::is_sorted(bar.told)) << testing::PrintToString(bar.told);
    EXPECT_GT(bar.told.size(), 3);
    EXPECT_FLOAT_EQ(bar.told.empty() ? 0 : bar.told.back(), 1);
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(ComeBack());
}

TEST_F(BattleRoadTest, WhoWatchesAnOldBattleSeesItAtDoubleSpeed) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    BattleReadyManager& ready = BattleReadyManager::Instance();
    ready.SetStoryBossData(3, 7);
    ready.gve_replay_data = {.battle_level = 3, .players = {{.player = {.session_id = 1}}}, .sites = {1}};
    LocalServerManager::Instance().Init();
    LocalServerManager::Instance().SendById(C2S_MESSAGE_TYPE::REPLAY_START_BATTLE, C2S_StartBattle());
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    EXPECT_EQ(BattleUserDBManager::Instance().game_speed, 2);
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

TEST_F(BattleRoadTest, ABattleThatIsWatchedEndsAsItDid) {
    constexpr int32_t level = 3, fast = 30;
    // Nobody defends, so that it's soon lost.
    const auto is_over = [] { return CurrentState::Is("GAME_STATE_GVE_SETTLEMENT"); };
    const auto end = [&] {
        EXPECT_TRUE(Await(is_over));
        return Game::Instance()->GetState<SettlementState>("GAME_STATE_GVE_SETTLEMENT")->End();
    };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Servers().Service().rooms.relay.speed = fast;
    ASSERT_TRUE(Fight("gve_room"));
    ASSERT_TRUE(Await([] { return SendCommand(command::refresh_hero_shop, false, false); }));
    BattleEnd fought = end();
    // On a busy machine he may begin another one on his way back: the latest is the first in the list.
    ASSERT_TRUE(ComeBack("GAME_STATE_MAIN", [&] {
        if (is_over() && end().frames > 0) fought = end();  // it forgets the battle before it's left
    }));
    ASSERT_TRUE(Settle());

    HallScreens::Open<RoomReplayUI>([](RoomReplayUI& replays) { replays.Open(level); });
    const auto battle = [] {
        const Widget<RoomReplayUI> replays = HallScreens::Held<RoomReplayUI>();
        return replays ? RowIn<RoomReplayItem>(replays->Object()) : nullptr;
    };
    const auto watch = [&] {
        ASSERT_TRUE(Await([&] { return battle() && battle()->Visible(); }));
        TapOn(*battle()->btn_replay);
        ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    };
    watch();
    EXPECT_FALSE(SendCommand(command::refresh_hero_shop, false, false)) << "it goes as it went";
    LocalServerManager::Instance().SetFrameDelay(fast);
    const BattleEnd watched = end();
    EXPECT_EQ(watched.digest, fought.digest);
    EXPECT_EQ(watched.frames, fought.frames);
    ASSERT_TRUE(ComeBack("GAME_STATE_GVE_CREATROOM"));

    HallScreens::Open<RoomReplayUI>([](RoomReplayUI& replays) { replays.Open(level); });
    watch();
    // Nobody has to see all of it, once it has begun.
    EXPECT_TRUE(Await([] { return SendCommand(command::quit_game); }));
    EXPECT_TRUE(ComeBack("GAME_STATE_GVE_CREATROOM"));
}

// The server has ended a battle that goes on here, or seen another one.
TEST_F(BattleRoadTest, WhoFightsOnAloneIsTold) {
    const auto push = [](int32_t reply) {
        S2C_MessageVO message;
        message.type = reply;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    };
    const auto dialog = [] { return BattleCanvasUI::Instance()->syncErrorUI; };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    StartBattle({"endless", 1});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    push(S2C_MESSAGE_TYPE::BATTLE_FINISH_REPLY);
    ASSERT_TRUE(Await([&] { return dialog()->Visible(); }));
    TapOn(*dialog()->close_button);
    ASSERT_TRUE(ComeBack());
    ASSERT_TRUE(Settle());

    StartBattle({"endless", 1});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    push(S2C_MESSAGE_TYPE::RELOAD_GVE_ROOM_DATA);
    ASSERT_TRUE(Await([&] { return dialog()->Visible(); }));
    EXPECT_EQ(dialog()->desc_text->Value(), "战斗数据与服务器不一致，游戏将关闭");
    EXPECT_TRUE(std::exchange(Game::Instance()->battle_data_exception, false));
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

}  // namespace
}  // namespace game
