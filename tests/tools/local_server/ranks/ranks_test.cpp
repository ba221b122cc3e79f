#include <set>

#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "net/messages/honours_records.h"
#include "net/messages/mail.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/ranks/best_runs.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

TEST_F(Together, AreRankedByTheirDuels) {
    const auto place = [&](int32_t arena) {
        const C2S_PvpGetRankList wanted{.type = 1, .arena_type = arena};
        return anna.Ask(ask::PVP_GET_RANK_LIST, answer::PVP_GET_RANK_LIST, wanted).self_ranking;
    };
    EXPECT_EQ(place(0), 0) << "who has fought no duel";
    S2C_PVPBattleResult duel;
    players.Change(
        [&](Changes& all) { Climb(service.For(anna.id), all, GameMode::pvp_1v1_rank, true, duel); });
    const int32_t own = place(0);
    EXPECT_GT(own, 1) << "behind players of higher ranks";
    EXPECT_EQ(place(1), 0) << "the other arena has ranks of its own";
    const auto of_friends = anna.Ask(ask::PVP_GET_RANK_LIST, answer::PVP_GET_RANK_LIST, {.type = 0});
    ASSERT_EQ(of_friends.info_list.size(), 1u) << "she has no friends";
    EXPECT_EQ(of_friends.self_info.rank_level_info.rank_star, duel.rank_level_info.rank_star);
    EXPECT_EQ(anna.Ask(ask::PVP_GET_ALL_RANK_LIST, answer::PVP_GET_ALL_RANK_LIST).self_ranking, own);
}

TEST_F(Together, AreRankedAloneAndBesideOthers) {
    Meet();
    Begin();
    ben.Ask(ask::QUIT_GAME);
    ben.Ask(ask::QUIT_ROOM);
    anna.AskById(ask::BATTLE_RESULT,
                 C2S_SendGVEBattleResult{.is_win = true, .wave_index = 13, .end_frame = 900});
    const auto place = [&](int32_t type) {
        const C2S_GameRank wanted{.type = type, .chapter = four_seats};
        return anna.Ask(ask::GVE_RANK_LIST, answer::GVE_RANK_LIST, wanted).self_ranking;
    };
    EXPECT_EQ(place(0), 1);
    EXPECT_EQ(place(1), 0) << "she has begun it with somebody";
    EXPECT_EQ(place(2), 1);
    EXPECT_GT(anna.Ask(ask::GVE_RANK_LEVEL_LIST, answer::GVE_RANK_LEVEL_LIST).self_ranking, 1)
        << "others have won later levels";
}

TEST_F(Together, AreRankedByDamageWhenTheyHaveWonTogether) {
    Meet();
    Begin();
    const C2S_SendGVEBattleResult result{
        .is_win = true,
        .wave_index = 13,
        .statistics = {{anna.id, {.final_damage = 1000}}, {ben.id, {.final_damage = 2000}}},
        .end_frame = 900};
    for (Guest* guest : {&anna, &ben}) guest->AskById(ask::BATTLE_RESULT, result);
    const auto ranks = anna.Ask(ask::GVE_RANK_LIST, answer::GVE_RANK_LIST, {.chapter = four_seats});
    ASSERT_GT(ranks.info_list.size(), 1u);
    EXPECT_EQ(ranks.info_list[0].session_id, ben.id);
    EXPECT_EQ(ranks.self_ranking, 2);
}

TEST_F(Together, ReadThatOthersHaveFoughtOnTheLastDays) {
    std::set<int64_t> days;
    for (const auto& run : anna.Ask(ask::GVE_RANK_LEVEL_LIST, answer::GVE_RANK_LEVEL_LIST).info_list)
        days.insert(Calendar::DayOf(run.result_time / 1000));
    ASSERT_GT(days.size(), 5u);
    EXPECT_GT(*days.begin(), Calendar::Today() - 30);
    EXPECT_LE(*days.rbegin(), Calendar::Today());
}

TEST_F(Together, AreRankedInTheAbyssByTheKeyThatHasOpenedIt) {
    constexpr int32_t behind_the_door = 3, every_key = -1, first_key = 100431, other_key = 100432;
    anna.Ask(ask::ENDLESS_GVE_CREATE_ROOM, {.level = behind_the_door});
    anna.Ask(ask::ENDLESS_START_BATTLE);
    anna.Reconnect();
    anna.Ask(ask::ENDLESS_READY_FINISH);
    anna.AskById(ask::ENDLESS_GVE_BATTLE_RESULT,
                 C2S_SendEndlessGVEBattleResult{.wave_index = 12, .end_frame = 900});
    const auto ranks = [&](int32_t key) {
        return anna.Ask(ask::ENDLESS_SPAN_RANK_LIST, answer::ENDLESS_SPAN_RANK_LIST,
                        {.chapter = behind_the_door, .key_id = key});
    };
    EXPECT_GT(ranks(every_key).self_ranking, 0);
    EXPECT_GT(ranks(first_key).self_ranking, 0);
    EXPECT_EQ(ranks(other_key).self_ranking, 0);
    EXPECT_FALSE(ranks(other_key).info_list.empty());
}

TEST_F(Together, HearWhomTheyHavePassedWithAVictory) {
    Meet();
    Begin();
    const auto hears_of_rise = [&](Guest& guest, bool is_win) {
        guest.Listen();
        C2S_SendGVEBattleResult result{.is_win = is_win, .wave_index = 13, .end_frame = 900};
        result.statistics[anna.id].final_damage = 70;
        result.statistics[ben.id].final_damage = 50;
        guest.AskById(ask::BATTLE_RESULT, result);
        return std::ranges::count(guest.Listen(), answer::GVE_RANK_UP_LIST.id) == 1;
    };
    ASSERT_TRUE(hears_of_rise(anna, true));
    const S2C_GVERankUpListInfo rise = anna.Told(answer::GVE_RANK_UP_LIST);
    EXPECT_EQ(rise.cur_self_rank, 1);
    EXPECT_EQ(rise.last_self_rank, 0) << "she had no rank";
    ASSERT_GT(rise.info_list.size(), 1u);
    EXPECT_EQ(rise.info_list[0].session_id, anna.id);
    EXPECT_EQ(rise.info_list[1].cur_rank, 2);
    EXPECT_EQ(rise.info_list[1].session_id, ben.id) << "though he hasn't reported the battle yet";
    EXPECT_FALSE(hears_of_rise(ben, false));
}

TEST_F(Together, ArePaidOnceForWavesAgainstTheBosses) {
    const auto take = [&](int32_t wave) {
        anna.Listen();
        anna.Ask(ask::MGVE_RECEIVE_WAVE_REWARDS, {.int_value = wave});
        const std::vector<int32_t> told = anna.Listen();
        return std::ranges::count(told, answer::MGVE_RECEIVE_WAVE_REWARDS.id) == 1;
    };
    EXPECT_FALSE(take(2)) << "she hasn't fought yet";
    anna.Ask(ask::MGVE_CREATE_ROOM, {.level = anna.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info.current_boss});
    anna.Ask(ask::MGVE_START_BATTLE);
    anna.Reconnect();
    anna.Ask(ask::MGVE_READY_FINISH);
    anna.AskById(ask::MGVE_BATTLE_RESULT, C2S_SendGVEBattleResult{.wave_index = 5, .end_frame = 3000});
    EXPECT_FALSE(take(6));
    EXPECT_TRUE(take(4));
    EXPECT_FALSE(take(4));
    const S2C_MGVEEntrance entrance = anna.Ask(ask::MGVE_INFO, answer::MGVE_INFO);
    EXPECT_EQ(entrance.info.max_wave, 5);
    EXPECT_EQ(entrance.info.received_wave_rewards, std::vector{4});
    EXPECT_GT(entrance.rank_list.self_ranking, 0);
}

// She has led the ladder and is among the first in a level; he has done nothing.
TEST_F(Together, ArePaidOnceForThePlacesOfASeason) {
    constexpr Common<C2S_IntHolder> paid_season{"paid_season"};
    constexpr int32_t jade = 1;
    const int32_t last = PresentSeason(service.tables);
    BeginNextSeason(service);
    players.Change([&](Changes& all) {
        all.Of(paid_season).int_value = last;
        all.Of(anna.id, ladders[0]) = {.rank = {.rank_level = 99, .rank_star = 1}, .season = last};
        all.Of(anna.id, best_runs).runs = {
            {.is_alone = true, .run = {.gve_level = four_seats, .wave_index = 99}}};
    });
    for (int times = 0; times < 2; ++times) service.Tick(service.Now());
    const auto letters = [](Guest& guest) {
        std::vector<S2C_MailVO> mails = guest.Ask(ask::MAIL_GET_ALL, answer::MAIL_GET_ALL).mails;
        std::erase_if(mails, [](const S2C_MailVO& mail) { return mail.title != "SEASON_MAIL_TITLE"; });
        return mails;
    };
    EXPECT_TRUE(letters(ben).empty());
    const std::vector<S2C_MailVO> told = letters(anna);
    ASSERT_EQ(told.size(), 1u);
    const std::vector<S2C_UserResourcesVO>& gifts = told[0].resources;
    ASSERT_EQ(std::ranges::count(gifts, jade, &S2C_UserResourcesVO::type), 1);
    EXPECT_GT(std::ranges::find(gifts, jade, &S2C_UserResourcesVO::type)->count, 1000 + 2000) << "for both";
}

}  // namespace
}  // namespace game
