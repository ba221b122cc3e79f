#include <array>
#include <functional>

#include "app/trials/auto_fighter.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "net/connection_events.h"
#include "net/messages/account.h"
#include "net/messages/rooms.h"
#include "net/messages/tower.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {
namespace {

using Fate = BattleRoadTest::Fate;
constexpr int32_t start = C2S_MESSAGE_TYPE::TOWER_START_CHALLENGE;
constexpr int32_t floor_result = C2S_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT;

class TroubledTowerRoadTest : public TroubledBattleRoadTest {};

TEST_P(TroubledTowerRoadTest, LeadsBackIntoTheHallAndCountsOnce) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const int64_t silver = Silver() + (GetParam().goes_well ? 120 : 0);
    Spoil(GetParam());
    ASSERT_TRUE(PlayBattle("tower"));
    EXPECT_TRUE(Settle());
    EXPECT_TRUE(Await([&] { return Silver() == silver; })) << Silver() << " and not " << silver;
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.current_game_mode, GameMode::no_in_game);
    EXPECT_FALSE(BattleCanvasUI::Instance());
}
INSTANTIATE_TEST_SUITE_P(When, TroubledTowerRoadTest,
                         testing::ValuesIn(std::to_array<BattleRoadTest::Trouble>({
                             {"nothing happens", 0, Fate::Answered, 0},
                             {"the start is never answered", start, Fate::Lost, 100, false},
                             {"the start is cut off", start, Fate::CutOff, 1},
                             {"the start is refused", start, Fate::Refused, 1, false},
                             {"the start is answered twice", start, Fate::AnsweredTwice, 1},
                             {"the start is answered late", start, Fate::AnsweredLate, 1},
                             {"the result is lost once", floor_result, Fate::Lost, 1},
                             {"the result is cut off", floor_result, Fate::CutOff, 1},
                             {"the result is refused", floor_result, Fate::Refused, 1, false},
                             {"the result is answered twice", floor_result, Fate::AnsweredTwice, 1},
                             {"the result is answered late", floor_result, Fate::AnsweredLate, 1},
                             {"the result is never answered", floor_result, Fate::Lost, 100,
                              false},  // it counts after this test
                         })),
                         TroubledTowerRoadTest::NameOf);

// What comes over the connection during a battle that needs none changes nothing in it: the player wins it,
// and that counts.
struct UndisturbedBattleTest : BattleRoadTest {
    void WinInSpiteOf(const std::function<void()>& trouble) {
        ASSERT_NO_FATAL_FAILURE(Enter());
        const int64_t silver = Silver();
        StartBattle({"tower", 1});
        ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
        trouble();
        LocalServerManager::Instance().SetFrameDelay(30);
        ASSERT_TRUE(ComeBack());
        EXPECT_TRUE(Await([&] { return Silver() == silver + 120; }));
    }
};

// It had given up.
TEST_F(UndisturbedBattleTest, ALostLobbyIsFoundAgain) {
    WinInSpiteOf([this] {
        UDPNetManager::Instance().CloseConnect();
        EVENT_DEFINE::SOCKET_EVENT_NET_WORK_ERROR.Raise("nobody answers");
        EXPECT_TRUE(Await([] { return UDPNetManager::Instance().IsConnected(); }));
    });
}

// The server tells it late, when the next one is under way.
TEST_F(UndisturbedBattleTest, TheEndOfASkippedBattleEndsNoOther) {
    WinInSpiteOf([] {
        Servers().Game().Send(Say(S2C_MESSAGE_TYPE::TOWER_SKIP_BATTLE, {.battle_uid = "the last one"}));
    });
}

// There was no hall to tell it in.
TEST_F(BattleRoadTest, NewResourcesAreToldOfBehindABattle) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    StartBattle({"tower", 1});
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    Servers().Game().Send(Say(S2C_MESSAGE_TYPE::AB_VERSION_PUSH, {.default_ab_version = "newer"}));
    LocalServerManager::Instance().SetFrameDelay(30);
    ASSERT_TRUE(ComeBack("GAME_STATE_TOWER_SETTLEMENT"));
    int frame = 0;
    EXPECT_TRUE(Await(
        [&] {
            if (!Message().empty()) return true;
            if (++frame % 4 == 0) MakeMove();
            return false;
        },
        30));
    EXPECT_EQ(Message(), "游戏资源有更新，请重新启动游戏。");
}

// The player reads why, in the hall, and the next try works.
TEST_F(BattleRoadTest, WhatIsMissingIsTold) {
    const struct {
        const char* file;
        int32_t level;
        const char* message;
    } cases[] = {
        {"battle_spawns", 1, "战斗数据加载失败，请重试"},
        {"map/m1", 1, "战斗数据加载失败，请重试"},
        {"nothing", 999, "这场战斗还没有开放"},
    };
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    for (const auto& missing : cases) {
        SCOPED_TRACE(missing.file);
        tolvi::DownLoadManager::Instance().ClearAllDownloadCache();
        Servers().Http().Spoil(missing.file, [](test::HttpServer::Reply& reply) { reply = {.status = 404}; });
        StartBattle({"tower", missing.level});
        EXPECT_TRUE(Await([] { return !Message().empty(); }));
        EXPECT_EQ(Message(), missing.message);
        EXPECT_TRUE(IsThere("GAME_STATE_MAIN"));
        Servers().Http().Mend();
        Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
    }
    EXPECT_TRUE(PlayBattle("tower"));
}

// The room that the player could come back to is gone, and he hears of it while there is no hall.
TEST_F(BattleRoadTest, AClosedRoomLeadsIntoTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Fight("tower"));
    ASSERT_TRUE(ComeBack("GAME_STATE_TOWER_SETTLEMENT"));
    Servers().Game().Send(Say(S2C_MESSAGE_TYPE::RECREATE_ROOM_ERROR));
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    EXPECT_TRUE(Settle());
    EXPECT_FALSE(BattleCanvasUI::Instance());
}

// Its scene stands, and then nobody comes.
TEST_F(BattleRoadTest, ABattleThatCannotBeginLeadsBack) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    auto& prepared = LocalServerManager::Instance().prepared_battle;
    const auto working = prepared;
    StartBattle({"tower", 1});
    ASSERT_TRUE(Await([] { return Game::Instance()->scenes.IsEnteringBattle(); }));
    prepared = []() -> PreparedBattle { throw std::runtime_error("no player"); };
    EXPECT_TRUE(Await([] { return !Message().empty(); }));
    prepared = working;
    EXPECT_EQ(Message(), "战斗无法开始，请重试");
    EXPECT_TRUE(Settle());
    Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
    EXPECT_TRUE(PlayBattle("tower"));
}

// Start, the banner and the result: all of it without a pointer.
TEST_F(BattleRoadTest, EnterLeadsThroughABattle) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    StartBattle({"tower", 1});
    const auto start = [] {
        const BattleCanvasUI* field = BattleCanvasUI::Instance();
        return field ? field->battleUI->btn_start_battle : Widget<Button>();
    };
    const auto result = [] { return HallScreens::Held<SettlementUI>().Active(); };
    const auto strike_until = [&](const std::function<bool()>& done) {
        return Await([&] {
            if (!done()) Strike(engine::Key::Enter);
            return done();
        });
    };
    ASSERT_TRUE(Await([&] { return start() && start()->Visible(); }));
    ASSERT_TRUE(strike_until([&] { return !start()->Visible(); }));
    LocalServerManager::Instance().SetFrameDelay(30);
    ASSERT_TRUE(strike_until(result));
    EXPECT_TRUE(strike_until([&] { return !result(); }));
}

}  // namespace
}  // namespace game
