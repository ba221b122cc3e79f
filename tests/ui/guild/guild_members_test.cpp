// The members of a guild: in which order they stand, what leaders do about them, and who else wants to join.
#include "ui/guild/guild_members.h"

#include <gmock/gmock.h>
#include <string>

#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/people/people_events.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "net/messages/account.h"
#include "net/messages/guild.h"
#include "tests/ui/guild/guild_screen.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/guild/guild_events.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t leader = 1, elder = 2, member = 3;

class GuildMembersTest : public GuildScreenTest {
  protected:
    GuildMember_V2& Page() { return *Main().guild_member_UI; }
    template <class Row>
    std::vector<std::string> Names(const engine::SceneObject& list) {
        std::vector<std::string> names;
        for (const Row* row : Rows<Row>(list)) names.push_back(row->player_name->Value());
        return names;
    }
    std::vector<std::string> Listed() {
        return Names<GuildMemberPageItem>(Page().guildMemberListBasicGridAdapter->Object());
    }
    // With a panel for him, if there is one.
    GuildManageMember_V2& Manage(int32_t player) {
        for (const GuildMemberPageItem* row :
             Rows<GuildMemberPageItem>(Page().guildMemberListBasicGridAdapter->Object())) {
            if (row->player_name->Value() == std::to_string(player) && row->open_manager_ui->Visible())
                Touch(row->open_manager_ui);
        }
        return *Page().manageMemberUI;
    }
    // Who he is, an elder, a member, and another one.
    void MeetAs(int32_t title) {
        BelongTo({{.session_id = self, .title = title, .name = "812"},
                  {.session_id = 1, .title = title == leader ? member : leader, .name = "1"},
                  {.session_id = 2, .title = elder, .name = "2"},
                  {.session_id = 3, .title = member, .name = "3"}});
        Open(GUILD_PAGE::MEMBER);
    }
    static bool IsTold(const char* key) {
        return RowIn<engine::Text>(Hall().tipUI->Object(),
                                   [&](const engine::Text& tip) { return tip.Value() == TextOf(key); });
    }
};

TEST_F(GuildMembersTest, EachHeadSortsAndTurnsItsOrderRound) {
    BelongTo({{.session_id = 1,
               .title = member,
               .name = "甲",
               .online = 0,
               .offline_time = 9,
               .level = 9,
               .contribution = 5},
              {.session_id = 2, .title = leader, .name = "乙", .online = 2, .level = 4, .contribution = 7},
              {.session_id = 3,
               .title = elder,
               .name = "丙",
               .online = 0,
               .offline_time = 50,
               .level = 7,
               .contribution = 5,
               .week_contribution = 2},
              {.session_id = 4, .title = member, .name = "丁", .online = 1, .level = 1, .contribution = 9}});
    Open(GUILD_PAGE::MEMBER);
    EXPECT_THAT(Listed(), ElementsAre("乙", "丙", "丁", "甲"));
    const MemberHeads& heads = *Page().heads;
    Touch(heads.btn_sort_by_job->button);
    EXPECT_THAT(Listed(), ElementsAre("甲", "丁", "丙", "乙"));
    Touch(heads.btn_sort_by_level->button);
    EXPECT_THAT(Listed(), ElementsAre("甲", "丙", "乙", "丁"));
    Touch(heads.btn_sort_by_contribute->button);
    EXPECT_THAT(Listed(), ElementsAre("丁", "乙", "丙", "甲"));
    Touch(heads.btn_sort_by_state->button);
    EXPECT_THAT(Listed(), ElementsAre("丁", "乙", "丙", "甲"));
    // Who looks at somebody finds the order as it was; who comes anew doesn't.
    Main().SetPage(GUILD_PAGE::MAIN);
    sent.clear();
    Page().Open(true);
    EXPECT_EQ(Asked(ask::GUILD_MEMBERS), 0);
    Touch(heads.btn_sort_by_state->button);
    EXPECT_THAT(Listed(), ElementsAre("甲", "丙", "乙", "丁"));
    Page().Open(false);
    EXPECT_EQ(Asked(ask::GUILD_MEMBERS), 1);
    EXPECT_THAT(Listed(), ElementsAre("乙", "丙", "丁", "甲"));
}

TEST_F(GuildMembersTest, FindsByTheWholeNumberOrAPartOfTheName) {
    BelongTo({{.session_id = 12, .title = leader, .name = "Abel"},
              {.session_id = 123, .title = member, .name = "crab"},
              {.session_id = 7, .title = member, .name = "r12"}});
    Open(GUILD_PAGE::MEMBER);
    const GuildFindResultUI& results = *Page().guildFindResultUI;
    const auto find = [&](const std::string& text) {
        Page().guildFindResultUI->CloseUI();
        Page().inputField->SetValue(text);
        Touch(Page().find_button);
        return results.Object().Active() ? Names<GuildFindResultItem>(results.gridAdapter->Object())
                                         : std::vector<std::string>();
    };
    EXPECT_THAT(find(" 12 "), ElementsAre("Abel", "r12"));
    EXPECT_THAT(find("AB"), ElementsAre("Abel", "crab"));
    EXPECT_THAT(find("  "), IsEmpty());
    EXPECT_TRUE(IsTold("SYSTEM_TIPS_239"));
}

// ---- what leaders do

TEST_F(GuildMembersTest, WhoMayManageWhom) {
    struct Case {
        int32_t own;
        std::vector<int32_t> managed, expelled;
    };
    for (const Case& one : {Case{leader, {elder, member}, {elder, member}},
                            {elder, {elder, member}, {member}},
                            {member, {}, {}}}) {
        MeetAs(one.own);
        std::vector<int32_t> managed, expelled;
        for (const int32_t other : {leader, elder, member}) {
            const UserGuildMemberVO his(S2C_GuildMember{.session_id = 99, .title = other});
            if (Store<Guild>().MayManage(his)) managed.push_back(other);
            if (Store<Guild>().MayExpel(his)) expelled.push_back(other);
        }
        EXPECT_EQ(managed, one.managed) << one.own;
        EXPECT_EQ(expelled, one.expelled) << one.own;
        EXPECT_FALSE(Store<Guild>().MayManage(*Store<Guild>().guild_info.GetGuildMeberVO(self)));
    }
}

TEST_F(GuildMembersTest, TheLeaderGivesOneTitleAtATime) {
    MeetAs(leader);
    const GuildManageMember_V2& panel = Manage(3);
    ASSERT_TRUE(panel.Visible());
    EXPECT_FALSE(panel.toggle_be_member.Active()) << "he is one";
    Touch(panel.btn_send);
    EXPECT_TRUE(Sent(ask::GUILD_CHANGE_MEMBER_LEVEL).empty()) << "nothing is chosen";
    Touch(panel.toggle_be_elder);
    Touch(panel.toggle_be_leader);
    EXPECT_FALSE(panel.toggle_be_elder->On());
    Touch(panel.btn_send);
    EXPECT_FALSE(panel.btn_kick_out->Interactable()) << "until the server has answered";
    const C2S_ChangeGuildPlayerLevel wanted = Sent(ask::GUILD_CHANGE_MEMBER_LEVEL).back();
    EXPECT_EQ(wanted.player_session_id, 3);
    EXPECT_EQ(wanted.level, leader);
    game::Hear(answer::GUILD_CHANGE_MEMBER_LEVEL);
    EXPECT_FALSE(panel.Visible());
    EXPECT_FALSE(Store<Guild>().IsLeader()) << "from now on he has no tools";
    EXPECT_EQ(Store<Guild>().GetMyTitle(), member);
    EXPECT_EQ(Asked(ask::GUILD_GET_GUILD_INFORMATION), 1);
    EXPECT_FALSE(Manage(2).Visible());
}

TEST_F(GuildMembersTest, EldersExpelMembersAndGiveNoTitles) {
    MeetAs(elder);
    EXPECT_FALSE(Manage(1).Visible()) << "the leader";
    const GuildManageMember_V2& panel = Manage(2);
    EXPECT_FALSE(panel.btn_kick_out->Interactable()) << "another elder";
    Touch(panel.toggle_be_member);
    EXPECT_FALSE(panel.toggle_be_member->On());
    EXPECT_TRUE(IsTold("SYSTEM_TIPS_824"));
    Touch(panel.btn_close);
    Manage(3);
    Touch(panel.btn_kick_out);
    game::Hear(answer::GUILD_KICK_OUT_OF_GUILD_ERROR, {.error_code = 1010});
    EXPECT_TRUE(panel.btn_kick_out->Interactable()) << "he may try again";
    Touch(panel.btn_kick_out);
    game::Hear(answer::GUILD_KICK_OUT_OF_GUILD);
    EXPECT_FALSE(panel.Visible());
    EXPECT_THAT(Listed(), ElementsAre("1", "2", "812"));
}

TEST_F(GuildMembersTest, ThePanelClosesWhenHeOrTheRightIsGone) {
    MeetAs(leader);
    const GuildManageMember_V2& panel = Manage(3);
    const auto hear = [](int32_t own, std::vector<S2C_GuildMember> members) {
        members.push_back({.session_id = self, .title = own});
        game::Hear(answer::GUILD_MEMBERS, {.members = members});
    };
    hear(leader, {{.session_id = 3, .title = elder}});
    EXPECT_TRUE(panel.toggle_be_member.Active()) << "somebody else has made him an elder";
    hear(leader, {});
    EXPECT_FALSE(panel.Visible());
    MeetAs(leader);
    Manage(3);
    ASSERT_TRUE(panel.Visible());
    hear(member, {{.session_id = 3, .title = leader}});
    EXPECT_FALSE(panel.Visible());
}

TEST_F(GuildMembersTest, SellsRoomWhileThereIsMore) {
    Belong(GuildTitle::Leader);
    Open(GUILD_PAGE::INFO);
    UserGuildVO& guild = Store<Guild>().guild_info;
    GuildMemberExpandUI& dialog = *Main().guild_info_UI->guild_member_expandUI;
    for (const auto& [times, now, next] : {std::tuple(0, "20", "25"), {1, "25", "30"}, {2, "30", "35"}}) {
        guild.expanded_times = times;
        dialog.Open();
        EXPECT_EQ(dialog.currentMemberText->Value(), now) << times;
        EXPECT_EQ(dialog.nextMemberText->Value(), next) << times;
    }
    const auto buy = [&](int64_t owned) {
        Store<UserCurrentDBVO>().resources[1] = owned;
        sent.clear();
        Touch(dialog.modify_ok_button);
        return Asked(ask::GUILD_MEMBER_EXPAND);
    };
    EXPECT_EQ(buy(400), 1);
    game::Hear(answer::GUILD_MEMBER_EXPAND);
    EXPECT_FALSE(dialog.modify_ok_button->Interactable()) << "a second press was meant for the first one";
    EXPECT_TRUE(Wait([&] { return dialog.modify_ok_button->Interactable(); }));
    guild.expanded_times = 3;
    EVENT_DEFINE::UPDATE_GUILD_INFO.Raise();
    EXPECT_FALSE(dialog.Visible());
    guild.expanded_times = 2;
    dialog.Open();
    EXPECT_EQ(buy(399), 0);
}

// ---- who wants to join

TEST_F(GuildMembersTest, DecidesOnApplicantsPageByPage) {
    Belong(GuildTitle::Elder);
    Open(GUILD_PAGE::INFO);
    GuildMembershipApplicationUI& page = *Main().guild_info_UI->guild_membership_application_UI;
    page.Open();
    EXPECT_TRUE(page.nohas_gob.Active());
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Sent(ask::GUILD_GET_GUILD_APPLY_LIST).size(), 2u) << "the answer was lost";
    game::Hear(answer::GUILD_GET_GUILD_APPLY_LIST,
               {.total_page = 2,
                .current_page = 2,
                .apply_infos = {{.session_id = 1}, {.session_id = 2, .state = 1}, {.session_id = 3}}});
    const std::vector<GuildMemberApplyItem*> rows =
        Rows<GuildMemberApplyItem>(page.guildJoinApplyListBasicGridAdapter->Object());
    ASSERT_EQ(rows.size(), 2u) << "one has found another guild";
    EXPECT_FALSE(page.btn_right->Interactable());
    Touch(rows[1]->btn_refuse);
    EXPECT_FALSE(rows[1]->btn_allow->Interactable());
    const C2S_ManageGuildApply decision = Sent(ask::GUILD_MANAGE_GUILD_JOIN_APPLY).back();
    EXPECT_EQ(decision.current_page, 2);
    EXPECT_FALSE(decision.agree);
    EXPECT_THAT(decision.player_session_id, ElementsAre(3));

    sent.clear();
    Touch(page.btn_agree_all);
    EXPECT_THAT(Sent(ask::GUILD_MANAGE_GUILD_JOIN_APPLY).back().player_session_id, ElementsAre(1, 3));
    EXPECT_FALSE(page.btn_refuse_all->Interactable()) << "until the server has answered";
    sent.clear();
    game::Hear(answer::GUILD_MANAGE_GUILD_JOIN_APPLY_ERROR, {.error_code = 1016});
    EXPECT_EQ(Sent(ask::GUILD_GET_GUILD_APPLY_LIST).back().int_value, 2) << "some may have found room";
    game::Hear(answer::GUILD_MANAGE_GUILD_JOIN_APPLY, {.total_page = 2, .current_page = 2});
    EXPECT_TRUE(page.nohas_gob.Active());
    Touch(page.btn_left);
    EXPECT_EQ(Sent(ask::GUILD_GET_GUILD_APPLY_LIST).back().int_value, 1) << "others still wait there";
}

TEST_F(GuildMembersTest, ApplicantsStayOnThePageThatWasTurnedToLast) {
    Belong(GuildTitle::Elder);
    Open(GUILD_PAGE::INFO);
    GuildMembershipApplicationUI& page = *Main().guild_info_UI->guild_membership_application_UI;
    page.Open();
    const auto answer_with = [](int32_t number) {
        game::Hear(answer::GUILD_GET_GUILD_APPLY_LIST,
                   {.total_page = 4, .current_page = number, .apply_infos = {{.session_id = number}}});
    };
    answer_with(1);
    for (int press = 0; press < 2; ++press) Touch(page.btn_right);
    EXPECT_EQ(Sent(ask::GUILD_GET_GUILD_APPLY_LIST).back().int_value, 3);
    game::Hear(answer::GUILD_MANAGE_GUILD_JOIN_APPLY, {.total_page = 4, .current_page = 1});
    for (const int32_t number : {2, 3}) answer_with(number);
    EXPECT_EQ(page.page_text->Value(), "3/4");
}

// More wait than stand on a page, so that it stays full.
TEST_F(GuildMembersTest, ASecondPressDecidesOnNobodyWhoHasJustMovedUp) {
    Belong(GuildTitle::Elder);
    Open(GUILD_PAGE::INFO);
    GuildMembershipApplicationUI& page = *Main().guild_info_UI->guild_membership_application_UI;
    page.Open();
    game::Hear(answer::GUILD_GET_GUILD_APPLY_LIST,
               {.total_page = 2, .current_page = 1, .apply_infos = {{.session_id = 1}, {.session_id = 2}}});
    const GuildMemberApplyItem& row =
        *Rows<GuildMemberApplyItem>(page.guildJoinApplyListBasicGridAdapter->Object())[0];
    Touch(row.btn_allow);
    const engine::Vec2 place = engine::Area::Of(row.btn_allow->Object())->ScreenRect().Center();
    const auto stay = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) Hover(place);
    };
    stay(30);  // longer than a double tap takes
    game::Hear(answer::GUILD_MANAGE_GUILD_JOIN_APPLY,
               {.total_page = 2, .current_page = 1, .apply_infos = {{.session_id = 2}, {.session_id = 3}}});
    stay(3);
    ASSERT_TRUE(row.btn_allow->Interactable());
    Tap(place);
    EXPECT_EQ(Sent(ask::GUILD_MANAGE_GUILD_JOIN_APPLY).size(), 1u);
}

// The dots come with each answer, too: asking at each of them would never end.
TEST_F(GuildMembersTest, HearsOfNewApplicantsWhileItLooksAtThem) {
    Belong(GuildTitle::Elder);
    Open(GUILD_PAGE::INFO);
    GuildMembershipApplicationUI& page = *Main().guild_info_UI->guild_membership_application_UI;
    page.Open();
    game::Hear(answer::GUILD_GET_GUILD_APPLY_LIST, {.total_page = 1, .current_page = 1});
    const auto hear_dots = [](int32_t has_applicants) {
        constexpr auto applications = static_cast<int32_t>(RedDotType::GUILD);
        game::Hear(answer::RED_DOT_PUSH,
                   {.operate_reddot_map = {{applications, {.has_red = has_applicants}}}});
    };
    const auto hear_of_change = [&](int32_t has_applicants) {
        game::Hear(answer::GUILD_UPDATE_SYNC, {.joined = true, .guild_info = {.guild_id = 5}});
        hear_dots(has_applicants);
    };
    for (const int32_t applicants : {1, 2}) {
        messages.clear();
        hear_of_change(1);
        EXPECT_EQ(Sent(ask::GUILD_GET_GUILD_APPLY_LIST).size(), 1u);
        messages.clear();
        game::Hear(answer::GUILD_GET_GUILD_APPLY_LIST,
                   {.total_page = 1,
                    .current_page = 1,
                    .apply_infos = std::vector<S2C_GuildApplyInfo>(applicants, {.session_id = somebody})});
        hear_dots(1);
        EXPECT_THAT(Sent(ask::GUILD_GET_GUILD_APPLY_LIST), IsEmpty());
        EXPECT_FALSE(page.nohas_gob.Active());
    }
    messages.clear();
    hear_of_change(0);
    EXPECT_TRUE(page.nohas_gob.Active()) << "they have thought better of it";
    EXPECT_THAT(Sent(ask::GUILD_GET_GUILD_APPLY_LIST), IsEmpty());
}

TEST_F(GuildMembersTest, TakesItsOwnApplicationsBack) {
    Open();
    Touch(Window().join_guild_UI3->btn_apply_list);
    GuildApplyListUI& list = *Window().join_guild_UI3->applyListUI;
    const auto count = [&] {
        Frames();
        return RowsIn<GuildItem>(list.Object()).size();
    };
    for (int time = 0; time < 2; ++time)
        game::Hear(answer::GUILD_APPLY_GUILD_LIST,
                   {.guild_simple_info_array = {{.guild_id = 1, .is_applyed = true},
                                                {.guild_id = 2, .is_applyed = true}}});
    EXPECT_EQ(count(), 2u) << "told twice";
    Touch(RowsIn<GuildItem>(list.Object())[0]->btn_cancel);
    const int32_t guild = Sent(ask::GUILD_CANCEL_JOIN_GUILD).back().guild_id;
    game::Hear(answer::GUILD_CANCEL_JOIN_GUILD, {.int_value = guild});
    EXPECT_EQ(count(), 1u);
    game::Hear(answer::GUILD_CANCEL_JOIN_GUILD, {.int_value = 3 - guild});
    EXPECT_TRUE(list.nohas_gob.Active());
}

class GuildMemberRowTest : public RowTest {
  protected:
    const std::vector<UserGuildMemberVO> members = {
        UserGuildMemberVO(S2C_GuildMember{.session_id = 812,
                                          .title = leader,
                                          .name = "晨星",
                                          .online = 1,
                                          .level = 60,
                                          .contribution = 1280}),
        UserGuildMemberVO(S2C_GuildMember{.session_id = 2,
                                          .title = elder,
                                          .name = "一位名字很长很长的老朋友",
                                          .offline_time = now,
                                          .suspended = true}),
        UserGuildMemberVO(S2C_GuildMember{
            .session_id = 3, .title = member, .name = "阿石", .online = 2, .week_contribution = 7})};
};

TEST_F(GuildMemberRowTest, MembersKeepNothingOfOthers) {
    ExpectNothingLeft<GuildMemberPageItem, UserGuildMemberVO>(
        members,
        [](GuildMemberPageItem& row, const UserGuildMemberVO& one) { row.SetData(one, one.session_id); });
}
TEST_F(GuildMemberRowTest, WhoWasFoundKeepsNothingOfOthers) {
    ExpectNothingLeft<GuildFindResultItem>(members);
}
TEST_F(GuildMemberRowTest, ApplicantsKeepNothingOfOthers) {
    ExpectNothingLeft<GuildMemberApplyItem>(std::vector<GuildApplyGridItemModel>{
        {{.session_id = 1, .name = "晨星", .level = 9, .online = 1, .age = 30}, 1},
        {{.session_id = 2, .age = -1}, 2}});
}

}  // namespace
}  // namespace game
