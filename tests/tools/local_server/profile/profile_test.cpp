#include "net/messages/profile.h"

#include <gmock/gmock.h>

#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/honours.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/honours/honours.h"
#include "tools/local_server/profile/likes.h"
#include "tools/local_server/profile/refusals.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct ProfilesTogether : Together {
    S2C_Pannel PageOf(Guest& viewer, int32_t player) {
        return viewer.Ask(ask::USER_PANNEL, answer::USER_PANNEL, {.session_id = player});
    }
    std::vector<int32_t> Likers(int32_t player, int32_t type) {
        std::vector<int32_t> ids;
        for (const S2C_LikeUserInfo& one :
             anna.Ask(ask::USER_LIKE_RANK, answer::USER_LIKE_RANK, {.session_id = player, .type = type})
                 .rank_list)
            ids.push_back(one.session_id);
        return ids;
    }
    template <class Record>
    Refused WhyNot(Request<Record> request, Reply<S2C_Lobby_Error> refusal,
                   const std::type_identity_t<Record>& data) {
        return static_cast<Refused>(anna.Ask(request, refusal, data).error_code);
    }
};

TEST_F(ProfilesTogether, LikesOfThisWeekAreCountedApart) {
    anna.Ask(ask::USER_LIKE, {.session_id = ben.id});
    EXPECT_THAT(Likers(ben.id, 0), ElementsAre(anna.id));
    EXPECT_EQ(PageOf(anna, ben.id).top_like_users.size(), 1u);
    const auto count = [&](int32_t type) {
        return anna.Ask(ask::USER_LIKE_RANK, answer::USER_LIKE_RANK, {.session_id = ben.id, .type = type})
            .total_like_count;
    };
    EXPECT_EQ(count(0), 1);
    players.Change(ben.id, week_of_likes, [](WeekOfLikes& likes, Player&) { --likes.week; });
    EXPECT_THAT(Likers(ben.id, 0), IsEmpty());
    EXPECT_EQ(count(0), 0);
    EXPECT_THAT(Likers(ben.id, 1), ElementsAre(anna.id));
    EXPECT_EQ(count(1), 1);

    constexpr int32_t sample = 90001;
    const S2C_LikeRankInfo all =
        anna.Ask(ask::USER_LIKE_RANK, answer::USER_LIKE_RANK, {.session_id = sample, .type = 1});
    int32_t sum = 0;
    for (const S2C_LikeUserInfo& liker : all.rank_list) sum += liker.like_count;
    EXPECT_EQ(sum, all.total_like_count) << "all are on the first page";
}

TEST_F(ProfilesTogether, SamplePlayersLookBackOnceADay) {
    const auto visitors = [&] {
        return anna.Ask(ask::USER_VISITORS, answer::USER_VISITORS, {.session_id = anna.id}).total_count;
    };
    for (const int32_t sample : {90001, 90002, 90001}) PageOf(anna, sample);
    EXPECT_EQ(visitors(), 1) << "only half of them do";
    PageOf(ben, anna.id);
    EXPECT_EQ(visitors(), 2);
}

TEST_F(ProfilesTogether, OnlyWhatIsHisCanBeShown) {
    const int32_t hero = anna.Told(answer::GET_USER_DATA).user.show_hero_id;
    EXPECT_EQ(hero, 0);
    const int32_t known = players.Find(anna.id)->heroes.gve_card_package.Keys().front();
    EXPECT_EQ(WhyNot(ask::UPDATE_SHOW_SKIN, answer::UPDATE_SHOW_SKIN_ERROR, {.hero_id = 1, .skin_id = 1}),
              refused::NoSuchSkin);
    EXPECT_EQ(WhyNot(ask::UPDATE_SHOW_SKIN, answer::UPDATE_SHOW_SKIN_ERROR,
                     {.hero_id = known, .skin_id = known + 1}),
              refused::NoSuchSkin);
    anna.Ask(ask::UPDATE_SHOW_SKIN, {.hero_id = known, .skin_id = known});
    EXPECT_EQ(PageOf(ben, anna.id).simple_pannel.show_skin_id, known);
}

TEST_F(ProfilesTogether, AgeAndGenderMakeSense) {
    anna.Ask(ask::UPDATE_USER_INFO, {.age = -1, .gender = 1});
    anna.Ask(ask::UPDATE_USER_INFO, {.age = 7, .gender = 9});
    const S2C_SimplePannel page = PageOf(ben, anna.id).simple_pannel;
    EXPECT_EQ(page.gender, 1);
    EXPECT_EQ(page.age, -1);
}

TEST_F(ProfilesTogether, OnlyRankedDuelsCountForAnArena) {
    players.Change(anna.id, battle_counts, [&](BattleCounts& counts, Player&) {
        for (const GameMode mode : {GameMode::pvp_1v1_rank, GameMode::pvp_1v1_friend, GameMode::pvp_nvn})
            counts.Add({.mode = static_cast<int32_t>(mode), .is_won = true}, anna.id, 1);
    });
    const auto statistics =
        ben.Ask(ask::BATTLE_STATISTICS_SUMMARY, answer::BATTLE_STATISTICS_SUMMARY, {.session_id = anna.id});
    EXPECT_EQ(statistics.pvp_summarys.summarys.total_count, 1);
    EXPECT_EQ(statistics.pvp_summarys.summarys.total_win_count, 1);
}

TEST_F(ProfilesTogether, BattlesAreCountedAndTrophiesPayOnce) {
    Meet();
    Begin();
    anna.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 12});
    anna.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 12});
    const auto statistics =
        ben.Ask(ask::BATTLE_STATISTICS_SUMMARY, answer::BATTLE_STATISTICS_SUMMARY, {.session_id = anna.id});
    ASSERT_TRUE(statistics.gve_summarys.Has(four_seats));
    EXPECT_EQ(statistics.gve_summarys.At(four_seats).total_win_count, 1);
    EXPECT_EQ(statistics.gve_summarys.At(four_seats).max_wave, 12);

    constexpr int32_t levels = 2;  // a trophy, whose first tier is level 5
    players.Change(anna.id, [](Player& player) { player.character.level = 5; });
    const auto silver = [&] { return players.Find(anna.id)->character.resources[0]; };
    const int64_t before = silver();
    const auto waits = [&] {
        constexpr int32_t achievement = 8;  // a red dot
        return anna.Told(answer::RED_DOT_PUSH).operate_reddot_map.At(achievement).has_red;
    };
    anna.Ask(ask::BATTLE_HONOR, answer::BATTLE_HONOR, {.session_id = anna.id});
    EXPECT_EQ(waits(), 1);
    for (int times = 0; times < 2; ++times) {
        const S2C_HonorInfo trophy =
            anna.Ask(ask::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, answer::RECEIVE_ACHIEVEMENT_HONOR_REWARDS,
                     {.honor_id = levels, .level = 1});
        EXPECT_THAT(trophy.receive_record, ElementsAre(1));
        EXPECT_EQ(silver(), before + 500);
        EXPECT_EQ(waits(), 0);
    }
    anna.Ask(ask::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, {.honor_id = levels, .level = 2});
    EXPECT_EQ(silver(), before + 500) << "not reached yet";
    EXPECT_EQ(PageOf(ben, anna.id).simple_pannel.achievement, 10);
    anna.Ask(ask::SETTING_DECORATION, {.type = 1, .id = levels});
    anna.Ask(ask::SETTING_DECORATION, {.type = 1, .id = 7});  // he hasn't got it
    ASSERT_EQ(PageOf(ben, anna.id).decorations.size(), 1u);
    EXPECT_EQ(PageOf(ben, anna.id).decorations[0].id, levels);
}

TEST_F(ProfilesTogether, ANewTrophyIsToldOnce) {
    constexpr std::chrono::seconds a_while(5);
    const auto times = [&] { return std::ranges::count(anna.Listen(), answer::HONOR_LEVEL_UP_SYNC.id); };
    Pass(a_while);
    EXPECT_EQ(times(), 0) << "what he begins with is nothing new";
    players.Change(anna.id, [](Player& player) { player.character.level = 20; });
    Pass(a_while);
    EXPECT_EQ(times(), 1);
    const S2C_HonorsLevelUp reached = anna.Told(answer::HONOR_LEVEL_UP_SYNC);
    ASSERT_EQ(reached.honors.size(), 1u);
    EXPECT_EQ(reached.honors[0].type, 2);
    EXPECT_EQ(reached.honors[0].new_level, 2) << "the first two tiers at once";
    Pass(a_while);
    EXPECT_EQ(times(), 0);
    EXPECT_EQ(std::ranges::count(ben.Listen(), answer::HONOR_LEVEL_UP_SYNC.id), 0);

    // He wins one while he is away.
    anna.Part();
    players.Change(anna.id, [](Player& player) { player.character.like_count = 5; });
    Guest again(service, players, "anna");
    EXPECT_EQ(again.Told(answer::HONOR_LEVEL_UP_SYNC).honors[0].type, 5);
}

// Rewards have got titles since some players took them.
TEST_F(ProfilesTogether, WhoTookARewardBeforeItHadATitleGetsItWhenHeComesBack) {
    constexpr int32_t victories = 1, title = 401103;
    const auto titles = [&] {
        return std::ranges::count(players.Find(anna.id)->ornaments.ornaments, title,
                                  &S2C_AccompanyOrnament::id);
    };
    const auto come_back = [&] {
        anna.Part();
        const Guest again(service, players, "anna");
        Pass(std::chrono::seconds(2));
    };
    players.Change(anna.id, kept_honours, [](Honours& honours, Player&) {
        honours.trophies = {{.honor_id = victories, .count = 10, .level = 1}};
    });
    come_back();
    EXPECT_EQ(titles(), 0) << "it waits for him";
    players.Change(anna.id, kept_honours,
                   [](Honours& honours, Player&) { honours.trophies[0].receive_record = {1}; });
    for (int times = 0; times < 2; ++times) {
        come_back();
        EXPECT_EQ(titles(), 1);
    }
}

// A client forgets there what it's told.
TEST_F(ProfilesTogether, ATrophyIsNotToldOnTheStartScreen) {
    constexpr std::chrono::seconds a_while(4);
    anna.SignIn();
    players.Change(anna.id, [](Player& player) { player.character.like_count = 5; });
    Pass(a_while);
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::HONOR_LEVEL_UP_SYNC.id)));
    anna.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
    EXPECT_THAT(anna.Listen(), Contains(answer::HONOR_LEVEL_UP_SYNC.id));
}

}  // namespace
}  // namespace game
