#include "net/messages/profile.h"

#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/people/friends.h"
#include "app/trials/hear.h"
#include "net/messages/account.h"
#include "net/messages/friends.h"
#include "net/messages/honours.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/friends/follow_and_fans_ui.h"
#include "ui/profile/choose_hero_show_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/profile/like_rank_ui.h"
#include "ui/profile/message_board_update_ui.h"
#include "ui/profile/profile_events.h"
#include "ui/profile/set_individual_user_info_ui.h"
#include "ui/profile/visitor_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t own = 812, other = 90001;

class ProfileTest : public ScreenTest {
  protected:
    ProfileTest() { LoadScene("main"); }

    template <class Screen, class... Args>
    Screen& OpenScreen(Args... args) {
        HallScreens::Open<Screen>([=](Screen& screen) { screen.Open(args...); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<Screen>().Active(); }));
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        return *HallScreens::Held<Screen>();
    }
    static S2C_Pannel Panel(int32_t player, const std::string& name) {
        return {.simple_pannel = {.session_id = player, .name = name, .level = 9, .age = 30}};
    }
};

TEST_F(ProfileTest, HasRoomForTheLongestSignature) {
    const IndividualHomeUI& home = *OpenScreen<IndividualMainPageUI>(own).homeUI;
    S2C_Pannel panel = Panel(own, "晨星");
    for (int sign = 0; sign < MessageBoardUpdateUI().MaxNum; ++sign) panel.simple_pannel.introduction += "龙";
    game::Hear(answer::USER_PANNEL, panel);
    runtime.Frame();
    const engine::Vec2 room = engine::Area::Of(home.message_text->Object())->Size();
    EXPECT_EQ(home.message_text->FittingBytes(), panel.simple_pannel.introduction.size());
    EXPECT_LE(home.message_text->NaturalSize(room.x).y, room.y) << "other texts follow below it";
}

TEST_F(ProfileTest, ShowsOnlyThePlayerItWasOpenedFor) {
    auto& window = OpenScreen<IndividualMainPageUI>(other);
    const IndividualHomeUI& home = *window.homeUI;
    EXPECT_THAT(sent, Contains(ask::USER_PANNEL.id));
    EXPECT_FALSE(home.allbg.Active()) << "nothing is known yet";
    game::Hear(answer::USER_PANNEL, Panel(90002, "赤焰"));  // came late
    EXPECT_FALSE(home.allbg.Active());
    S2C_Pannel panel = Panel(other, "霜语");
    panel.simple_pannel.suspended = true;
    game::Hear(answer::USER_PANNEL, panel);
    EXPECT_EQ(home.player_name->Value(), "霜语");
    EXPECT_TRUE(window.suspendedMask.Active());
    EXPECT_TRUE(home.other_gob.Active());
    EXPECT_FALSE(home.own_gob.Active());
    EXPECT_FALSE(home.btn_setting.Active());

    window.Open(own);
    runtime.Frame();
    game::Hear(answer::USER_PANNEL, Panel(own, "晨星"));
    EXPECT_FALSE(window.suspendedMask.Active());
    EXPECT_TRUE(home.own_gob.Active());
}

TEST_F(ProfileTest, ListsOverAPageGoWithIt) {
    auto& window = OpenScreen<IndividualMainPageUI>(own);
    game::Hear(answer::USER_PANNEL, Panel(own, "晨星"));
    Press(window.homeUI->btn_follow);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<FollowAndFansUI>().Active(); }));
    window.Open(other);
    EXPECT_TRUE(Wait([] { return !HallScreens::Held<FollowAndFansUI>().Active(); }));
}

TEST_F(ProfileTest, TheListOfActionsStaysForTheNextOne) {
    auto& window = OpenScreen<IndividualMainPageUI>(other);
    const IndividualHomeUI& home = *window.homeUI;
    game::Hear(answer::USER_PANNEL, Panel(other, "霜语"));
    Press(home.open_button_list);
    Press(home.btn_add_blacklist);
    EXPECT_THAT(sent, Contains(ask::BAN_USER_FRIEND.id));
    EXPECT_TRUE(home.button_list_gob.Active());
    window.Open(own);
    EXPECT_FALSE(home.button_list_gob.Active()) << "it's about somebody else";
}

TEST_F(ProfileTest, PagesAskWhenTheyAreSeen) {
    auto& window = OpenScreen<IndividualMainPageUI>(other);
    sent.clear();
    Press(window.home_button);
    EXPECT_THAT(sent, Not(Contains(ask::USER_PANNEL.id))) << "it's there already";
    Press(window.game_button);
    runtime.Frame();
    EXPECT_THAT(sent, Contains(ask::BATTLE_STATISTICS_SUMMARY.id));
    EXPECT_TRUE(window.gameUserUI->Visible());
    EXPECT_FALSE(window.homeUI->Visible());
    Press(window.gameUserUI->honor_button);
    EXPECT_THAT(sent, Contains(ask::HISTORY_SEASON_INFOS.id));

    sent.clear();
    window.Open(90002);
    runtime.Frame();
    EXPECT_TRUE(window.homeUI->Visible()) << "another player begins with his first page";
    EXPECT_THAT(sent, Contains(ask::USER_PANNEL.id));
}

TEST_F(ProfileTest, VisitorsAndFansAreSeenWhileTheyCome) {
    auto& window = OpenScreen<IndividualMainPageUI>(own);
    sent.clear();
    game::Hear(answer::PUSH_NEW_VISITOR, {.visitor_session_ids = {other}});
    EXPECT_EQ(std::ranges::count(sent, ask::USER_PANNEL.id), 1);
    game::Hear(answer::PUSH_NEW_FANS, {.fan_session_ids = {other}});
    EXPECT_EQ(std::ranges::count(sent, ask::USER_PANNEL.id), 2);

    window.Open(other);
    runtime.Frame();
    sent.clear();
    game::Hear(answer::PUSH_NEW_VISITOR, {.visitor_session_ids = {other}});
    EXPECT_THAT(sent, Not(Contains(ask::USER_PANNEL.id))) << "it would visit him in turn, and so on";
}

TEST_F(ProfileTest, WhoeverComesNextIsAskedForOnce) {
    auto& window = OpenScreen<IndividualMainPageUI>(other);
    Press(window.photo_button);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    window.Close();
    runtime.Frame();
    sent.clear();
    window.Open(90002);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_EQ(std::ranges::count(sent, ask::USER_PANNEL.id), 1);
    EXPECT_THAT(sent, Not(Contains(ask::IMAGE_WALL.id))) << "nobody looks at his photos";
}

TEST_F(ProfileTest, ABadgeLeadsToAllOfThem) {
    auto& window = OpenScreen<IndividualMainPageUI>(own);
    game::Hear(answer::USER_PANNEL, Panel(own, "晨星"));
    game::Hear(answer::BATTLE_HONOR, {.honors = {{.honor_id = 1, .count = 20, .level = 1}}});
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const auto* badge = RowIn<GameUserAchieveItem>(window.homeUI->badgeListUI->Object());
    ASSERT_TRUE(badge);
    WaitForNextTap();
    Tap(engine::Area::Of(badge->Object())->ScreenRect().Center());
    EXPECT_TRUE(Wait([] { return HallScreens::Held<GameUserAchieveUI>().Active(); }));
}

TEST_F(ProfileTest, ATouchOfTheResultsLeadsToTheirPage) {
    auto& window = OpenScreen<IndividualMainPageUI>(own);
    game::Hear(answer::USER_PANNEL, Panel(own, "晨星"));
    Press(window.homeUI->battlesUI->open_button);
    EXPECT_EQ(window.current_page, IndividuaMainPage::Game);
}

TEST_F(ProfileTest, APullTurnsToTheNextPage) {
    auto& window = OpenScreen<IndividualMainPageUI>(other);
    for (float x = 620; x > 40; x -= 60) Hold({x, 400});
    Hover({40, 400});
    EXPECT_TRUE(Wait([&] { return window.current_page == IndividuaMainPage::Game; }));
    EXPECT_TRUE(Wait([&] { return !window.homeUI->Visible(); }));
    EXPECT_TRUE(window.gameUserUI->Visible());
}

TEST_F(ProfileTest, TheDetailsOfASeasonLieOverTheirPageAlone) {
    auto& window = OpenScreen<IndividualMainPageUI>(own);
    const auto is_open = [&](const BasicUIScreen& page) {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        return page.Visible() && engine::Area::Of(page.Object())->ScreenRect().x == 0;
    };
    const engine::Widget<GameUserHonorPopUI>& details = window.gameUserUI->selfHonorPopUI;
    Press(window.game_button);
    EVENT_DEFINE::SHOW_SELF_HONOR.Raise(10, 4, "2026.7-2026.8");
    EXPECT_TRUE(is_open(*window.gameUserUI));
    EXPECT_EQ(details->winOddsNum->Value(), "40%");
    Press(window.photo_button);
    EXPECT_TRUE(is_open(*window.photoUserUI));
    Press(window.game_button);
    EXPECT_TRUE(is_open(*window.gameUserUI));
    EXPECT_FALSE(details.Active());
}

TEST_F(ProfileTest, ASeasonOpensWithTheFairArenaUnlessTheOtherRankIsHigher) {
    auto& row = engine::MakeView<GameUserHonorItem>(SceneObject::Make("row", root));
    const S2C_PVPSeasonInfo beginner{.season_id = 1}, master{.season_id = 1, .rank_level_info = {4, 1}};
    const auto opens_with = [&](const S2C_PVPSeasonInfo& normal, const S2C_PVPSeasonInfo& fair) {
        row.SetData({.season_id = 1, .normal = normal, .fair = fair});
        return row.pvp_name_text->Value();
    };
    EXPECT_EQ(opens_with(beginner, {}), "公平竞技");
    EXPECT_EQ(opens_with(master, beginner), "普通对战");
    EXPECT_EQ(opens_with(master, master), "公平竞技");
}

TEST_F(ProfileTest, LevelsShowTheLastOneThatWasFought) {
    auto& window = OpenScreen<IndividualMainPageUI>(other);
    Press(window.game_button);
    const GameUserInfoPageUI& page = *window.gameUserUI->infoPageUI;
    EXPECT_FALSE(page.pvpItem.Active()) << "nobody knows yet how often he has won";
    game::Hear(answer::BATTLE_STATISTICS_SUMMARY, {});  // for the first page, which has asked, too
    game::Hear(answer::BATTLE_STATISTICS_SUMMARY,
               {.gve_summarys = {{4, {.total_count = 8, .total_win_count = 3, .max_wave = 21}}},
                .pvp_summarys = {.summarys = {.total_count = 8, .total_win_count = 3}}});
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_EQ(page.pvpItem->pvpWinRatioNum->Value(), "38%");
    EXPECT_EQ(page.pvpItem->pvpLoseNum->Value(), "5");
    EXPECT_EQ(page.fair_pvpItem->pvpWinRatioNum->Value(), "0%");
    const auto* chapter = RowIn<GameUserInfoGveItem>(page.gveList->Object());
    ASSERT_TRUE(chapter);
    EXPECT_EQ(chapter->PassCountNum->Value(), "21");
    EXPECT_EQ(chapter->level_dropdown->Value(), 1) << "level 4 is the second one";
    chapter->level_dropdown->SetValue(0);
    EXPECT_EQ(chapter->AllNum->Value(), "0");
}

TEST_F(ProfileTest, ANewIntroductionIsCheckedBeforeItIsSent) {
    auto& editor = OpenScreen<MessageBoardUpdateUI>(std::string("empty"));
    EXPECT_EQ(editor.input_message->Value(), "");
    EXPECT_EQ(editor.numText->Value(), "20/20");
    Press(editor.btn_ok);
    EXPECT_THAT(sent, Not(Contains(ask::USER_UPDATE_INTRODUCTION.id)));
    editor.input_message->SetValue("旗在关在。");
    EXPECT_EQ(editor.numText->Value(), "15/20");
    WaitForNextTap();
    Press(editor.btn_ok);
    EXPECT_THAT(sent, Contains(ask::USER_UPDATE_INTRODUCTION.id));
    EXPECT_FALSE(editor.Visible());
}

TEST_F(ProfileTest, FactsAreSavedOnlyWhenTheyAreKnown) {
    Store<UserCurrentDBVO>().trueage = 17;
    auto& editor = OpenScreen<SetIndividualUserInfoUI>();
    EXPECT_FALSE(editor.Btn_Age->Interactable()) << "minors don't tell";
    EXPECT_FALSE(editor.Btn_Confirm->Interactable());
    game::Hear(answer::USER_PANNEL, Panel(other, "霜语"));
    EXPECT_FALSE(editor.Btn_Confirm->Interactable()) << "somebody else";
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_THAT(sent, Contains(ask::USER_PANNEL.id)) << "the answer may have been lost";
    game::Hear(answer::USER_PANNEL, Panel(own, "晨星"));
    EXPECT_EQ(editor.Text_nikename->Value(), "晨星");
    EXPECT_EQ(editor.Text_age->Value(), "30 岁");
    Press(editor.Btn_Confirm);
    EXPECT_THAT(sent, Contains(ask::UPDATE_USER_INFO.id));
    EXPECT_FALSE(editor.Visible());
}

TEST_F(ProfileTest, TheHeroOnShowKeepsHisSkinUntilAHeroIsChosen) {
    const auto heroes = Store<HeroCollection>().gve_card_package.Keys();
    ASSERT_GE(heroes.size(), 2u);
    const int32_t skin = heroes[0] + 1;
    auto& first_choice = OpenScreen<ChooseHeroShowUI>();
    Press(first_choice.skin_button);
    EXPECT_FALSE(first_choice.filter_gob.Active());
    EXPECT_FALSE(first_choice.btn_save->Interactable()) << "there's nothing to choose yet";
    first_choice.Back();
    Store<UserCurrentDBVO>().show_hero_id = heroes[0];
    Store<UserCurrentDBVO>().show_skin_id = skin;
    auto& chooser = OpenScreen<ChooseHeroShowUI>();
    const auto touch = [](int32_t id) {
        EVENT_DEFINE::INDIVIDUA_SOCIAL_CHOOSE_HERO_SHOW.Raise(ChooseHeroShowItem::hero, id);
    };
    game::Hear(answer::UPDATE_USER_DATA, {.show_hero_id = heroes[0], .show_skin_id = skin});
    EXPECT_TRUE(chooser.Visible()) << "somebody has liked him: he hasn't chosen yet";
    EXPECT_EQ(chooser.selectSkinId, skin);
    touch(heroes[0]);
    EXPECT_EQ(chooser.selectSkinId, heroes[0]);
    touch(heroes[1]);
    EXPECT_EQ(chooser.selectSkinId, heroes[1]);
    for (int32_t id = 600100; id <= 604800; id += 100)
        Store<HeroCollection>().gve_card_package.Add(id, {id, {.count = -1}});
    const auto fill = [&] {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        return chooser.gridAdapter->GetNormalizedPosition();
    };
    Press(chooser.type_buttons[1]);
    Press(chooser.type_buttons[0]);
    fill();
    chooser.gridAdapter->ScrollTo(40);
    touch(heroes[1]);
    EXPECT_LT(fill(), 1) << "he sees whom he has touched";
    Press(chooser.type_buttons[1]);
    EXPECT_EQ(fill(), 1) << "the rarest come first";
    Press(chooser.btn_save);
    EXPECT_THAT(sent, Contains(ask::UPDATE_SHOW_SKIN.id));
    game::Hear(answer::UPDATE_USER_DATA, {.name = "晨星"});  // something else has changed
    EXPECT_TRUE(chooser.Visible());
    game::Hear(answer::UPDATE_USER_DATA, {.show_hero_id = heroes[1], .show_skin_id = heroes[1]});
    EXPECT_FALSE(chooser.Visible());
}

TEST_F(ProfileTest, NewVisitorsAreMarkedOnceOnTheOwnList) {
    Store<Friends>().visitor_session_ids.Add(other);
    const S2C_UserVisitorsInfo visitors{
        .visitors = {{.session_id = other, .name = "霜语", .visit_time = now - 1'800'000},
                     {.session_id = 90002, .name = "赤焰", .visit_time = now}}};
    const auto marks = [&](int32_t player) {
        auto& list = OpenScreen<VisitorUI>(player);
        game::Hear(answer::USER_VISITORS, visitors);
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        std::vector<std::string> marked;
        for (const VisitorItem* row : RowsIn<VisitorItem>(list.Object())) {
            if (row->new_obj.Active()) marked.push_back(row->name_text->Value());
            EXPECT_EQ(row->return_visitor_button.Active(), player == own);
        }
        list.Close();
        return marked;
    };
    EXPECT_THAT(marks(90003), IsEmpty());
    EXPECT_THAT(marks(own), ElementsAre("霜语")) << "another player's list has not used it up";
    EXPECT_THAT(marks(own), IsEmpty());
}

TEST_F(ProfileTest, EachListOfLikesBeginsWithTheFirst) {
    auto& window = OpenScreen<LikeRankUI>(own);
    const auto take_answer = [this] {
        game::Hear(answer::USER_LIKE_RANK, {.rank_list = std::vector<S2C_LikeUserInfo>(60), .total_page = 1});
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    };
    take_answer();
    window.likeRankGridAdapter->SetNormalizedPosition(0.5);
    Press(window.btn_total);
    take_answer();
    EXPECT_EQ(window.likeRankGridAdapter->GetNormalizedPosition(), 1);
}

TEST_F(ProfileTest, TrophiesTellTheirTiersAndWhatCanBeTaken) {
    S2C_HonorInfos honours{.honors = {{.honor_id = 3, .count = 5},
                                      {.honor_id = 2,
                                       .count = 21,
                                       .level = 2,
                                       .receive_record = {1},
                                       .get_honor_time = {{1, now}, {2, now}}}}};
    auto& window = OpenScreen<GameUserAchieveUI>(own);
    game::Hear(answer::BATTLE_HONOR, honours);
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    const auto cells = RowsIn<GameUserAchieveItem>(window.achieveAdapter->Object());
    ASSERT_GT(cells.size(), 2u);
    EXPECT_EQ(cells[0]->lvText->Value(), "守将之路") << "what he has comes first";
    Press(cells[0]->infoButton);
    const auto& tiers = window.achievePopUI->achieveItems;
    EXPECT_FALSE(tiers[0]->getButton.Active()) << "taken";
    EXPECT_TRUE(tiers[1]->getButton.Active());
    EXPECT_FALSE(tiers[2]->getButton.Active());
    EXPECT_EQ(tiers[2]->curNum->Value(), "(21/50)");
    honours.honors[1].receive_record.push_back(2);
    game::Hear(answer::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, honours.honors[1]);
    EXPECT_FALSE(tiers[1]->getButton.Active());
}

}  // namespace
}  // namespace game
