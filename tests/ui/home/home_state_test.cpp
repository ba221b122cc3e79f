#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "net/messages/profile.h"
#include "tests/app/road/client_test.h"
#include "tests/support/guest.h"
#include "ui/home/home_events.h"
#include "ui/home/home_main_ui.h"
#include "ui/profile/game_user_achieve_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/ranks/rank_ui.h"

namespace game {
namespace {

// A visit leads back to where it has begun.
class HomeStateTest : public ClientTest {
  protected:
    void SetUp() override {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        own_ = Store<UserCurrentDBVO>().session_id;
    }
    static Widget<HomeMainUI> Home() { return HallScreens::Held<HomeMainUI>(); }
    bool IsAtHomeOf(int32_t player) {
        return Await([&] {
            return IsThere("GAME_STATE_HOME") && Home().Active() && Home()->Player() == player &&
                   !Home()->GetPlayerName().empty();
        });
    }
    bool Comes(const char* state) {
        return Await([&] { return IsThere(state); });
    }
    // Once the cover has gone.
    void Press(const Widget<Button>& button) {
        ASSERT_TRUE(Await([&] { return button.Active() && IsReached(button->Object()); }));
        WaitForNextTap();
        Tap(engine::Area::Of(button->Object())->ScreenRect().Center());
    }

    int32_t own_ = 0;
};

TEST_F(HomeStateTest, VisitsLeadBackToTheOwnHome) {
    Game::Instance()->SetState("GAME_STATE_HOME");
    ASSERT_TRUE(IsAtHomeOf(own_));
    Press(Home()->cup_button);
    const auto trophies = [] { return HallScreens::Held<GameUserAchieveUI>(); };
    ASSERT_TRUE(Await([&] { return trophies().Active(); }));
    EVENT_DEFINE::INDIVIDUA_GOTO_HOME.Raise(90001, -1);
    ASSERT_TRUE(IsAtHomeOf(90001));
    EXPECT_FALSE(trophies().Active()) << "they would lie over the other home";
    EXPECT_FALSE(Home()->close_button.Active());
    Press(Home()->playerInfoUI->follow_toggle);
    // A look at his page is a part of it.
    Press(Home()->playerInfoUI->btn_open_main_page);
    const auto page = [] { return HallScreens::Held<IndividualMainPageUI>(); };
    ASSERT_TRUE(Await([&] { return page().Active() && page()->session_id == 90001; }));
    // However often he asks for it.
    for (const auto& button : {page()->btn_close, page()->btn_back, page()->btn_close})
        button->clicked.Raise();
    ASSERT_TRUE(IsAtHomeOf(90001));
    Press(Home()->back_home_button);
    ASSERT_TRUE(IsAtHomeOf(own_));
    Press(Home()->close_button);
    EXPECT_TRUE(Comes("GAME_STATE_MAIN"));
    EXPECT_FALSE(Home().Active());
}

TEST_F(HomeStateTest, WhoComesFromTheRanksFindsThemAgain) {
    constexpr auto world = static_cast<int32_t>(Enum_RankType::Endless);
    Game::Instance()->SetState("GAME_STATE_RANK", {int32_t{90001}, int32_t{world}});
    ASSERT_TRUE(Await([] { return HallScreens::Held<RankUI>().Active(); }));
    EVENT_DEFINE::INDIVIDUA_GOTO_HOME.Raise(90001, -1);
    ASSERT_TRUE(IsAtHomeOf(90001));
    EVENT_DEFINE::HOME_SHOW_VIST_PLAYER.Raise(90002, -1);
    ASSERT_TRUE(IsAtHomeOf(90002));
    // However often he asks for it.
    for (int press = 0; press < 2; ++press) EVENT_DEFINE::HOME_TO_BACK_OTHER.Raise();
    ASSERT_TRUE(Comes("GAME_STATE_RANK"));
    EXPECT_TRUE(Await([] { return HallScreens::Held<RankUI>().Active(); }));
    EXPECT_EQ(HallScreens::Held<RankUI>()->CurrentPage(), world);
}

TEST_F(HomeStateTest, WhoGoesElsewhereFromThereBeginsAnew) {
    constexpr auto endless = static_cast<int32_t>(Enum_RankType::Endless);
    Game::Instance()->SetState("GAME_STATE_RANK", {int32_t{90001}, int32_t{endless}});
    const auto ranks = [] { return HallScreens::Held<RankUI>(); };
    ASSERT_TRUE(Await([&] { return ranks().Active() && ranks()->CurrentPage() == endless; }));
    EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(90001, false);
    ASSERT_TRUE(Comes("GAME_STATE_INDIVIDUAL_MAIN_PAGE"));
    Game::Instance()->SetState("GAME_STATE_MAIN");
    ASSERT_TRUE(Comes("GAME_STATE_MAIN"));
    Game::Instance()->SetState("GAME_STATE_RANK");
    ASSERT_TRUE(Comes("GAME_STATE_RANK") && Await([&] { return ranks().Active(); }));
    EXPECT_NE(ranks()->CurrentPage(), endless);
}

TEST_F(HomeStateTest, BetweenPageAndHomeNobodyGoesInCircles) {
    Game::Instance()->SetState("GAME_STATE_INDIVIDUAL_MAIN_PAGE");
    const auto page = [] { return HallScreens::Held<IndividualMainPageUI>(); };
    ASSERT_TRUE(Await([&] { return page().Active(); }));
    EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(90001, true);
    EXPECT_FALSE(page()->homeUI->btn_open_home_ui.Active()) << "the way from there leads to the own home";
    EVENT_DEFINE::INDIVIDUA_GOTO_HOME.Raise(90001, -1);
    ASSERT_TRUE(IsAtHomeOf(90001));
    Press(Home()->back_rank_button);
    ASSERT_TRUE(Await([&] { return page().Active() && page()->session_id == 90001; }));
    for (const int32_t player : {90001, own_}) {
        ASSERT_EQ(page()->session_id, player);
        Press(page()->btn_back);
    }
    EXPECT_TRUE(Comes("GAME_STATE_MAIN"));
}

TEST_F(HomeStateTest, PagesAndHomesThatOpenEachOtherLeadBackOneByOne) {
    Game::Instance()->SetState("GAME_STATE_INDIVIDUAL_MAIN_PAGE");
    const auto page = [] { return HallScreens::Held<IndividualMainPageUI>(); };
    const auto shows = [&](int32_t player) {
        return Await([&] { return page().Active() && page()->session_id == player; });
    };
    ASSERT_TRUE(shows(own_));
    for (const int32_t player : {90001, 90002}) {
        EVENT_DEFINE::INDIVIDUA_GOTO_HOME.Raise(player, -1);
        ASSERT_TRUE(IsAtHomeOf(player));
        Press(Home()->playerInfoUI->btn_open_main_page);
        ASSERT_TRUE(shows(player));
    }
    Press(page()->btn_back);
    ASSERT_TRUE(IsAtHomeOf(90002));
    Press(Home()->playerInfoUI->btn_open_main_page);  // once more
    for (const auto& [player, before] : {std::pair{90002, 90001}, {90001, own_}}) {
        ASSERT_TRUE(shows(player));
        Press(page()->btn_back);
        ASSERT_TRUE(IsAtHomeOf(player));
        Press(Home()->back_rank_button);
        ASSERT_TRUE(shows(before));
    }
    Press(page()->btn_back);
    EXPECT_TRUE(Comes("GAME_STATE_MAIN"));
}

TEST_F(HomeStateTest, AnotherClientSeesWhatWasPutThereAndHisVisitIsNoticed) {
    Guest ben(Servers(), "ben");
    Game::Instance()->SetState("GAME_STATE_HOME");
    ASSERT_TRUE(IsAtHomeOf(own_));
    HomeShowUI& shelves = *Home()->showUI;
    Press(Home()->show_button);
    shelves.WingOnClick();
    shelves.ShowSet(2);
    shelves.setUI->Choose(2400002, 0);
    Press(shelves.setUI->change_button);
    ASSERT_TRUE(Await([&] { return !shelves.setUI.Active(); }));
    const S2C_GetOthersHomeShowInfo home = ben.Ask(C2S_MESSAGE_TYPE::HOME_GET_SHOW_INFO,
                                                   S2C_MESSAGE_TYPE::HOME_GET_SHOW_INFO, {.int_value = own_});
    ASSERT_TRUE(home.wing_map.Has(2));
    EXPECT_EQ(home.wing_map.At(2).wing_id, 2400002);

    EXPECT_TRUE(Await([&] { return Store<Friends>().visitor_session_ids.Has(ben.id); }));
}

}  // namespace
}  // namespace game
