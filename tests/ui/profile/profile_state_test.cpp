#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "tests/app/road/client_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/friends/follow_and_fans_ui.h"
#include "ui/main/hall_events.h"
#include "ui/profile/game_user_record_info_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/profile/visitor_ui.h"

namespace game {
namespace {

// Whoever is met on the way leads back there.
class ProfileStateTest : public ClientTest {
  protected:
    void SetUp() override {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        Game::Instance()->SetState("GAME_STATE_INDIVIDUAL_MAIN_PAGE");
        ASSERT_TRUE(Await([] { return HallScreens::Held<IndividualMainPageUI>().Active(); }));
        own_ = Store<UserCurrentDBVO>().session_id;
        ASSERT_EQ(Window().session_id, own_);
    }
    static IndividualMainPageUI& Window() { return *HallScreens::Held<IndividualMainPageUI>(); }
    static void Meet(int32_t player, bool is_kept) {
        EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(player, is_kept);
    }
    void Press(const Widget<Button>& button) {
        WaitForNextTap();
        runtime.Frame();
        Tap(engine::Area::Of(button->Object())->ScreenRect().Center());
    }
    bool IsInHall() {
        return Await([&] { return IsThere("GAME_STATE_MAIN"); });
    }

    int32_t own_ = 0;
};

TEST_F(ProfileStateTest, BackLeadsThroughAllWhoWereMet) {
    Meet(90001, true);
    Meet(90002, true);
    Meet(90003, false);
    for (const int32_t player : {90002, 90001, own_}) {
        Press(Window().btn_back);
        EXPECT_EQ(Window().session_id, player);
    }
    Press(Window().btn_back);
    EXPECT_TRUE(IsInHall());
    EXPECT_FALSE(Window().Visible());
}

TEST_F(ProfileStateTest, ClosingComesBackToTheOwnPageFirst) {
    Meet(90001, true);
    Meet(90002, true);
    Press(Window().btn_close);
    EXPECT_EQ(Window().session_id, own_);
    Press(Window().btn_back);
    EXPECT_TRUE(IsInHall());
}

TEST_F(ProfileStateTest, ListsGoWithThePlayerTheyAreAbout) {
    HallScreens::Open<FollowAndFansUI>([this](FollowAndFansUI& list) { list.Open(Relation::Fans, own_); });
    ASSERT_TRUE(Await([] { return HallScreens::Held<FollowAndFansUI>().Active(); }));
    Meet(90001, false);
    EXPECT_TRUE(Await([] { return !HallScreens::Held<FollowAndFansUI>().Active(); }));
}

TEST_F(ProfileStateTest, ABattleOfAnotherPlayerIsToldInFull) {
    Meet(90001, true);
    Press(Window().game_button);
    GameUserUI& games = *Window().gameUserUI;
    Press(games.record_button);
    GameUserRecordItem* row = nullptr;
    ASSERT_TRUE(Await([&] { return (row = RowIn<GameUserRecordItem>(games.recordPageUI->Object())); }));
    Press(row->info_button);
    const auto battle = [] { return HallScreens::Held<GameUserRecordInfoUI>(); };
    ASSERT_TRUE(Await([&] { return battle().Active() && battle()->hero_list.Active(); }));
    EXPECT_EQ(battle()->current_player.target_session_id, 90001);
    EXPECT_FALSE(battle()->current_player.details.empty());
    Meet(90002, true);
    EXPECT_FALSE(battle().Active());
}

TEST_F(ProfileStateTest, WhoHasANewVisitorIsLedToTheList) {
    Press(Window().btn_back);
    ASSERT_TRUE(IsInHall());
    EVENT_DEFINE::JUMP_TO_VISITOR.Raise();
    EXPECT_TRUE(Await([] { return HallScreens::Held<VisitorUI>().Active(); }));
    Meet(90001, true);
    Press(Window().btn_back);
    EXPECT_FALSE(HallScreens::Held<VisitorUI>().Active()) << "it opens once";
}

TEST_F(ProfileStateTest, WhoHasANewMessageIsLedToHisPage) {
    Press(Window().btn_back);
    ASSERT_TRUE(IsInHall());
    Store<Friends>().message_leave_ids = {"a"};
    EVENT_DEFINE::JUMP_TO_MESSAGE.Raise();
    EXPECT_TRUE(Await([&] { return Window().Visible() && Window().session_id == own_; }));
    EXPECT_TRUE(Store<Friends>().message_leave_ids.Empty());
}

TEST_F(ProfileStateTest, ATrophyIsToldWhereverHeIsInTheHall) {
    const int32_t player = own_;
    Servers().Game().Do([player] {
        Servers().GetPlayers().Change(player, [](Player& changed) { changed.character.level = 5; });
    });
    const Widget<AchieveTipItem>& tip = MainSceneCanvasUI::Instance()->achieveTipsUI->m_bg;
    ASSERT_TRUE(Await([&] { return tip.Active(); }));
    EXPECT_EQ(tip->m_name->Value(), "守将之路");
    EXPECT_TRUE(IsReached(Window().btn_back->Object()));
}

}  // namespace
}  // namespace game
