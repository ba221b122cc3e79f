#include <gmock/gmock.h>

#include "app/rooms/room_call.h"
#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/people/friends.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/user_db_manager.h"
#include "app/trials/hear.h"
#include "net/messages/honours.h"
#include "net/messages/items.h"
#include "net/messages/pvp.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/pvp/pvp_events.h"
#include "ui/pvp/pvp_match_success_ui.h"
#include "ui/pvp/pvp_prepare_2v2_ui.h"
#include "ui/pvp/pvp_prepare_rank_ui.h"
#include "ui/pvp/pvp_random_event_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

constexpr int32_t self = 812, other = 5;

class DuelScreensTest : public ScreenTest {
  protected:
    template <class Screen, class Open>
    Screen& OpenScreen(const Open& open) {
        LoadScene("main");
        HallScreens::Open<Screen>(open);
        EXPECT_TRUE(Wait([] { return HallScreens::Held<Screen>().Active(); }));
        sent.clear();
        return *HallScreens::Held<Screen>();
    }
    static RoomView RoomOf(GameMode mode, bool is_match, std::vector<int32_t> ranks) {
        S2C_PVPRoomInfo room{.room_id = 7, .room_leader_session_id = self, .is_match = is_match};
        room.mode = static_cast<int32_t>(mode);
        const int32_t players[] = {self, other};
        for (size_t seat = 0; seat < ranks.size(); ++seat) {
            room.sites.push_back(players[seat]);
            S2C_RoomPlayerInfo player{.session_id = players[seat], .is_ready = true};
            player.rank_level_info.rank_level = ranks[seat];
            room.player_state_list.push_back(player);
        }
        return ViewOf(room);
    }
};

TEST_F(DuelScreensTest, WhoIsRankedSeesHisWayAndLooksForAnOpponent) {
    auto& screen = OpenScreen<PvpPrepareRankUI_V2>(
        [](PvpPrepareRankUI_V2& ranked) { ranked.Open(*Rooms::RulesOf(GameMode::pvp_1v1_rank)); });
    EXPECT_FALSE(screen.start_match_button.Active()) << "there's no room yet";
    Store<PvpRanks>().SetPvpRankInfo(
        {.normal_rank_info = {.rank_level_info = {.rank_level = 2, .rank_star = 3}, .protect_point = 40},
         .box_drawn_list = {1, 2, 3}});
    EVENT_DEFINE::REFRESF_PVP_RANK.Raise();
    EXPECT_GT(screen.rewardIcons->Count, 0);
    EXPECT_EQ(screen.standings_point_text->Value(), "40/80");
    EXPECT_NE(screen.need_win_count_text->Value().find('2'), std::string::npos) << "one beyond the last star";
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_1v1_rank, false, {2}), false);
    Press(screen.start_match_button);
    EXPECT_THAT(sent, Contains(ask::PVP_START_MATCHING.id));
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_1v1_rank, true, {2}), false);
    EXPECT_FALSE(screen.start_match_button.Active());
    EXPECT_TRUE(screen.cancel_match_button.Active());
    EXPECT_FALSE(screen.ranking_button->Interactable());
    // Other records change nothing of how long he waits.
    now += 65'000;
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_1v1_rank, true, {2}), false);
    runtime.Frame();
    EXPECT_NE(screen.matching_text->Value().find("00:01:0"), std::string::npos)
        << screen.matching_text->Value();
    // Who leaves waits no longer when he comes back.
    screen.Close();
    screen.Open(*Rooms::RulesOf(GameMode::pvp_1v1_rank));
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_1v1_rank, false, {2}), false);
    EXPECT_FALSE(screen.matching_text.Active());
}

TEST_F(DuelScreensTest, ANewSeasonIsTold) {
    auto& screen = OpenScreen<PvpPrepareRankUI_V2>(
        [](PvpPrepareRankUI_V2& ranked) { ranked.Open(*Rooms::RulesOf(GameMode::pvp_1v1_rank)); });
    now += int64_t{200} * 24 * 3600 * 1000;  // a season takes half a year
    runtime.Frame();
    EXPECT_THAT(sent, Contains(ask::PVP_GET_RANK_INFO.id)) << "the server tells of its end who asks";
    for (const int32_t arena : {0, 1})
        game::Hear(answer::SEASON_CHANGE_INFO, {.now_season_id = 5, .arena_type = arena});
    const PvpRankSeasonChangeUI& news = *screen.pvpRankSeasonChangeUI;
    for (const char* told :
         {"第 4 赛季  普通对战", "第 5 赛季  普通对战", "第 4 赛季  公平竞技", "第 5 赛季  公平竞技"}) {
        EXPECT_EQ(news.season_text->Value(), told);
        WaitForNextTap();
        Press(news.continue_button);
    }
    EXPECT_FALSE(news.Object().Active());
}

TEST_F(DuelScreensTest, ARefusedArenaIsTheOldOneAgain) {
    auto& screen = OpenScreen<PvpPrepareRankUI_V2>(
        [](PvpPrepareRankUI_V2& ranked) { ranked.Open(*Rooms::RulesOf(GameMode::pvp_1v1_rank)); });
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_1v1_rank, false, {0}), false);
    Press(screen.chaos_mode_button);
    EXPECT_THAT(sent, Not(Contains(ask::PVP_CREATOR_ROOM.id))) << "he is there";
    Press(screen.equity_mode_button);
    EXPECT_THAT(sent, Contains(ask::PVP_CREATOR_ROOM.id));
    EXPECT_FALSE(screen.start_match_button.Active());
    game::Hear(answer::PVP_CREATOR_ROOM_FINISH_ERROR, {.error_code = 2130});
    EXPECT_TRUE(screen.start_match_button.Active());
    EXPECT_EQ(screen.chaos_mode_button->CurrentStyle(), Button::Style::Chosen);
    // After a refused search he can begin another one at once.
    Press(screen.start_match_button);
    game::Hear(answer::WPVP_START_MATCHING_ERROR, {.error_code = 2130});
    sent.clear();
    Press(screen.start_match_button);
    EXPECT_THAT(sent, Contains(ask::PVP_START_MATCHING.id));
}

// The server takes his room for the arena that he has asked for last.
TEST_F(DuelScreensTest, NobodySearchesInAnotherArenaThanTheOneThatHeSees) {
    auto& screen = OpenScreen<PvpPrepareRankUI_V2>(
        [](PvpPrepareRankUI_V2& ranked) { ranked.Open(*Rooms::RulesOf(GameMode::pvp_1v1_rank)); });
    Press(screen.equity_mode_button);
    Store<Rooms>().current = Rooms::RulesOf(GameMode::pvp_1v1_rank);
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_1v1_rank, false, {2}), false);  // from before
    EXPECT_EQ(screen.equity_mode_button->CurrentStyle(), Button::Style::Chosen);
    Rooms::Forget();
}

TEST_F(DuelScreensTest, PartnersOfVeryDifferentRanksDontMatch) {
    auto& screen = OpenScreen<PvpPrepare2v2UI>(
        [](PvpPrepare2v2UI& teams) { teams.Open(*Rooms::RulesOf(GameMode::pvp_nvn)); });
    EXPECT_TRUE(screen.enterUI.Active());
    for (const bool is_too_good : {false, true}) {
        screen.UpdatePlayerUI(RoomOf(GameMode::pvp_nvn, false, {0, is_too_good ? 5 : 2}), false);
        EXPECT_FALSE(screen.enterUI.Active());
        EXPECT_EQ(screen.roomUI->cannot_match_button.Active(), is_too_good);
        EXPECT_EQ(screen.roomUI->roomUI->start_game_button.Active(), !is_too_good);
    }
    // Nor after a start that was refused.
    const BasicRoomUI& room = *screen.roomUI->roomUI;
    room.object_channel.SetActive(true);
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_nvn, false, {0, 2}), false);
    EXPECT_FALSE(room.object_channel.Active()) << "there's no place for others";
    Press(room.start_game_button);
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_nvn, false, {0, 5}), false);
    for (int second = 0; second < 6; ++second) runtime.Frame(1);
    EXPECT_FALSE(room.start_game_button.Active());
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_nvn, true, {0, 2}), false);
    EXPECT_TRUE(screen.roomUI->matching_gob.Active());
    EXPECT_FALSE(screen.roomUI->roomUI->start_game_button.Active());

    room.inviteUI->Open();
    sent.clear();
    Strike(engine::Key::Escape);
    EXPECT_FALSE(room.inviteUI.Active());
    EXPECT_THAT(sent, testing::IsEmpty());
    Strike(engine::Key::Escape);
    EXPECT_THAT(sent, ElementsAre(ask::PVP_CANCEL_MATCHING.id));
}

// Chats know them as duels, and lead into the room.
TEST_F(DuelScreensTest, TeamsCallOthers) {
    constexpr int32_t duels = 4;
    const RoomRules& teams = *Rooms::RulesOf(GameMode::pvp_nvn);
    const RoomInfoVO call = CallOf(teams, RoomOf(GameMode::pvp_nvn, false, {0}));
    EXPECT_EQ(call.game_mode, duels);
    EXPECT_EQ(Rooms::CalledAs(static_cast<RecordChatGameMode>(call.game_mode)), &teams);
}

TEST_F(DuelScreensTest, NobodyIsKnownUntilTheBattle) {
    auto& screen = OpenScreen<PvpMatchSuccessUI>([&](PvpMatchSuccessUI& found) {
        found.Open({.players = {{.session_id = 7, .name = "one", .is_blue_team = true},
                                {.session_id = 8, .name = "two", .is_blue_team = true},
                                {.session_id = other, .name = "friend"},
                                {.session_id = self, .name = "self"}},
                    .match_end_time = now + 15'000},
                   false, true);
    });
    for (const Widget<PvpMatchPlayerItem>& place : screen.playerItems)
        EXPECT_FALSE(place->player_name.Active());
}

TEST_F(DuelScreensTest, WhoLeavesHisTeamBeginsNothingMoreThere) {
    auto& screen = OpenScreen<PvpPrepare2v2UI>(
        [](PvpPrepare2v2UI& teams) { teams.Open(*Rooms::RulesOf(GameMode::pvp_nvn)); });
    const BasicRoomUI& room = *screen.roomUI->roomUI;
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_nvn, false, {0, 2}), false);
    EXPECT_TRUE(room.start_game_button->Interactable());
    Press(room.quit_button);
    screen.UpdatePlayerUI(RoomOf(GameMode::pvp_nvn, false, {0, 2}), false);  // as it was before
    EXPECT_FALSE(room.start_game_button->Interactable());
    for (int second = 0; second < 3; ++second) runtime.Frame(1);
    EXPECT_TRUE(room.start_game_button->Interactable()) << "the server has said nothing";
}

// Nobody can tell them from people by how they agree.
TEST_F(DuelScreensTest, RobotsAgreeAfterAWhile) {
    constexpr int32_t robot = -90'003;
    auto& screen = OpenScreen<PvpMatchSuccessUI>([&](PvpMatchSuccessUI& found) {
        found.Open({.is_rank = true,
                    .players = {{.session_id = self, .is_blue_team = true}, {.session_id = robot}},
                    .match_end_time = now + 15'000},
                   false, false);
    });
    const auto& light = screen.playerItems[2]->ready_gob;
    EXPECT_FALSE(light.Active());
    ASSERT_TRUE(Wait([&] { return light.Active(); }));
    game::Hear(answer::PVP_CONFIRMED_PLAYERS, {.session_ids = {self}});
    EXPECT_TRUE(light.Active());
    EXPECT_TRUE(screen.playerItems[1]->ready_gob.Active());
}

TEST_F(DuelScreensTest, WhoHasNotAgreedInTimeReadsWhyTheMatchIsOver) {
    for (const bool agrees : {true, false}) {
        auto& screen = OpenScreen<PvpMatchSuccessUI>([&](PvpMatchSuccessUI& found) {
            found.Open({.players = {{.session_id = self}, {.session_id = other}}, .match_end_time = now},
                       false, false);
        });
        if (agrees) Press(screen.confirm_button);
        PvpMatchSuccessUI::Fail();
        EXPECT_FALSE(HallScreens::Held<PvpMatchSuccessUI>().Active());
        EXPECT_EQ(RowIn<Text>(MainSceneCanvasUI::Instance()->tipUI->Object()) != nullptr, !agrees);
    }
}

// Nobody could close it.
TEST_F(DuelScreensTest, AMatchThatEndsWhileItsScreenLoadsIsNotSeen) {
    LoadScene("main");
    const auto found = [] { return HallScreens::Held<PvpMatchSuccessUI>(); };
    PvpMatchSuccessUI::Show({.players = {{.session_id = self}, {.session_id = other}}}, false, true);
    ASSERT_FALSE(found());
    PvpMatchSuccessUI::End();
    ASSERT_TRUE(Wait([&] { return static_cast<bool>(found()); }));
    EXPECT_FALSE(found().Active());
    PvpMatchSuccessUI::Show({.players = {{.session_id = self}, {.session_id = other}}}, false, true);
    EXPECT_TRUE(found().Active());
}

TEST_F(DuelScreensTest, AnEventWhoseBattleBeginsWhileItLoadsIsNotSeen) {
    LoadScene("main");
    const auto event = [] { return HallScreens::Held<PvpRandomEventUI>(); };
    PvpRandomEventUI::RollInHall();
    ASSERT_FALSE(event());
    PvpRandomEventUI::CloseInHall();
    ASSERT_TRUE(Wait([&] { return static_cast<bool>(event()); }));
    EXPECT_FALSE(event().Active());
}

TEST_F(DuelScreensTest, WhoWantsToBeAFriendDoesNotCoverTheEvents) {
    LoadScene("main");
    UserDBManager::Instance().is_init_main_ui_control = true;
    Store<Friends>().friendApplyList = {{.session_id = 90001, .name = "白露"}};
    PvpRandomEventUI::RollInHall();
    const auto event = [] { return HallScreens::Held<PvpRandomEventUI>(); };
    ASSERT_TRUE(Wait([&] { return event().Active(); }));
    MainSceneCanvasUI& hall = *MainSceneCanvasUI::Instance();
    hall.RefreshFriendApplyTipsUI(false);
    ASSERT_TRUE(hall.friendApplyTipUI_alone.Active());
    EXPECT_GT(event()->Object().Parent()->SiblingIndex(),
              hall.friendApplyTipUI_alone->Object().SiblingIndex());
    UserDBManager::Instance().is_init_main_ui_control = false;
}

TEST_F(DuelScreensTest, ARunSaysWhatCanBeDone) {
    const auto& screen = OpenScreen<PvpPrepare2v2UI>(
        [](PvpPrepare2v2UI& teams) { teams.Open(*Rooms::RulesOf(GameMode::pvp_nvn)); });
    const auto& run = screen.enterUI;
    const struct {
        bool joined;
        int32_t wins, losses;
        bool can_join, has_ticket, can_match;
    } runs[] = {
        {false, 0, 0, true, false, false},
        {true, 2, 2, false, false, true},
        {true, 2, 3, true, true, false},
        {true, 7, 0, true, true, false},
    };
    for (const auto& one : runs) {
        SCOPED_TRACE(one.wins * 10 + one.losses);
        game::Hear(answer::PVP_2V2_INFO,
                   {.joined = one.joined, .win_times = one.wins, .lose_times = one.losses});
        EXPECT_EQ(run->join_button.Active(), one.can_join);
        EXPECT_EQ(run->ticket_gob.Active(), one.has_ticket);
        EXPECT_EQ(run->match_button.Active(), one.can_match);
        EXPECT_EQ(run->team_room_button.Active(), one.can_match);
    }
    Press(screen.help_button);
    const auto rules = [] { return HallScreens::Held<HelpTipUI>(); };
    ASSERT_TRUE(Wait([&] { return rules().Active(); }));
    EXPECT_THAT(rules()->desc_text->Value(), HasSubstr("输三场")) << "ranks have other rules";
    rules()->Close();
    EXPECT_THAT(run->ticket_text->Value(), HasSubstr("30 勾玉"));
    sent.clear();
    Press(run->join_button);
    EXPECT_THAT(sent, Contains(1939)) << "a ticket";
    game::Hear(answer::BUY_ITEM_ERROR, {.error_code = 1901});
    game::Hear(answer::BUY_ITEM);
    EXPECT_THAT(sent, Not(Contains(1912))) << "for something else that he has bought";
    MainSceneCanvasUI::Instance()->error_ui.SetActive(false);
    sent.clear();
    Store<Backpack>().items = {{.pid = 100470, .num = 1}};  // its answer was lost
    Press(run->join_button);
    EXPECT_THAT(sent, ElementsAre(1912)) << "nothing is bought twice";
    game::Hear(answer::PVP_2V2_INFO, {.joined = true, .lose_times = 3});
    EXPECT_THAT(run->ticket_text->Value(), Not(HasSubstr("勾玉"))) << "he has paid already";
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_THAT(sent, Contains(ask::PVP_2V2_INFO.id)) << "what was on its way is lost";
}

TEST_F(DuelScreensTest, NothingWaitsForARoomThatIsThere) {
    auto& screen = OpenScreen<PvpPrepare2v2UI>(
        [](PvpPrepare2v2UI& teams) { teams.Open(*Rooms::RulesOf(GameMode::pvp_nvn)); });
    const auto& run = screen.enterUI;
    Hear(EVENT_DEFINE::PVP_2V2_OPEN_ROOM_UI, engine::Callback<void()>([&screen] { screen.OpenRoom(); }));
    game::Hear(answer::PVP_2V2_INFO, {.joined = true});
    Press(run->team_room_button);
    run->Open();
    game::Hear(answer::PVP_2V2_INFO, {.joined = true});
    EXPECT_TRUE(run->match_button->Interactable() && run->team_room_button->Interactable());
}

TEST_F(DuelScreensTest, TheLightStopsAtTheEvent) {
    auto& screen = OpenScreen<PvpRandomEventUI>([](PvpRandomEventUI& events) { events.Open(4, false); });
    EXPECT_FALSE(screen.result_gob.Active());
    ASSERT_TRUE(Wait([&] { return screen.result_gob.Active(); }));
    for (size_t place = 0; place < screen.events.size(); ++place)
        EXPECT_EQ(screen.events[place]->chosen_gob.Active(), place == 4);
    screen.Open(0, true);
    EXPECT_TRUE(screen.result_gob.Active()) << "at once";
    EXPECT_TRUE(screen.events[0]->chosen_gob.Active());
}

}  // namespace
}  // namespace game
