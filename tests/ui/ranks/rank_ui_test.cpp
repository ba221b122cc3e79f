#include "ui/ranks/rank_ui.h"

#include <algorithm>
#include <gmock/gmock.h>

#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/trials/hear.h"
#include "net/messages/gve.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "net/messages/pvp.h"
#include "tests/ui/let_server_answer.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/ranks/gve_rank_ui.h"
#include "ui/ranks/season_reward_preview_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
namespace answer = S2C_MESSAGE_TYPE;

S2C_PVPRankPlayerInfo Duellist(int32_t id, const std::string& name, int32_t level, int32_t star = 1) {
    return {.session_id = id, .name = name, .rank_level_info = {.rank_level = level, .rank_star = star}};
}

class RankUITest : public ScreenTest {
  protected:
    RankUITest() { LoadScene("main"); }

    void Open(Enum_RankType page) {
        HallScreens::Open<RankUI>([page](RankUI& ranks) { ranks.Open(static_cast<int32_t>(page), 0); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<RankUI>().Active(); }));
        GoOn();
    }
    void GoOn() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    }
    static RankUI& Ranks() { return *HallScreens::Held<RankUI>(); }
    // With their ranks; the player himself last.
    std::vector<std::string> Seen(const RankBoard& board) {
        GoOn();
        std::vector<std::string> seen;
        for (const RankFace* face : RowsIn<RankFace>(board.Object()))
            seen.push_back(face->rank_text->Value() + face->name_text->Value());
        return seen;
    }
    int64_t Requests(int32_t type) const { return std::ranges::count(sent, type); }
};

TEST_F(RankUITest, ShowsThePlayersOwnPlaceWhereverItIs) {
    Open(Enum_RankType::Pvp);
    game::Hear(answer::PVP_GET_RANK_LIST, {.info_list = {Duellist(5, "云归处", 7), Duellist(6, "阿檀", 6)},
                                           .self_info = Duellist(812, "晨星", 1, 2),
                                           .self_ranking = 41'208});
    EXPECT_THAT(Seen(*Ranks().pvpRankListUI->board), ElementsAre("1云归处", "2阿檀", "41208晨星"));
    EXPECT_EQ(Ranks().playerUI->player_name->Value(), "") << "the server is asked about the first";
    game::Hear(answer::USER_SIMPLE_PANNEL, {.session_id = 5, .name = "云归处", .level = 61});
    EXPECT_EQ(Ranks().playerUI->player_name->Value(), "云归处");

    Press(RowsIn<RankFace>(Ranks().pvpRankListUI->board->Object())[1]->choose_button);
    game::Hear(answer::USER_SIMPLE_PANNEL, {.session_id = 6, .name = "阿檀", .level = 40});
    EXPECT_EQ(Ranks().playerUI->player_name->Value(), "阿檀");
    Press(Ranks().pvpRankListUI->board->self_rank_item->choose_button);
    game::Hear(answer::USER_SIMPLE_PANNEL, {.session_id = 812, .name = "晨星", .level = 2});
    EXPECT_EQ(Ranks().playerUI->player_name->Value(), "晨星");
}

TEST_F(RankUITest, ShowsOnlyWhatWasChosenLast) {
    Open(Enum_RankType::Pvp);
    Ranks().pvpRankListUI->SetPage(PvpRankListUI::fair);
    game::Hear(answer::PVP_GET_RANK_LIST, {.info_list = {Duellist(5, "云归处", 7)}});
    EXPECT_TRUE(Seen(*Ranks().pvpRankListUI->board).empty());
    EXPECT_TRUE(Ranks().loading_gob.Active());
    game::Hear(answer::PVP_GET_RANK_LIST, {});
    EXPECT_THAT(Seen(*Ranks().pvpRankListUI->board), ElementsAre("-晨星"));
    EXPECT_TRUE(Ranks().pvpRankListUI->board->no_rank_gob.Active());
    EXPECT_FALSE(Ranks().loading_gob.Active());
}

// The server tells nothing about who has no rank.
TEST_F(RankUITest, WithoutARankTheRowStillHasThePlayersGuild) {
    Store<Guild>().guild_info.guild_name = "雾岭守望";
    Open(Enum_RankType::Pvp);
    game::Hear(answer::PVP_GET_RANK_LIST, {});
    GoOn();
    EXPECT_THAT(Ranks().pvpRankListUI->board->self_rank_item->facts_text->Value(),
                testing::HasSubstr("雾岭守望"));
    Store<Guild>().QuitGuild();
}

TEST_F(RankUITest, NobodyOfTheLastBoardStandsBesideARefusedOne) {
    Open(Enum_RankType::GveMore);
    game::Hear(answer::GVE_RANK_LEVEL_LIST, {.info_list = {{.session_id = 5, .name = "云归处"}}});
    game::Hear(answer::USER_SIMPLE_PANNEL, {.session_id = 5, .name = "云归处"});
    ASSERT_EQ(Ranks().playerUI->player_name->Value(), "云归处");
    Ranks().rankGveUI->SetPage(static_cast<int>(Enum_GveRankType::OneOverallRank));
    game::Hear(answer::GVE_RANK_LEVEL_LIST_ERROR, {.error_code = 2006});
    EXPECT_EQ(Ranks().playerUI->player_name->Value(), "");
}

TEST_F(RankUITest, WaitsForNoAnswerThatIsLost) {
    Open(Enum_RankType::Pvp);
    LetServerAnswer();
    Ranks().pvpRankListUI->SetPage(PvpRankListUI::fair);
    game::Hear(answer::PVP_GET_RANK_LIST, {.info_list = {Duellist(5, "云归处", 7)}});
    EXPECT_THAT(Seen(*Ranks().pvpRankListUI->board), ElementsAre("1云归处", "-晨星"));
}

TEST_F(RankUITest, ListsAllFriendsAndThePlayerAmongThem) {
    Store<Friends>().SetFriends(
        {.friend_list = {{.pannel = {.session_id = 7,
                                     .name = "无人提起",
                                     .rank_level_info = {.rank_level_info = {.rank_level = 3}}}},
                         {.pannel = {.session_id = 6, .name = "阿檀"}}}});
    Open(Enum_RankType::Friend);
    game::Hear(answer::PVP_GET_RANK_LIST,
               {.info_list = {Duellist(6, "阿檀", 6)}, .self_info = Duellist(812, "晨星", 3, 2)});
    EXPECT_THAT(Seen(*Ranks().pvpRankListUI->board), ElementsAre("1阿檀", "2晨星", "3无人提起", "2晨星"));
    // Without a rank he isn't among them.
    Ranks().pvpRankListUI->Open(Enum_PvPRankType::Friend, PlayerCard::nobody);
    game::Hear(answer::PVP_GET_RANK_LIST, {.info_list = {Duellist(6, "阿檀", 6)}});
    EXPECT_THAT(Seen(*Ranks().pvpRankListUI->board), ElementsAre("1阿檀", "2无人提起", "-晨星"));
    // The rank on his page is that of usual duels.
    Ranks().pvpRankListUI->SetPage(PvpRankListUI::fair);
    game::Hear(answer::PVP_GET_RANK_LIST, {.info_list = {Duellist(6, "阿檀", 1)}});
    EXPECT_THAT(Seen(*Ranks().pvpRankListUI->board), ElementsAre("1阿檀", "2无人提起", "-晨星"));
    Store<Friends>().SetFriends({});
}

TEST_F(RankUITest, KeepsAllForWhoComesBackFromAPlayer) {
    Open(Enum_RankType::Achievement);
    game::Hear(answer::HONOR_RANK_LIST,
               {.rank_list = {{.session_id = 5, .name = "云归处", .rank_point = 900}}});
    const auto asked = [&] { return Requests(C2S_MESSAGE_TYPE::HONOR_RANK_LIST.id); };
    EXPECT_EQ(asked(), 1);
    GoOn();
    Ranks().is_init = false;
    Ranks().Close();
    GoOn();
    Ranks().Open(RankUI::nothing, PlayerCard::nobody);
    EXPECT_THAT(Seen(*Ranks().rankAchievementUI->board), ElementsAre("1云归处", "-晨星"));
    EXPECT_EQ(asked(), 1);
    Ranks().is_init = true;
    Ranks().Open(RankUI::nothing, PlayerCard::nobody);
    EXPECT_EQ(Ranks().CurrentPage(), static_cast<int32_t>(Enum_RankType::GveMore));
}

// Rows are drawn while he scrolls.
TEST_F(RankUITest, KeepsItsFormUntilAnotherBoardIsThere) {
    Open(Enum_RankType::GveMore);
    S2C_GVERankListInfo ranks;
    for (int32_t id = 1; id <= 30; ++id)
        ranks.info_list.push_back(
            {.session_id = id, .gve_level = 4, .wave_index = 9, .player_arr = {{.session_id = id}}});
    game::Hear(answer::GVE_RANK_LEVEL_LIST, ranks);
    GoOn();
    const RankGveUI& page = *Ranks().rankGveUI;
    const auto facts = [&] {
        GoOn();
        return RowIn<RankFace>(page.board->rankListAdapter->Object())->facts_text->Value();
    };
    const std::string before = facts();
    Press(page.numberButtons[1]);
    page.board->rankListAdapter->ScrollTo(29);
    EXPECT_EQ(facts(), before);
}

TEST_F(RankUITest, LeadsToThoseWhoFoughtTogether) {
    Open(Enum_RankType::GveMore);
    game::Hear(
        answer::GVE_RANK_LEVEL_LIST,
        {.info_list = {{.session_id = 5,
                        .name = "云归处",
                        .gve_level = 4,
                        .wave_index = 9,
                        .player_arr = {{.session_id = 5, .name = "云归处"},
                                       {.session_id = 6, .name = "阿檀", .damage = engine::BigInt(120'000)},
                                       {.session_id = 8, .name = "小满"}}},
                       {.session_id = 7,
                        .name = "独行",
                        .gve_level = 4,
                        .wave_index = 8,
                        .player_arr = {{.session_id = 7}}}}});
    GoOn();
    const std::vector<RankFace*> rows = RowsIn<RankFace>(Ranks().rankGveUI->board->Object());
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_FALSE(rows[1]->team_button.Active()) << "he was alone";
    Press(rows[0]->team_button);
    EXPECT_TRUE(Wait([] { return HallScreens::Held<GveRankPlayersPop>().Active(); }));
    GoOn();
    std::vector<std::string> members;
    for (const RankFace* face : RowsIn<RankFace>(HallScreens::Held<GveRankPlayersPop>()->Object()))
        members.push_back(face->rank_text->Value() + face->name_text->Value() + face->score_text->Value());
    EXPECT_THAT(members, ElementsAre("1阿檀12万", "2云归处守过第 9 波", "2小满守过第 9 波"));
}

TEST_F(RankUITest, GuildsComeInPages) {
    Open(Enum_RankType::Guild);
    const auto page = [](int32_t first, int32_t count) {
        S2C_GuildRankList list;
        for (int32_t id = first; id < first + count; ++id)
            list.guild_infos.push_back({.guild_id = id, .guild_name = std::to_string(id)});
        return list;
    };
    const auto asked = [&] { return Requests(C2S_MESSAGE_TYPE::RANK_GUILD_PVP.id); };
    game::Hear(answer::RANK_GUILD_PVP, page(1, 20));
    GoOn();
    EXPECT_EQ(asked(), 1);
    EXPECT_EQ(Ranks().rankGuildUI->guild_curr->guild_name->Value(), "1");
    Ranks().rankGuildUI->rank_list_adapter->ScrollTo(19);
    GoOn();
    EXPECT_EQ(asked(), 2);
    game::Hear(answer::RANK_GUILD_PVP, page(21, 3));
    GoOn();
    EXPECT_EQ(Ranks().rankGuildUI->rank_list_adapter->GetItemsCount(), 23);
    Ranks().rankGuildUI->rank_list_adapter->ScrollTo(22);
    GoOn();
    EXPECT_EQ(asked(), 2) << "there are no more";
}

TEST_F(RankUITest, PrizesTellForWhichPlaces) {
    const auto places = [&] {
        EXPECT_TRUE(Wait([] { return HallScreens::Held<RankPrizesUI>().Active(); }));
        GoOn();
        std::vector<std::string> seen;
        for (const RankPrizeItem* item : RowsIn<RankPrizeItem>(HallScreens::Held<RankPrizesUI>()->Object()))
            seen.push_back(item->rank_text->Value());
        if (seen.size() > 4) seen.resize(4);
        return seen;
    };
    SeasonRewardPreviewUI::Open(Enumn_SeasonRewardType::PVP_SERVER);
    EXPECT_THAT(places(), ElementsAre("1", "2", "3", "4-10"));
    SeasonRewardPreviewUI::Open(Enumn_SeasonRewardType::GveMore);
    EXPECT_THAT(places(), ElementsAre("1", "2", "3", "4-20"));
    PvpRankRewardUI::Open({.list = {{.level = 2, .resources = {{.type = 0, .count = 100}}}}});
    EXPECT_THAT(places(), ElementsAre("先登")) << "of the ranks that are reached";
}

}  // namespace
}  // namespace game
