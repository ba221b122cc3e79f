#include "tests/app/road/together_test.h"

#include <algorithm>
#include <chrono>
#include <gmock/gmock.h>
#include <string_view>

#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/shared_events.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/developer.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/raid_room.h"
#include "net/messages/rooms.h"
#include "net/messages/tower.h"
#include "net/messages/win_or_die.h"
#include "tests/ui/seen_rows.h"
#include "tools/local_server/pvp/matching.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/chat/user_emoji_list_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/cosmetics/user_emoji_ui.h"
#include "ui/gve/room_player_ui.h"
#include "ui/players/player_info.h"
#include "ui/pvp/pvp_events.h"
#include "ui/settlement/settlement_ui.h"
#include "ui/team_preparation/editors.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

class TogetherRoadTest : public TogetherTest {
  protected:
    // Without one, sample players come after ten seconds, which is news of the room.
    static constexpr const char* password = "ben";
    // He is ready in the room that the guest has opened, and both have heard of it: no news of that is on its
    // way.
    void Meet(Guest& guest) {
        constexpr int32_t four_seats = 4;  // a level
        guest.Ask(ask::CREATOR_ROOM, {.pass_word = password, .level = four_seats});
        Server::Send(ask::JOIN_ROOM,
                     {.room_id = guest.Told(answer::CREATOR_ROOM).room_id, .pass_word = password});
        Server::Send(ask::PLAYER_READY, {.is_ready = true});
        ASSERT_TRUE(Await([&] {
            const auto members = guest.Told(answer::ROOM_INFO).player_state_list;
            const auto& seen = Rooms::Present().members;
            return members.size() == 2 && members[1].is_ready && seen.size() == 2 && seen[1].is_ready;
        }));
    }
    void Fight(Guest& guest) {
        guest.Ask(ask::START_BATTLE);
        guest.Ask(ask::READY_FINISH);
        // No battle is over before its server has answered a ping: without that, the way back takes another
        // connection, on which he misses what his friends do at once.
        ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING") && Server::IsConnected(); }));
        BattleStage::Instance().Clear();
    }
};

// His room closes, and opens again when the server still has his place.
TEST_F(TogetherRoadTest, ALostConnectionLeadsBackIntoTheRoom) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    LoseConnection();
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    EXPECT_TRUE(Rooms::Present().Find(ben.id));
    EXPECT_EQ(ben.Told(answer::ROOM_INFO).player_state_list.size(), 2u);
}

// The word that it begins is lost with the connection.
TEST_F(TogetherRoadTest, ALostConnectionLeadsIntoTheBattleThatHasBegunMeanwhile) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    LoseConnection();
    ben.Ask(ask::START_BATTLE);
    ben.Ask(ask::READY_FINISH);
    EXPECT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
}

// He has signed in there, so for the server he is in his room, and ready.
TEST_F(TogetherRoadTest, OnTheStartScreenHisRoomAndItsBattleWaitUntilHeIsInTheHall) {
    const auto stays = [&] {
        // With this answer he has heard all that was told before.
        Store<UserCurrentDBVO>().all_servers.clear();
        Server::Send(ask::GET_SERVER_LIST);
        const bool has_heard = Await([] { return !Store<UserCurrentDBVO>().all_servers.empty(); });
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        return has_heard && Game::Instance()->IsState("GAME_STATE_LOGO") && !Rooms::Current();
    };
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    Game::Instance()->SetState("GAME_STATE_LOGO");  // by the settings
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_LOGO"); }));
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    EXPECT_TRUE(stays());

    Start();
    ASSERT_TRUE(ReachStartButton());
    ben.Ask(ask::START_BATTLE);
    ben.Ask(ask::READY_FINISH);
    EXPECT_TRUE(stays());
    Touch(LogoSceneCanvasUI::Instance()->userLoginUI->start_game_button);
    EXPECT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
}

TEST_F(TogetherRoadTest, WhoLeavesInTheMomentInWhichItsLeaderBeginsIsInTheHallAndReadsNothing) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return HallScreens::Held<RoomPlayerUI>().Active(); }));
    ben.Ask(ask::START_BATTLE);
    HallScreens::Held<RoomPlayerUI>()->roomUI->quit_button->clicked.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    EXPECT_EQ(Message(), "");
}

// He has left one room, and is in another one when the next frame comes.
TEST_F(TogetherRoadTest, OnlyHisOwnRoomIsLeftAndTheNextOneSeenAtOnce) {
    constexpr std::string_view room_state = "GAME_STATE_GVE_PREPAER";
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return HallScreens::Held<RoomPlayerUI>().Active(); }));
    const auto hear = [](int32_t type, const Payload& data) {
        S2C_MessageVO message;
        message.type = type;
        message.data = data;
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    };
    hear(answer::MGVE_QUIT_ROOM_FINISH, {});
    EXPECT_TRUE(Rooms::Current()) << "he has only closed the lobby of another mode";
    S2C_RoomInfo next = Rooms::Of<S2C_RoomInfo>();
    ++next.room_id;
    hear(answer::QUIT_ROOM_FINISH, {});
    hear(answer::ROOM_INFO, next);
    for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    EXPECT_TRUE(Game::Instance()->IsState(room_state));
    EXPECT_EQ(HallScreens::Held<RoomPlayerUI>()->roomUI->Room().room_id, next.room_id);
}

// His computer has slept, and the server has given his place away. The connection is whole all the while.
TEST_F(TogetherRoadTest, WhoHasLostHisRoomIsLedOutAndReadsIt) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    Servers().Game().Do([] {
        GameService& service = Servers().Service();
        GameService::Clock::time_point now = service.Now();
        for (int second = 0; second < 12; ++second) service.Tick(now += std::chrono::seconds(1));
    });
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    EXPECT_EQ(Message(), TextOf("ROOM_LOST"));
    EXPECT_FALSE(Rooms::Current());
}

TEST_F(TogetherRoadTest, WhoGoesElsewhereKeepsHisPlaceUntilItsNewsLeadHimBack) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben"), cara(Servers(), "cara");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_MAIL");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIL"); }));
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_PVP_2V2_PREPAER");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_PVP_2V2_PREPAER"); }));
    EVENT_DEFINE::PVP_2V2_BACK_MAIN_UI.Raise();
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    cara.Ask(ask::JOIN_ROOM, {.room_id = Rooms::Present().room_id, .pass_word = password});
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    EXPECT_EQ(Rooms::Present().members.size(), 3u);
}

TEST_F(TogetherRoadTest, WhoFightsAloneIsNotReadyMeanwhileAndComesBackIntoHisRoom) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    FindBattle("story")->start(1);
    ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
    EXPECT_FALSE(ben.Told(answer::ROOM_INFO).player_state_list.at(1).is_ready);
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
}

TEST_F(TogetherRoadTest, WhoFightsAloneLooksForNoDuelMeanwhileAndSeesThatAfterwards) {
    constexpr std::string_view lobby = "GAME_STATE_RANK_PVP_PREPAER";
    const auto is_searching = [] {
        bool searches = false;
        Servers().Game().Do(
            [&] { searches = Matching::Of(Servers().Service()).IsSearching(Rooms::Present().room_id); });
        return searches;
    };
    ASSERT_NO_FATAL_FAILURE(Enter());
    EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(lobby));
    ASSERT_TRUE(Await([] { return Rooms::Current() != nullptr; }));
    Server::Send(ask::PVP_START_MATCHING);
    ASSERT_TRUE(Await([] { return Rooms::Present().is_match; }));
    FindBattle("story")->start(1);
    ASSERT_TRUE(Await([&] { return CurrentState::Is("GAME_STATE_PLAYING") && !is_searching(); }));
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    ASSERT_TRUE(Await([&] { return IsThere(lobby); }));
    EXPECT_FALSE(Rooms::Present().is_match);
}

// Out of another one of the same mode, and from somebody's page.
TEST_F(TogetherRoadTest, WhoFollowsAnInvitationStandsInThatRoomWithItsChat) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const auto is_in_room_of = [&](const Guest& guest) {
        return IsThere("GAME_STATE_GVE_PREPAER") && Rooms::Present().Find(guest.id) &&
               HallScreens::Held<RoomPlayerUI>()->roomUI->Room().Find(guest.id) &&
               IsHeard(ChatDataManager::Instance().GetLobbyRoomChannelID());
    };
    Guest ben(Servers(), "ben"), cara(Servers(), "cara");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_TRUE(Await([&] { return is_in_room_of(ben); }));
    const std::string channel = ChatDataManager::Instance().GetLobbyRoomChannelID();
    ASSERT_NO_FATAL_FAILURE(Meet(cara));
    ASSERT_TRUE(Await([&] { return is_in_room_of(cara); }));
    EXPECT_TRUE(Await([&] { return !IsHeard(channel); })) << "of the room that he has left";

    ASSERT_TRUE(Await([] {
        const RoomMemberView* self = Rooms::Present().Find(Store<UserCurrentDBVO>().session_id);
        return self && self->is_ready;
    })) << "later news would lead him back";
    EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(cara.id, true);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_INDIVIDUAL_MAIN_PAGE"); }));
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    EXPECT_TRUE(Await([&] { return is_in_room_of(ben); }));
}

template <auto create, auto told, int32_t level = 1>
int32_t Open(Guest& leader) {
    leader.Ask(create, {.level = level});
    return leader.Told(told).room_id;
}
// Nobody comes there without an invitation.
int32_t OpenDuel(Guest& leader) {
    leader.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_1v1_friend)});
    const int32_t room = leader.Told(answer::PVP_UPDATE_ROOM_INFO).room_id;
    leader.Ask(ask::PVP_INVITE_FRIEND_JOINROOM,
               {.pvp_room_id = room, .friend_session_id = Store<UserCurrentDBVO>().session_id});
    return room;
}
int32_t OpenClimb(Guest& leader) {
    leader.Ask(ask::TOWER_CREATE_TEAM_ROOM, {.archive_index = 0, .difficulty = 1});
    return leader.Told(answer::TOWER_CREATE_TEAM_ROOM).room_id;
}
int32_t OpenYlqy(Guest& leader) {
    leader.Ask(ask::YING_LING_JOIN_ROOM, {.activity_id = 1});
    return leader.Told(answer::YING_LING_ROOM_INFO).room_id;
}

// Into a room of another mode. He reads on, comes there when he has read it, and its leader can begin.
TEST_F(TogetherRoadTest, WhoFollowsAnInvitationFromAResultIsLedThere) {
    constexpr int32_t first_phase = 1010;  // of raids
    const struct {
        GameMode mode;
        int32_t (*open)(Guest& leader);
    } rooms[] = {
        {GameMode::endless, Open<ask::ENDLESS_GVE_CREATE_ROOM, answer::ENDLESS_GVE_CREATE_ROOM>},
        {GameMode::mgve, Open<ask::MGVE_CREATE_ROOM, answer::MGVE_ROOM_INFO, 2>},
        {GameMode::bsyz, Open<ask::BSYZ_CREATE_ROOM, answer::BSYZ_CREATE_ROOM>},
        {GameMode::raid, Open<ask::RAID_CREATE_ROOM, answer::RAID_CREATE_ROOM, first_phase>},
        {GameMode::pvp_1v1_friend, OpenDuel},
        {GameMode::tower, OpenClimb},
        {GameMode::ylqy, OpenYlqy},
    };
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben"), cara(Servers(), "cara");
    const auto is_with_her = [&] { return Rooms::Present().Find(cara.id) != nullptr; };
    for (const auto& [mode, open] : rooms) {
        const RoomRules& rules = *Rooms::RulesOf(mode);
        SCOPED_TRACE(rules.prepare);
        ASSERT_NO_FATAL_FAILURE(Meet(ben));
        ASSERT_NO_FATAL_FAILURE(Fight(ben));
        RunInBattle([] { BaseGameDataInBattleManager::Of(GameMode::gve)->Gameover(true); });
        ASSERT_TRUE(GoOn(rules.prepare, [&, open = open] {
            if (!HallScreens::Held<SettlementUI>().Active() || is_with_her()) return;
            rules.join(open(cara), "");
            ASSERT_TRUE(Await(is_with_her, 10));
            for (int frame = 0; frame < 3; ++frame) runtime.Frame();
            EXPECT_TRUE(IsThere("GAME_STATE_GVE_SETTLEMENT"));
        }));
        ASSERT_TRUE(is_with_her());
        Rooms::Current()->ready(true);
        EXPECT_TRUE(Await([] { return Rooms::Present().IsAllReady(); }));
    }
}

// He has closed his client, or it has crashed: the others fight on, and he finds them again.
TEST_F(TogetherRoadTest, AClientThatStartsAgainFindsItsBattle) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_NO_FATAL_FAILURE(Fight(ben));
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    CloseClient();
    Start();
    int frame = 0;
    const auto plays = [] {
        return CurrentState::Is("GAME_STATE_PLAYING") &&
               BattleSyncFrameManager::Instance().state() == SyncFrameState::NORMAL;
    };
    ASSERT_TRUE(Await([&] {
        if (!plays() && frame++ % 4 == 0) MakeMove();
        return plays();
    }));
    EXPECT_TRUE(PlayerInGameManager::Instance()->player_session_ids.Contains(self));
    EXPECT_TRUE(PlayerInGameManager::Instance()->player_session_ids.Contains(ben.id));
    const size_t played = ben.Frames().size();
    ASSERT_TRUE(Await([&] { return static_cast<size_t>(TimeUtils::GetCurrentTimeIndex()) > played; }));
}

TEST_F(TogetherRoadTest, WhoWaitsForOthersOrForHisConnectionReadsIt) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ben.Ask(ask::START_BATTLE);
    const auto reads = [](const char* text) {
        const auto* cover = BattleCleanSceneCanvasUI::Instance();
        return cover && cover->logoStateUI->way_text->Value() == TextOf(text);
    };
    ASSERT_TRUE(Await([&] { return reads("LOADING_OTHERS"); }));
    LoseConnection();
    EXPECT_TRUE(Await([&] { return reads("LOADING_CONNECTION"); }));
}

// On a slow line the hall has asked for it twice.
TEST_F(TogetherRoadTest, WhoHearsOfHisBattleOnceMoreStillComesThere) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    const Game& game = *Game::Instance();
    ben.Ask(ask::START_BATTLE);
    ASSERT_TRUE(Await([&] { return game.scenes.IsEnteringBattle(); }));
    ASSERT_TRUE(Await([&] { return !game.scenes.IsEnteringBattle(); }));
    S2C_MessageVO again;
    again.type = answer::START_BATTLE_INFO;
    again.data = S2C_StartBattleInfo{.battle_room_id = Rooms::Present().room_id,
                                     .ip_address = game.battle_server_ip_address,
                                     .port = game.battle_server_port,
                                     .battle_level = 4};
    UDPNetManager::Instance().LocalServerMessageInvoke(again);
    ben.Ask(ask::READY_FINISH);
    EXPECT_TRUE(Await(
        [] { return CurrentState::Is("GAME_STATE_PLAYING") && !BattleCleanSceneCanvasUI::Instance(); }));
}

// It has ended and begun anew: nobody waits for frames that never come.
TEST_F(TogetherRoadTest, WhoseServerHasLostTheBattleReadsThatItIsOver) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_NO_FATAL_FAILURE(Fight(ben));
    Servers().Game().Do([&] { Servers().Service().rooms.relay.Leave(self); });
    LoseConnection();
    ASSERT_TRUE(Await([] {
        const BattleCanvasUI* canvas = BattleCanvasUI::Instance();
        return canvas && canvas->syncErrorUI.Active();
    }));
    EXPECT_EQ(BattleCanvasUI::Instance()->syncErrorUI->desc_text->Value(), TextOf("KEY_ERROR_1"));
    std::vector<std::string> tips;
    const engine::Callback<void(std::string_view)> hear(
        [&](std::string_view tip) { tips.emplace_back(tip); });
    EVENT_DEFINE::TIPS.Listen(hear);
    for (double left = 4; left > 0; left -= runtime.Clock().delta) runtime.Frame();
    EVENT_DEFINE::TIPS.Ignore(hear);
    EXPECT_THAT(tips, testing::IsEmpty()) << "he has nothing to wait for";
    Touch(BattleCanvasUI::Instance()->syncErrorUI->close_button);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

// The client joins the room of somebody else, and fights beside him.
TEST_F(TogetherRoadTest, AClientFightsBesideAGuest) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const int32_t self = Store<UserCurrentDBVO>().session_id;
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_NO_FATAL_FAILURE(Fight(ben));
    EXPECT_THAT(ben.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH).sites,
                testing::ElementsAre(ben.id, self, -1, -2));

    // What he does there happens here.
    ben.Command({static_cast<int32_t>(FrameSyncActionType::quit_game)});
    EXPECT_TRUE(Await([&] { return !PlayerInGameManager::Instance()->player_session_ids.Contains(ben.id); }));
    EXPECT_TRUE(PlayerInGameManager::Instance()->player_session_ids.Contains(self));
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));

    // News of his room lead him back there, and they can fight again.
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    Server::Send(ask::PLAYER_READY, {.is_ready = true});
    EXPECT_TRUE(Await([] { return Rooms::Present().members.size() == 2 && Rooms::Present().IsAllReady(); }));
}

// The news of his friend leads him back, and both can begin again.
TEST_F(TogetherRoadTest, WhoseBattleHasBrokenWaitsInTheHallForHisRoom) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_NO_FATAL_FAILURE(Fight(ben));
    EVENT_DEFINE::FORCE_BATTLE_RESULT.Raise();
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    ben.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true});
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GVE_PREPAER"); }));
    Server::Send(ask::PLAYER_READY, {.is_ready = true});
    EXPECT_TRUE(Await([&] {
        const auto members = ben.Told(answer::ROOM_INFO).player_state_list;
        return members.size() == 2 && members[1].is_ready;
    }));
}

// One opens a room on his screen, another one joins; they fight, and both are back in it.
TEST_F(TogetherRoadTest, TwoMeetFightAndComeBackIntoTheirRoom) {
    constexpr std::string_view room_state = "GAME_STATE_GVE_PREPAER";
    ASSERT_NO_FATAL_FAILURE(Enter());
    Server::Send(ask::UNLOCK_ALL_BATTLE_LEVEL);
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_GVE_CREATROOM");
    ASSERT_TRUE(GoOn(room_state));

    Guest ben(Servers(), "ben");
    const auto rooms = ben.Ask(ask::GET_ROOM_LIST, answer::GET_ROOM_LIST, {.count = 50}).room_list;
    const int32_t id = Rooms::Present().room_id;
    const auto listed = std::ranges::find(rooms, id, &S2C_LobbyRoomInfo::room_id);
    ASSERT_NE(listed, rooms.end());
    EXPECT_EQ(listed->members.at(0).name, Store<UserCurrentDBVO>().name);
    ben.Ask(ask::JOIN_ROOM, {.room_id = id});
    const Widget<RoomPlayerUI> screen = HallScreens::Held<RoomPlayerUI>();
    const BasicRoomUI& room = *screen->roomUI;
    ASSERT_TRUE(Await([&] { return room.seats[1]->player_session_id() == ben.id; }));
    EXPECT_EQ(room.seats[1]->player_name->Value(), "ben");
    EXPECT_FALSE(room.start_game_button->Interactable());
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    ASSERT_TRUE(Await([&] { return room.start_game_button->Interactable(); }));

    ASSERT_NO_FATAL_FAILURE(WinTogether(ben, room.start_game_button, GameMode::gve, answer::START_BATTLE_INFO,
                                        ask::READY_FINISH));
    ben.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true});
    ben.Ask(ask::OBTAIN_ROOM_INFO);

    // Both go on in the same moment: news of the room are there before the answer that he asks for.
    S2C_MessageVO news;
    news.type = answer::ROOM_INFO;
    ASSERT_TRUE(GoOn(room_state, [&] {
        news.data = Rooms::Of<S2C_RoomInfo>();
        UDPNetManager::Instance().LocalServerMessageInvoke(news);
    }));
    ASSERT_TRUE(Await([] { return HallScreens::Held<RoomPlayerUI>().Active(); }));
    EXPECT_EQ(Rooms::Of<S2C_RoomInfo>().room_id, id);
    EXPECT_NE(Rooms::Present().Find(ben.id), nullptr);
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    // The hall is another one than before.
    EXPECT_TRUE(Await([] {
        return HallScreens::Held<RoomPlayerUI>()->roomUI->start_game_button->Interactable();
    })) << "they can begin again";
}

// From the level that brings some to the battle that has one less, and what the player sees of it.
TEST_F(TogetherRoadTest, AnEmojiThatIsUsedUpCostsOneEachTime) {
    constexpr int32_t emoji = 1400012, thing = 100701;
    const auto left = [] { return Store<Backpack>().GetItemNumByConfigyID(thing); };
    const auto page_shows = [&](std::string_view count) {
        EVENT_DEFINE::EDIT_EMOJIS.Raise(true);
        return Await([count] {
            const Widget<UserEmojiUI> page = HallScreens::Held<UserEmojiUI>();
            return page.Active() &&
                   RowIn<Text>(page->Object(), [count](const Text& text) { return text.Value() == count; });
        });
    };
    const auto win = [&](Guest& guest) {
        RunInBattle([] { BaseGameDataInBattleManager::Of(GameMode::gve)->Gameover(true); });
        guest.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true});
        guest.Ask(ask::OBTAIN_ROOM_INFO);
        return GoOn("GAME_STATE_GVE_PREPAER");
    };
    ASSERT_NO_FATAL_FAILURE(Enter());
    Servers().GetPlayers().Change(Store<UserCurrentDBVO>().session_id, [](Player& player) {
        player.character.level = 3;
        player.character.exp = player.levels[2].experience - 1;
    });
    Guest ben(Servers(), "ben");
    ASSERT_NO_FATAL_FAILURE(Meet(ben));
    ASSERT_NO_FATAL_FAILURE(Fight(ben));
    EXPECT_EQ(left(), 0);
    ASSERT_TRUE(win(ben));
    ASSERT_TRUE(Await([&] { return left() == 3; })) << "the next level brings some";

    ASSERT_TRUE(page_shows("x3"));
    ASSERT_TRUE(HallScreens::Held<UserEmojiUI>()->Change(0, emoji));
    HallScreens::Held<UserEmojiUI>()->Close();

    Server::Send(ask::PLAYER_READY, {.is_ready = true});
    ASSERT_TRUE(Await([&] { return ben.Told(answer::ROOM_INFO).player_state_list.at(1).is_ready; }));
    ASSERT_NO_FATAL_FAILURE(Fight(ben));
    const Widget<UserEmojiListUI> list = BattleHud::Current()->userEmojiListUI;
    list.SetActive(true);
    const EmojiSendItem& cell = *list->emoji_send_list[0];
    EXPECT_EQ(cell.text_num->Value(), "x3");
    ASSERT_TRUE(Await([] { return BattleSyncFrameManager::Instance().state() == SyncFrameState::NORMAL; }));
    cell.send_button->clicked.Raise();
    ASSERT_TRUE(Await([&] { return left() == 2; }));
    EXPECT_EQ(cell.text_num->Value(), "x2");
    ASSERT_TRUE(win(ben));
    EXPECT_TRUE(page_shows("x2"));
}

}  // namespace
}  // namespace game
