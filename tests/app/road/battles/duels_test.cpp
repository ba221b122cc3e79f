#include <algorithm>
#include <optional>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/handlers/listener.h"
#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/run_in_battle.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "tests/app/road/battles/battle_road_test.h"
#include "tests/support/guest.h"
#include "tests/ui/seen_rows.h"
#include "ui/battle/battle_stage.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_mode.h"
#include "ui/main/next_mode.h"
#include "ui/pvp/pvp_events.h"
#include "ui/pvp/pvp_match_success_ui.h"
#include "ui/pvp/pvp_number_of_people_choose_ui.h"
#include "ui/pvp/pvp_prepare_2v2_ui.h"
#include "ui/pvp/pvp_prepare_rank_ui.h"
#include "ui/pvp/pvp_prepare_ui.h"
#include "ui/pvp/pvp_random_event_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Client and server draw the same event from the number of a battle.
TEST_F(BattleRoadTest, EventsOfRankedDuelsChangeTheField) {
    const struct {
        int32_t event;
        GameMode mode;
        int32_t level;
    } cases[] = {{4, GameMode::angle_and_demon, 20}, {6, GameMode::pvp_1v1_rank, 21}};
    Start();
    ASSERT_EQ(Play(), "");
    for (const auto& duel : cases) {
        SCOPED_TRACE(duel.event);
        ASSERT_TRUE(Settle());
        SetSeed(7 + duel.event);
        ASSERT_TRUE(Fight("pvp_rank"));
        const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
        EXPECT_EQ(battle.current_game_mode, duel.mode);
        EXPECT_EQ(battle.battle_level, duel.level);
        EXPECT_TRUE(ComeBack());
    }
}

// He is led into it right after his login.
TEST_F(BattleRoadTest, WhoComesBackIntoADuelKnowsItsEvent) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    bool has_rolled = false;
    const auto fights = [&] {
        has_rolled |= HallScreens::Held<PvpRandomEventUI>().Active();
        return IsThere("GAME_STATE_PLAYING");
    };
    FindBattle("pvp_rank")->start(1);
    ASSERT_TRUE(Await(fights));
    EXPECT_TRUE(std::exchange(has_rolled, false));
    BattleSyncFrameManager::Instance().Stop();  // it ends in this client alone
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Await(fights));
    EXPECT_FALSE(has_rolled);
}

// Meanwhile the other one goes on, and the server tells of the room.
TEST_F(BattleRoadTest, WhoReadsTheResultOfAnEventIsLeftInPeace) {
    constexpr std::string_view result = "GAME_STATE_ANGLE_AND_DEMON_SETTLEMENT";
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    SetSeed(11);
    ASSERT_TRUE(Fight("pvp_rank"));
    ASSERT_EQ(BattleUserDBManager::Instance().userDB.current_game_mode, GameMode::angle_and_demon);
    bool is_told = false;
    EXPECT_TRUE(ComeBack("GAME_STATE_RANK_PVP_PREPAER", [&] {
        if (!HasResult() || std::exchange(is_told, true)) return;
        Rooms::Forget();
        Servers().Game().Do([] {
            RoomService& rooms = Servers().Service().rooms;
            rooms.TellAll(*rooms.Of(Store<UserCurrentDBVO>().session_id));
        });
        EXPECT_TRUE(Await([] { return Rooms::Current() != nullptr; }));
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        EXPECT_TRUE(IsThere(result)) << CurrentState::Name();
    }));
    EXPECT_TRUE(is_told);
}

// Each leads back to where it began: who has no partner any more chooses anew.
class DuelRoadTest : public ModeRoadTest {};

TEST_P(DuelRoadTest, LeadsBackToWhereItBegan) {
    const std::string_view battle = GetParam();
    const bool is_team = battle == "pvp_team_room";
    const std::string_view room = is_team                ? "GAME_STATE_MAIN"
                                  : battle == "pvp_room" ? "GAME_STATE_PVP_PREPAER"
                                                         : "GAME_STATE_RANK_PVP_PREPAER";
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Fight(GetParam()));
    RunInBattle([] {
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode)
            ->Gameover(false);
    });
    bool has_result = false;
    ASSERT_TRUE(ComeBack(room, [&] { has_result |= HasResult(); })) << CurrentState::Name();
    EXPECT_TRUE(has_result);
    EXPECT_TRUE(Rooms::Current());
    EXPECT_FALSE(Rooms::Present().is_match);
    EXPECT_TRUE(!is_team || Await([] { return HallScreens::Held<PvpNumberOfPeopleChooseUI>().Active(); }));
}
INSTANTIATE_TEST_SUITE_P(In, DuelRoadTest, testing::Values("pvp_room", "pvp_rank", "pvp_team_room"),
                         DuelRoadTest::NameOf);

TEST_F(BattleRoadTest, WhoLeavesADuelComesBackIntoTheHall) {
    constexpr std::string_view modes = "GAME_STATE_MODES", teams = "GAME_STATE_PVP_2V2_PREPAER";
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    for (const std::string_view duel : {std::string_view("GAME_STATE_RANK_PVP_PREPAER"),
                                        std::string_view("GAME_STATE_PVP_PREPAER"), teams}) {
        SCOPED_TRACE(duel);
        EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(modes));
        ASSERT_TRUE(Await([&] { return IsThere(modes); }));
        EVENT_DEFINE::SET_GAME_STATE.Raise(std::string(duel));
        ASSERT_TRUE(Await([&] { return IsThere(duel) && (duel == teams || Rooms::Current()); }));
        if (duel == teams) {
            EVENT_DEFINE::PVP_2V2_BACK_MAIN_UI.Raise();
        } else {
            Rooms::Current()->quit(Rooms::Present().room_id);
        }
        EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); })) << CurrentState::Name();
    }
}

// By hand, against somebody else.
class TwoDuellists : public BattleRoadTest {
  protected:
    void SetUp() override {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        ben.emplace(Servers(), "ben");
    }
    // Both are told of the battle, and the player wins it.
    void WinDuel() {
        bool has_begun = false;
        ASSERT_TRUE(Await([&] {
            const std::vector<int32_t> told = ben->Listen();
            return has_begun |= std::ranges::count(told, answer::PVP_START_BATTLE_INFO.id) > 0;
        }));
        ben->Ask(ask::PVP_READY_FINISH);
        ASSERT_TRUE(Await([] { return CurrentState::Is("GAME_STATE_PLAYING"); }));
        BattleStage::Instance().Clear();
        const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
        RunInBattle([&] {
            BaseGameDataInBattleManager::Of(battle.current_game_mode)->Gameover(battle.is_blue_team);
        });
        ben->Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = battle.is_blue_team});
        ben->Ask(ask::OBTAIN_ROOM_INFO);
    }

    std::optional<Guest> ben;
};

// The player presses "match", looks at somebody's page, agrees there, and sees his new star afterwards.
TEST_F(TwoDuellists, MeetFightAndSeeTheirStars) {
    Game::Instance()->SetState("GAME_STATE_RANK_PVP_PREPAER");
    const auto screen = [] { return HallScreens::Held<PvpPrepareRankUI_V2>(); };
    ASSERT_TRUE(Await([&] { return screen()->start_match_button.Active(); }));
    EXPECT_TRUE(Await([] { return IsHeard(ChatDataManager::Instance().GetLobbyRoomChannelID()); }));
    const int32_t stars = Store<PvpRanks>().pvp_rank_info.normal_rank_level_info.rank_star;
    Servers().GetPlayers().Change(Store<UserCurrentDBVO>().user_id, [](Player& player) {
        player.character.weekly_limit_info[1] = 100'000;  // all silver of the week
    });
    TapOn(*screen()->start_match_button);
    ASSERT_TRUE(Await([&] { return screen()->cancel_match_button.Active(); }));
    EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(ben->id, true);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_INDIVIDUAL_MAIN_PAGE"); }));
    ben->Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_1v1_rank)});
    ben->Ask(ask::PVP_START_MATCHING);
    const auto found = [] { return HallScreens::Held<PvpMatchSuccessUI>(); };
    ASSERT_TRUE(Await([&] { return found().Active() && found()->confirm_button->Interactable(); }));
    TapOn(*found()->confirm_button);
    ben->AskById(ask::PVP_MATCHING_CONFIRM, C2S_MatchingConfirm{.confirm = true});
    ASSERT_NO_FATAL_FAILURE(WinDuel());
    ASSERT_TRUE(ComeBack("GAME_STATE_RANK_PVP_PREPAER", [] {
        if (!HasResult()) return;
        const BattleCleanUI& result = *HallScreens::Held<SettlementUI>()->battleCleanUI;
        EXPECT_FALSE(result.reward_gob.Active() || result.hint_gob.Active()) << "it counts all the same";
    }));
    ASSERT_TRUE(
        Await([&] { return Store<PvpRanks>().pvp_rank_info.normal_rank_level_info.rank_star == stars + 1; }));
}

// A friend comes into the player's room, and is still there afterwards.
TEST_F(TwoDuellists, ComeBackIntoTheRoomOfFriends) {
    Game::Instance()->SetState("GAME_STATE_PVP_PREPAER");
    const auto screen = [] { return HallScreens::Held<PvpPrepare1v1UI>(); };
    ASSERT_TRUE(Await([&] { return screen().Active() && Rooms::Current(); }));
    EXPECT_TRUE(screen()->roomUI->inviteUI.Active()) << "he has come to invite somebody";
    Store<Friends>().friendApplyList = {{.session_id = ben->id, .name = "ben"}};
    EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS.Raise();
    EXPECT_FALSE(MainSceneCanvasUI::Instance()->friendApplyTipUI_alone.Active()) << "that waits";
    const int32_t room = Rooms::Present().room_id;
    Server::Send(ask::PVP_INVITE_FRIEND_JOINROOM, {.pvp_room_id = room, .friend_session_id = ben->id});
    bool is_invited = false;
    ASSERT_TRUE(Await([&] {
        const std::vector<int32_t> told = ben->Listen();
        return is_invited |= std::ranges::count(told, answer::PVP_INVITE_FRIEND_JOINROOM.id) > 0;
    }));
    ben->Ask(ask::PVP_JOIN_ROOM, {.room_id = room});
    ben->Ask(ask::PVP_PLAYER_READY, {.is_ready = true});
    ASSERT_TRUE(Await([&] { return screen()->roomUI->start_game_button->Interactable(); }));
    TapOn(*screen()->roomUI->start_game_button);
    ASSERT_NO_FATAL_FAILURE(WinDuel());
    ASSERT_TRUE(ComeBack("GAME_STATE_PVP_PREPAER"));
    EXPECT_EQ(Rooms::Present().room_id, room);
    EXPECT_TRUE(Rooms::Present().Find(ben->id));

    ben->Ask(ask::PVP_QUIT_ROOM, {.room_id = room});
    EXPECT_TRUE(Await([] {
        return RowIn<Text>(MainSceneCanvasUI::Instance()->tipUI->Object(),
                           [](const Text& tip) { return tip.Value() == "ben 离开了房间"; });
    })) << "an empty seat alone tells nothing";

    Game::Instance()->SetState("GAME_STATE_MAIL");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIL"); }));
    Rooms::ComeBack();
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_PVP_PREPAER") && screen().Active(); }));
    EXPECT_FALSE(screen()->roomUI->inviteUI.Active()) << "only a new room offers that by itself";
}

TEST_F(TwoDuellists, WhoLeavesAFriendChoosesAnotherDuel) {
    ben->Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_1v1_friend)});
    const int32_t room = ben->Told(answer::PVP_UPDATE_ROOM_INFO).room_id;
    ben->Ask(ask::PVP_INVITE_FRIEND_JOINROOM,
             {.pvp_room_id = room, .friend_session_id = Store<UserCurrentDBVO>().session_id});
    Server::Send(ask::PVP_JOIN_ROOM, {.room_id = room});
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_PVP_PREPAER") && Rooms::Present().Find(ben->id); }));
    Rooms::Current()->quit(room);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    const auto choice = [] { return HallScreens::Held<PvpNumberOfPeopleChooseUI>(); };
    ASSERT_TRUE(Await([&] { return choice().Active(); }));

    constexpr std::string_view ranked = "GAME_STATE_RANK_PVP_PREPAER";
    Store<UserCurrentDBVO>().level = 10;
    TapOn(*choice()->pvp_rank_button);
    ASSERT_TRUE(Await([&] { return IsThere(ranked); }));
    EXPECT_TRUE(Await([&] {
        Store<CampaignProgress>().IsOpenSpecialChannel = false;  // so nothing of the prologue is left
        return NextMode()->state == ranked;
    })) << "the hall leads back there";
}

// The news of that room come while he already waits for those of his own.
TEST_F(TwoDuellists, WhoAgreesToFightAFriendAndLeavesAResultAtOnceIsLedToHim) {
    constexpr GameMode friendly = GameMode::pvp_1v1_friend;
    ben->Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(friendly)});
    const int32_t room = ben->Told(answer::PVP_UPDATE_ROOM_INFO).room_id;
    ben->Ask(ask::PVP_INVITE_FRIEND_JOINROOM,
             {.pvp_room_id = room, .friend_session_id = Store<UserCurrentDBVO>().session_id});
    Spoil({"", ask::OBTAIN_ROOM_INFO, Fate::Lost, 100});
    ASSERT_TRUE(Fight("pvp_rank"));
    RunInBattle([] {
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode)
            ->Gameover(false);
    });
    bool has_seen = false, has_agreed = false;
    EXPECT_TRUE(ComeBack("GAME_STATE_PVP_PREPAER", [&] {
        has_seen |= HasResult();
        const bool waits = has_seen && !Store<Rooms>().is_away;
        if (waits && !std::exchange(has_agreed, true)) Rooms::RulesOf(friendly)->join(room, "");
    }));
    EXPECT_TRUE(Rooms::Present().Find(ben->id));
}

// Behind a room that he has opened there is the run, whether the player has gone or was sent away.
TEST_F(TwoDuellists, WhoLeavesHisTeamSeesHisRun) {
    Game::Instance()->SetState("GAME_STATE_PVP_2V2_PREPAER");
    const auto screen = [] { return HallScreens::Held<PvpPrepare2v2UI>(); };
    ASSERT_TRUE(Await([&] { return screen()->enterUI->join_button.Active(); }));
    TapOn(*screen()->enterUI->join_button);
    ASSERT_TRUE(Await([&] { return screen()->enterUI->team_room_button.Active(); }));
    const Button& team_button = *screen()->enterUI->team_room_button;
    for (int touch = 0; touch < 2; ++touch) TapOn(team_button);
    ASSERT_TRUE(Await([&] { return screen()->roomUI.Active() && Rooms::Current(); }));
    TapOn(*screen()->roomUI->roomUI->quit_button);
    ASSERT_TRUE(Await([&] { return screen()->enterUI.Active(); }));
    EXPECT_FALSE(screen()->roomUI.Active());

    ben->Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_nvn)});
    Server::Send(ask::PVP_JOIN_ROOM, {.room_id = ben->Told(answer::PVP_UPDATE_ROOM_INFO).room_id});
    ASSERT_TRUE(Await([&] { return screen()->roomUI.Active(); }));
    ben->Ask(ask::PVP_KICK_PLAYER, {.kick_player_smid = Store<UserCurrentDBVO>().session_id});
    EXPECT_TRUE(Await([&] { return screen()->enterUI.Active(); }));
}

TEST_F(TwoDuellists, WhoWasCalledIntoATeamLeavesItForTheHall) {
    ben->Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_nvn)});
    Server::Send(ask::PVP_JOIN_ROOM, {.room_id = ben->Told(answer::PVP_UPDATE_ROOM_INFO).room_id});
    const auto sits_there = [this] {
        return IsThere("GAME_STATE_PVP_2V2_PREPAER") && HallScreens::Held<PvpPrepare2v2UI>()->roomUI.Active();
    };
    ASSERT_TRUE(Await(sits_there));
    // Somebody's home doesn't cost him his seat, though the other one goes meanwhile.
    Game::Instance()->SetState("GAME_STATE_HOME");
    ASSERT_TRUE(Await([this] { return IsThere("GAME_STATE_HOME"); }));
    ben->Ask(ask::PVP_QUIT_ROOM, {.room_id = Rooms::Present().room_id});
    ASSERT_TRUE(Await([] { return Rooms::Present().members.size() == 1; }));
    EXPECT_TRUE(Await(sits_there));
    TapOn(*HallScreens::Held<PvpPrepare2v2UI>()->roomUI->roomUI->quit_button);
    EXPECT_TRUE(Await([this] { return IsThere("GAME_STATE_MAIN"); })) << CurrentState::Name();
}

TEST_F(TwoDuellists, WhoTurnsRoundBeforeHisRoomIsThereComesHome) {
    Game::Instance()->SetState("GAME_STATE_PVP_2V2_PREPAER");
    const auto screen = [] { return HallScreens::Held<PvpPrepare2v2UI>(); };
    ASSERT_TRUE(Await([&] { return screen().Active(); }));
    EVENT_DEFINE::PVP_2V2_OPEN_ROOM_UI.Raise();
    EVENT_DEFINE::PVP_2V2_BACK_MAIN_UI.Raise();
    struct Doorkeeper : Listener {
        Doorkeeper() {
            Listen(answer::PVP_QUIT_ROOM_FINISH, [this] { has_left = true; });
        }
        bool has_left = false;
    } keeper;
    EXPECT_TRUE(Await([&] { return keeper.has_left && IsThere("GAME_STATE_MAIN"); }));
    EXPECT_FALSE(Rooms::Current());
}

}  // namespace
}  // namespace game
