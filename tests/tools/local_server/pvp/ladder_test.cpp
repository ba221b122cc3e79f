#include "tools/local_server/pvp/ladder.h"

#include <gmock/gmock.h>

#include "net/messages/honours.h"
#include "net/messages/items.h"
#include "net/messages/mail.h"
#include "net/messages/pvp.h"
#include "tests/tools/local_server/server_test.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/pvp/team_run.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;

class LadderTest : public ServerTest {
  protected:
    S2C_PVPBattleResult Duel(bool is_won, GameMode mode = GameMode::pvp_1v1_rank) {
        S2C_PVPBattleResult result;
        players.Change([&](Changes& all) { Climb(service.For(anna), all, mode, is_won, result); });
        return result;
    }
    void CountTeamDuel(bool is_won) {
        players.Change([&](Changes& all) { CountForRun(service.For(anna), all, is_won); });
    }
    void StandAt(int32_t rank, int32_t star, int32_t points = 0) {
        players.Change(anna, ladders[0], [&](Ladder& ladder, Player&) {
            ladder.rank = ladder.best = {.rank_level = rank, .rank_star = star};
            ladder.points = points;
        });
    }
};

TEST_F(LadderTest, AVictoryIsAStarAndADefeatOneLess) {
    const struct {
        const char* what;
        int32_t rank, star, points;
        bool is_won;
        int32_t rank_after, star_after;
    } duels[] = {
        {"a victory", 3, 2, 0, true, 3, 3},
        {"beyond the last star", 3, 4, 0, true, 4, 1},
        {"a defeat", 3, 2, 0, false, 3, 1},
        {"with the last star", 3, 1, 0, false, 2, 4},
        {"with a full bar", 3, 2, 80, false, 3, 2},
        {"a beginner's defeat", 1, 2, 0, false, 1, 2},
        {"the last rank has no end", 7, 40, 0, true, 7, 41},
    };
    for (const auto& duel : duels) {
        SCOPED_TRACE(duel.what);
        StandAt(duel.rank, duel.star, duel.points);
        const S2C_PVPBattleResult result = Duel(duel.is_won);
        EXPECT_EQ(result.rank_level_info.rank_level, duel.rank_after);
        EXPECT_EQ(result.rank_level_info.rank_star, duel.star_after);
        EXPECT_EQ(result.pre_rank_level_info.rank_star, duel.star);
    }
    constexpr int32_t full = 60;
    StandAt(1, 2, full);
    EXPECT_EQ(Duel(false).protect_point, full) << "a beginner has no star to save";
}

// It was in the next season for a moment, or still is in the last one.
TEST_F(LadderTest, AClockThatIsWrongEndsNoSeason) {
    StandAt(5, 2);
    players.Change([&](Changes& all) {
        all.Of(anna, ladders[0]).season = PresentSeason(service.tables) + 1;
        all.Of(Common<C2S_IntHolder>{"paid_season"}).int_value = PresentSeason(service.tables) + 1;
    });
    AskAll(ask::PVP_GET_RANK_INFO, C2S_EmptyVO());
    EXPECT_EQ(RankOf(service.For(anna), GameMode::pvp_1v1_rank).rank_level, 5);
    service.Tick(service.Now() + std::chrono::seconds(1));
    for (const S2C_MailVO& mail : Ask<S2C_MailList>(ask::MAIL_GET_ALL).mails)
        EXPECT_NE(mail.title, "SEASON_MAIL_TITLE");
}

TEST_F(LadderTest, PaysForEachStarAndRankOnceASeason) {
    StandAt(3, 4);
    const S2C_UserReward first = Duel(true).users_reward.at(0);
    const std::vector<S2C_UserResourcesVO> silver_and_jade = {{.type = 0, .count = 300 + 11'000},
                                                              {.type = 1, .count = 270}};
    EXPECT_EQ(first.rank_point_resource, silver_and_jade) << "for the star, and the boxes of four ranks";
    Duel(false);
    EXPECT_TRUE(Duel(true).users_reward.empty()) << "he has had that star";
    for (int victory = 0; victory < 8; ++victory) {
        for (const S2C_UserReward& reward : Duel(true, GameMode::pvp_fair).users_reward)
            EXPECT_EQ(reward.rank_point_resource.size(), 1u) << "the boxes were in the other arena";
    }
}

TEST_F(LadderTest, TheBestRankKeepsAStarThatIsLost) {
    StandAt(3, 3);
    Duel(false);
    const auto duels = Ask<S2C_BattleStatisticsSummarys>(ask::BATTLE_STATISTICS_SUMMARY,
                                                         D2D_SessionIdHolder{.session_id = anna})
                           .pvp_summarys;
    EXPECT_EQ(duels.rank_level_info.rank_star, 2);
    EXPECT_EQ(duels.history_rank_level_info.rank_star, 3);
}

TEST_F(LadderTest, ANewSeasonBeginsLowerAndPaysForTheLastOneOnce) {
    const int32_t last = PresentSeason(service.tables);
    StandAt(5, 3);
    players.Change(anna, ladders[0], [&](Ladder& ladder, Player&) { ladder.season = last; });
    BeginNextSeason(service);
    const int64_t silver = Anna().character.resources[0];
    const auto told = AskAll(ask::PVP_GET_RANK_INFO, C2S_EmptyVO());
    EXPECT_EQ(told.front().GetData<S2C_PVPRankInfo>().normal_rank_info.rank_level_info.rank_level, 3);
    const auto change = told.back().GetData<S2C_SeasonChange>();
    EXPECT_EQ(change.pre_rank_level_info.rank_level, 5);
    EXPECT_EQ(change.now_rank_level_info.rank_level, 3);
    EXPECT_EQ(Anna().character.resources[0], silver + 6000);
    EXPECT_EQ(AskAll(ask::PVP_GET_RANK_INFO, C2S_EmptyVO()).size(), 1u);
    EXPECT_EQ(Anna().character.resources[0], silver + 6000);

    players.Change(anna, battle_counts, [&](BattleCounts& counts, Player&) {
        counts.seasons.season_infos = {{.season_id = last}};
    });
    const auto past =
        Ask<S2C_PVPSeasonInfos>(ask::HISTORY_SEASON_INFOS, D2D_SessionIdHolder{.session_id = anna});
    EXPECT_EQ(past.season_infos.at(0).rank_level_info.rank_level, 5) << "her page remembers it";
}

// ---- runs of duels in teams

class TeamRunTest : public LadderTest {};

TEST_F(TeamRunTest, EndsWithThreeDefeatsAndGoesOnWithATicket) {
    constexpr int32_t ticket = 21;  // as it's bought
    const auto info = [&] { return Ask<S2C_PVP2V2Info>(ask::PVP_2V2_INFO); };
    CountTeamDuel(true);
    EXPECT_EQ(info().win_times, 1) << "a partner's invitation is enough";
    EXPECT_TRUE(info().joined);
    EXPECT_EQ(Ask<S2C_Lobby_Error>(ask::PVP_2V2_RECEIVE_AWARD, C2S_IntHolder{.int_value = 2}).error_code,
              2132);
    const auto paid = Ask<S2C_PVP2V2Info>(ask::PVP_2V2_RECEIVE_AWARD, C2S_IntHolder{.int_value = 1});
    EXPECT_THAT(paid.received_award_ids, testing::ElementsAre(1));
    EXPECT_EQ(Ask<S2C_Lobby_Error>(ask::PVP_2V2_RECEIVE_AWARD, C2S_IntHolder{.int_value = 1}).error_code,
              2132);
    for (int i = 0; i < 4; ++i) CountTeamDuel(false);
    EXPECT_EQ(info().lose_times, 3);
    EXPECT_EQ(Ask<S2C_Lobby_Error>(ask::PVP_2V2_JOIN).error_code, 2131);
    EXPECT_EQ(Ask<S2C_Lobby_Error>(ask::PVP_2V2_REFRESH).error_code, 1901) << "without a ticket";
    players.Change(anna, [](Player& player) { player.character.resources[1] = 1000; });
    AskAll(ask::BUY_ITEM, C2S_BuyItmes{.conf_id = ticket, .buy_count = 1});
    const auto renewed = Ask<S2C_PVP2V2Info>(ask::PVP_2V2_REFRESH);
    EXPECT_TRUE(renewed.joined);
    EXPECT_EQ(renewed.lose_times, 0);
    EXPECT_EQ(renewed.twice_win_times, 1);
}

TEST_F(TeamRunTest, WhatWasWonAndNotTakenComesByMailInTheNextWeek) {
    CountTeamDuel(true);
    players.Change(anna, [](Player& player) {
        std::string& run = player.kept["team_run"];
        const std::string week = std::to_string(Calendar::ThisWeek());
        run.replace(run.find(week), week.size(), std::to_string(Calendar::ThisWeek() - 1));
    });
    for (int time = 0; time < 2; ++time) service.Tick(service.Now());
    std::vector<S2C_MailVO> letters = Ask<S2C_MailList>(ask::MAIL_GET_ALL).mails;
    std::erase_if(letters, [](const S2C_MailVO& letter) { return letter.title != "PVP_2V2_MAIL_TITLE"; });
    ASSERT_EQ(letters.size(), 1u);
    EXPECT_FALSE(letters[0].resources.empty() && letters[0].item_rewards.empty());
    EXPECT_EQ(Ask<S2C_PVP2V2Info>(ask::PVP_2V2_INFO).win_times, 0);
}

}  // namespace
}  // namespace game
