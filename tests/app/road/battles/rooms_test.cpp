#include "net/messages/rooms.h"

#include <array>
#include <memory>
#include <utility>

#include "app/rooms/rooms.h"
#include "app/states/base_game_state.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "config/constants/battle_define.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "tests/support/guest.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settlement/settlement_gve_rank_tips_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {
namespace {

// They are fought on a server, which the lobby hears the result from.
class RoomRoadTest : public ModeRoadTest {};

TEST_P(RoomRoadTest, LeadsBackIntoTheHall) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Fight(GetParam()));
    EXPECT_FALSE(Game::Instance()->battle_server_ip_address.empty());
    bool has_result = false;
    ASSERT_TRUE(ComeBack("GAME_STATE_MAIN", [&] { has_result |= HasResult(); }));
    EXPECT_TRUE(has_result);
    EXPECT_TRUE(Game::Instance()->battle_server_ip_address.empty());
}
INSTANTIATE_TEST_SUITE_P(In, RoomRoadTest,
                         testing::Values("gve_room", "mgve_room", "endless_room", "bsyz_room"),
                         RoomRoadTest::NameOf);

// Stands in for a room, or for where one opens.
class Place final : public BaseGameState {
  public:
    using BaseGameState::BaseGameState;
    static void Make(const char* name) {
        struct Door : tolvi::StateMachine {
            using StateMachine::RegisterState;
        };
        Game& game = *Game::Instance();
        (game.*&Door::RegisterState)(std::make_unique<Place>(name, game));
    }

  protected:
    void InitWith(const tolvi::StateData& data) override { EXPECT_EQ(data.Count(), 1); }  // the room's record
};

// Who stays in his room fights on from there, also when his connection breaks on the way. When nobody tells
// of it, he looks for another.
TEST_F(BattleRoadTest, RoomsAreOpenAfterTheirBattles) {
    const struct {
        const char* battle;
        GameMode mode;
        Fate question;
        int times;
        const char* place;
    } rooms[] = {
        {"gve_room", GameMode::gve, Fate::Answered, 0, "GAME_STATE_GVE_PREPAER"},
        {"gve_room", GameMode::gve, Fate::Lost, 100, "GAME_STATE_GVE_CREATROOM"},
        {"mgve_room", GameMode::mgve, Fate::Answered, 0, "GAME_STATE_MGVE_PREPAER"},
        {"endless_room", GameMode::endless, Fate::Answered, 0, "GAME_STATE_ENDLESS_PREPARE"},
        // The last one: a client that is back may ask once more for its room, and would be led there again.
        {"gve_room", GameMode::gve, Fate::CutOff, 1, "GAME_STATE_GVE_PREPAER"},
    };
    Start();
    ASSERT_EQ(Play(), "");
    for (const char* place : {"GAME_STATE_GVE_PREPAER", "GAME_STATE_GVE_CREATROOM", "GAME_STATE_MGVE_PREPAER",
                              "GAME_STATE_ENDLESS_PREPARE"})
        Place::Make(place);
    for (const auto& room : rooms) {
        SCOPED_TRACE(room.place);
        Game::Instance()->SetState("GAME_STATE_MAIN");
        ASSERT_TRUE(Settle());
        Spoil({"", C2S_MESSAGE_TYPE::OBTAIN_ROOM_INFO, room.question, room.times});
        ASSERT_TRUE(Fight(room.battle));
        RunInBattle([&] { BaseGameDataInBattleManager::Of(room.mode)->Gameover(false); });
        ASSERT_TRUE(ComeBack(room.place)) << CurrentState::Name();
    }
}

// The news of the other room come while he already waits for his own.
TEST_F(BattleRoadTest, WhoAgreesToAnInvitationAndGoesOnAtOnceIsLedThere) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest cara(Servers(), "cara");
    cara.Ask(C2S_MESSAGE_TYPE::ENDLESS_GVE_CREATE_ROOM, {.level = 1});
    const int32_t room = cara.Told(S2C_MESSAGE_TYPE::ENDLESS_GVE_CREATE_ROOM).room_id;
    Spoil({"", C2S_MESSAGE_TYPE::OBTAIN_ROOM_INFO, Fate::Lost, 100});
    ASSERT_TRUE(Fight("gve_room"));
    RunInBattle([] { BaseGameDataInBattleManager::Of(GameMode::gve)->Gameover(true); });
    bool has_agreed = false;
    EXPECT_TRUE(ComeBack("GAME_STATE_ENDLESS_PREPARE", [&] {
        const bool waits = IsThere("GAME_STATE_GVE_SETTLEMENT") && !Store<Rooms>().is_away;
        if (waits && !std::exchange(has_agreed, true)) Rooms::RulesOf(GameMode::endless)->join(room, "");
    }));
    EXPECT_TRUE(Rooms::Present().Find(cara.id));
}

// With its result the tower forgets only rooms of its own.
TEST_F(BattleRoadTest, WhoClimbsAloneComesBackIntoHisRoom) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Server::Send(C2S_MESSAGE_TYPE::CREATOR_ROOM, {.level = 4});
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    ASSERT_TRUE(Fight("tower"));
    ASSERT_TRUE(ComeBack("GAME_STATE_TOWER_MAIN"));
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
}

TEST_F(BattleRoadTest, AVictoryInARoomCountsOnce) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Spoil({"the result is told twice", C2S_MESSAGE_TYPE::GET_BATTLE_RESULT, Fate::AnsweredTwice, 1});
    EXPECT_EQ(WinInRoom(), 200);
}

// The word of it may be lost with a connection.
TEST_F(BattleRoadTest, AVictoryInARoomCountsAlsoWhenItsEndIsLost) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Spoil({"its end is lost", C2S_MESSAGE_TYPE::BATTLE_RESULT, Fate::Lost, 1});
    EXPECT_EQ(WinInRoom(), 200);
}

// A result that this client can't read as it is meant: it says so, and shows what there is.
TEST_F(BattleRoadTest, AStrangeResultIsShownAllTheSame) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Fight("gve_room"));
    GiveUp();
    Servers().Game().Send(Say(S2C_MESSAGE_TYPE::GET_BATTLE_RESULT,
                              {.players = {1, 2, 3, 4, 5, 6}, .game_params = {.client_version = {1}}}));
    ASSERT_TRUE(Await([] { return HasResult(); }));
    EXPECT_EQ(Message(), TextOf("SYSTEM_TIPS_453"));
    HallScreens::Held<SettlementUI>()->battleCleanUI->btn_continue->clicked.Raise();
    EXPECT_TRUE(Await([] { return HallScreens::Held<SettlementUI>()->result.Active(); }));

    // The room behind it tells nothing of what comes late.
    Servers().Game().Send(Say(S2C_MESSAGE_TYPE::GVE_RANK_UP_LIST, {.cur_self_rank = 1}));
    ASSERT_TRUE(Await([] { return !Store<PopUpQueue>().anyUp_PopList.empty(); }));
    HallScreens::Held<SettlementUI>()->ok_button->clicked.Raise();
    EXPECT_TRUE(Await([] { return HallScreens::Held<SettlementGveRankTipsUI>().Active(); }));
}

using Fate = BattleRoadTest::Fate;
constexpr int32_t ready = C2S_MESSAGE_TYPE::READY_FINISH;
constexpr int32_t leave = C2S_MESSAGE_TYPE::QUIT_GAME;
constexpr int32_t result = C2S_MESSAGE_TYPE::GET_BATTLE_RESULT;
constexpr int32_t verify = C2S_MESSAGE_TYPE::FRAME_VERIFY;

class TroubledRoomRoadTest : public TroubledBattleRoadTest {};

// Whoever leaves is the quickest way through.
TEST_P(TroubledRoomRoadTest, LeadsBack) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Spoil(GetParam());
    ASSERT_TRUE(Fight("gve_room"));
    const int32_t begun = TimeUtils::GetCurrentTimeIndex();
    ASSERT_TRUE(Await([&] {
        Meddle();
        return TimeUtils::GetCurrentTimeIndex() > begun + 2 * BATTLE_DEFINE::FRAME_RATE;
    }));
    GiveUp();
    ASSERT_TRUE(ComeBack());
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.current_game_mode, GameMode::no_in_game);
    EXPECT_FALSE(BattleCanvasUI::Instance());
}
INSTANTIATE_TEST_SUITE_P(When, TroubledRoomRoadTest,
                         testing::ValuesIn(std::to_array<BattleRoadTest::Trouble>({
                             {"its players are cut off", ready, Fate::CutOff, 1},
                             {"it is cut off", verify, Fate::CutOff, 1},
                             {"its end is lost", leave, Fate::Lost, 1},
                             {"its end is cut off", leave, Fate::CutOff, 1},
                             {"its result is lost once", result, Fate::Lost, 1},
                             {"its result is never told", result, Fate::Lost, 100},
                             {"its result is cut off", result, Fate::CutOff, 1},
                             {"its result is refused", result, Fate::Refused, 100},
                             {"its result is told late", result, Fate::AnsweredLate, 1},
                         })),
                         TroubledRoomRoadTest::NameOf);

}  // namespace
}  // namespace game
