#include "base/number_set.h"
#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "net/messages/rooms.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/gve/level_records.h"
#include "tools/local_server/heroes/formations.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Of what the result of a battle has brought to its reader.
int64_t Won(const S2C_GVEBattleResult& result, int32_t resource) {
    int64_t count = 0;
    for (const S2C_UserReward& reward : result.users_reward) {
        for (const S2C_UserResourcesVO& one : reward.resources) count += one.type == resource ? one.count : 0;
    }
    return count;
}

TEST_F(Together, PayForVictoriesAndHaveMoreOfTheFirst) {
    constexpr int32_t full = 180, price = 6, silver = 0, jade = 1;
    Meet();
    for (const int32_t victories : {1, 2}) {
        SCOPED_TRACE(victories);
        Begin();
        for (Guest* guest : {&anna, &ben})
            guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
        for (int times = 0; times < 2; ++times) {
            anna.Ask(ask::GET_BATTLE_RESULT);
            const S2C_GVEBattleResult result = anna.Told(answer::GET_BATTLE_RESULT);
            EXPECT_GT(Won(result, silver), 0);
            EXPECT_EQ(Won(result, jade) > 0, victories == 1);
        }
        anna.Ask(ask::GVE_INFO);
        const S2C_GVEInfo info = anna.Told(answer::GVE_INFO);
        EXPECT_EQ(info.energy, full - victories * price) << "once for each victory";
        EXPECT_TRUE(tolvi::HasNumber(info.unlock_gve_level, four_seats)) << "the next level is open";
        EXPECT_FALSE(tolvi::HasNumber(info.unlock_gve_level, four_seats + 1));
        EXPECT_EQ(info.unlock_info_map.Find(four_seats + 2)->is_lock, std::vector{1});
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
        ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    }
}

// Which stones a formation asks for is found out by trying.
TEST_F(Together, KnowLaterWhatAFormationAsksFor) {
    constexpr int32_t formation = 2300001, no_place = 99;
    Meet();
    Begin();
    const C2S_SendGVEBattleResult result{.activated_formation = {{formation, {.int_arr = {1, no_place}}}}};
    anna.AskById(ask::BATTLE_RESULT, result);
    const auto known = [&](const Guest& guest) {
        return FormationsOf(service.For(guest.id)).at(0).activated_formation_info;
    };
    EXPECT_EQ(anna.Told(answer::FORMATION_PACKAGE_SYNC).formation_info.at(0).activated_formation_info,
              std::vector{1});
    EXPECT_EQ(known(anna), std::vector{1});
    EXPECT_TRUE(known(ben).empty());
}

TEST_F(Together, PayOnceForWavesAndDamage) {
    const auto fight = [&](const C2S_SendGVEBattleResult& result) {
        Begin();
        for (Guest* guest : {&anna, &ben}) guest->AskById(ask::BATTLE_RESULT, result);
        anna.Ask(ask::GET_BATTLE_RESULT);
        anna.Ask(ask::GET_BATTLE_RESULT);  // the first answer was lost
        const S2C_UserReward reward = anna.Told(answer::GET_BATTLE_RESULT).users_reward.at(0);
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
        ben.Ask(ask::PLAYER_READY, {.is_ready = true});
        return reward;
    };
    Meet();
    const S2C_UserReward lost = fight({.wave_index = 7});
    EXPECT_EQ(lost.first_wave_resource.size(), 1u);
    EXPECT_FALSE(lost.resources.empty()) << "for the waves that he has beaten";

    C2S_SendGVEBattleResult victory{.is_win = true, .wave_index = 13};
    victory.statistics[anna.id].final_damage = engine::BigInt(150'000);
    const S2C_UserReward won = fight(victory);
    EXPECT_EQ(won.first_wave_resource.size(), 1u) << "only for wave 10";
    ASSERT_EQ(won.first_damage_resource.size(), 1u);
    EXPECT_EQ(won.first_damage_resource[0].count, 10 + 20) << "of two tiers";
    EXPECT_EQ(won.damage_resource.size(), 1u) << "of the highest tier";

    const S2C_UserReward again = fight(victory);
    EXPECT_TRUE(again.first_wave_resource.empty());
    EXPECT_TRUE(again.first_damage_resource.empty());
    EXPECT_EQ(again.damage_resource.size(), 1u);

    const S2C_GVEInfo info = anna.Ask(ask::GVE_INFO, answer::GVE_INFO);
    ASSERT_EQ(info.level_infos.size(), 1u);
    EXPECT_EQ(info.level_infos[0].received_stages, (std::vector{5, 10}));
    EXPECT_EQ(info.level_infos[0].drawn_damage, engine::BigInt(150'000));
}

TEST_F(Together, PayANobleTwiceForTwiceTheEnergy) {
    anna.Ask(ask::GVE_MULTIPLE_REWARD_NUM_CHANGE, {.int_value = 2});
    EXPECT_GT(anna.Told(answer::GVE_MULTIPLE_REWARD_NUM_CHANGE_ERROR).error_code, 0);
    players.Change(anna.id, [](Player& player) { player.character.peerage_info.peerage_level = 1; });
    anna.Ask(ask::GVE_MULTIPLE_REWARD_NUM_CHANGE, {.int_value = 2});
    EXPECT_EQ(anna.Told(answer::GVE_MULTIPLE_REWARD_NUM_CHANGE).int_value, 2);

    constexpr int32_t full = 180, more_for_her = 20, price = 6, silver = 0;
    Meet();
    Begin();
    int64_t won[2];
    for (Guest* guest : {&anna, &ben}) {
        guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 13});
        guest->Ask(ask::GET_BATTLE_RESULT);
        won[guest == &ben] = Won(guest->Told(answer::GET_BATTLE_RESULT), silver);
        guest->Ask(ask::GVE_INFO);
        EXPECT_EQ(guest->Told(answer::GVE_INFO).energy,
                  guest == &anna ? full + more_for_her - 2 * price : full - price);
    }
    EXPECT_EQ(won[0], 2 * won[1]);
}

// What the server keeps of a player's energy.
struct KeptEnergy {
    int32_t bought = 0;  // above the full amount
    int64_t since = 0, week = 0;
    int32_t week_times = 0;

    static const tolvi::RecordType Type;
};
RECORD(KeptEnergy, bought, since, week, week_times);

TEST_F(Together, KeepTheEnergyThatIsTooLittleForAReward) {
    constexpr int32_t full = 180, rest = 5, silver = 0;
    players.Change(anna.id, Kept<KeptEnergy>{"energy"}, [](KeptEnergy& energy, Player&) {
        energy = {.bought = rest - full, .since = tolvi::Utils::GetCurrentMillisecond()};
    });
    Meet();
    Begin();
    for (Guest* guest : {&anna, &ben})
        guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 13});
    anna.Ask(ask::GET_BATTLE_RESULT);
    EXPECT_EQ(Won(anna.Told(answer::GET_BATTLE_RESULT), silver), 0);
    EXPECT_EQ(anna.Ask(ask::GVE_INFO, answer::GVE_INFO).energy, rest);
}

TEST_F(Together, PayForThreeVictoriesInTheLevelOfTheWeek) {
    constexpr int32_t level = 13;
    const auto times_after = [&](int32_t victories) {
        players.Change(anna.id, Kept<KeptEnergy>{"energy"}, [&](KeptEnergy& energy, Player&) {
            energy = {.week = Calendar::ThisWeek(), .week_times = victories};
        });
        return TimesPaid(service.For(anna.id), level, 1);
    };
    EXPECT_EQ(times_after(2), 1);
    EXPECT_EQ(times_after(3), 0);
}

TEST_F(Together, HaveMoreOfVictoriesAfterTimeAway) {
    constexpr int64_t minute = 60'000;  // ms
    players.Change(anna.id, level_records,
                   [](LevelRecords& records, Player&) { records.seen_at -= 24 * 60 * minute; });
    anna.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());  // she comes back
    const auto time_away = [&] { return anna.Ask(ask::GVE_INFO, answer::GVE_INFO).offline_time_sum; };
    const int64_t most = time_away();
    EXPECT_EQ(most, 60 * minute) << "no more than the settings say";

    Meet();
    Begin();
    for (Guest* guest : {&anna, &ben}) {
        guest->AskById(ask::BATTLE_RESULT,
                       C2S_SendGVEBattleResult{.is_win = true, .wave_index = 13, .end_frame = 5 * 60 * 30});
        guest->Ask(ask::GET_BATTLE_RESULT);
    }
    const S2C_GVEBattleResult result = anna.Told(answer::GET_BATTLE_RESULT);
    EXPECT_FALSE(result.users_reward.at(0).offline_resource.empty());
    EXPECT_EQ(result.offline_sum_time, most - 5 * minute);
    EXPECT_EQ(time_away(), most - 5 * minute);
    EXPECT_TRUE(ben.Told(answer::GET_BATTLE_RESULT).users_reward.at(0).offline_resource.empty());
}

// Else it would pay to leave the game before each battle, or in it.
TEST_F(Together, HaveNoMoreForAMomentAway) {
    constexpr int64_t minute = 60'000;  // ms
    const auto comes_back_after = [&](int64_t time) {
        players.Change(anna.id, level_records,
                       [time](LevelRecords& records, Player&) { records.seen_at -= time; });
        anna.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
        return anna.Ask(ask::GVE_INFO, answer::GVE_INFO).offline_time_sum;
    };
    EXPECT_EQ(comes_back_after(minute / 2), 0) << "only her connection broke";
    const int64_t away = comes_back_after(2 * minute);
    EXPECT_GE(away, minute);
    Meet();
    Begin();
    EXPECT_EQ(comes_back_after(10 * minute), away) << "her battle went on";
    anna.AskById(ask::BATTLE_RESULT,
                 C2S_SendGVEBattleResult{.is_win = true, .wave_index = 13, .end_frame = 5 * 60 * 30});
    anna.Ask(ask::GET_BATTLE_RESULT);
    EXPECT_TRUE(anna.Told(answer::GET_BATTLE_RESULT).users_reward.at(0).offline_resource.empty());
}

TEST_F(Together, PayGodsMoreThanNobles) {
    constexpr int32_t of_gods = 6;
    const auto rise = [&](int32_t paid) {
        players.Change(anna.id, [&](Player& player) { player.character.peerage_info.peerage_exp = paid; });
    };
    rise(4799);
    anna.Ask(ask::GVE_MULTIPLE_REWARD_NUM_CHANGE, {.int_value = of_gods});
    EXPECT_GT(anna.Told(answer::GVE_MULTIPLE_REWARD_NUM_CHANGE_ERROR).error_code, 0);
    rise(4800);
    anna.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
    EXPECT_EQ(anna.Told(answer::WEALTH_WARE_HOUSE_INFO).level, 2);
    anna.Ask(ask::GVE_MULTIPLE_REWARD_NUM_CHANGE, {.int_value = of_gods});
    EXPECT_EQ(anna.Told(answer::GVE_MULTIPLE_REWARD_NUM_CHANGE).int_value, of_gods);
}

TEST_F(Together, AreRankedByTheirBestBattle) {
    const auto ranks = [&] {
        return anna.Ask(ask::GVE_RANK_LIST, answer::GVE_RANK_LIST, {.chapter = four_seats});
    };
    const auto fight = [&](bool is_won, int32_t wave, int32_t seconds) {
        Begin();
        for (Guest* guest : {&anna, &ben}) {
            guest->AskById(
                ask::BATTLE_RESULT,
                C2S_SendGVEBattleResult{.is_win = is_won, .wave_index = wave, .end_frame = seconds * 30});
            guest->Ask(ask::GET_BATTLE_RESULT);
        }
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
        ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    };
    EXPECT_EQ(ranks().self_ranking, 0);
    EXPECT_EQ(
        anna.Ask(ask::GVE_SMALLRANK_LIST, answer::GVE_SMALLRANK_LIST, {.chapter = four_seats}).self_ranking,
        -1);
    Meet();
    fight(true, 13, 60);
    fight(false, 9, 30);
    const S2C_GVERankListInfo list = ranks();
    EXPECT_EQ(list.self_ranking, 1);
    EXPECT_EQ(list.self_info.session_id, anna.id);
    EXPECT_EQ(list.self_info.waste_time, 60'000);
    EXPECT_EQ(list.info_list.at(1).session_id, ben.id);
}

TEST_F(Together, OnlyLearnWithoutEnergy) {
    constexpr int enough_for = 30;
    Meet();
    for (int victories = 0; victories <= enough_for; ++victories) {
        Begin();
        for (Guest* guest : {&anna, &ben})
            guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
        for (int times = 0; times < 2; ++times) {
            anna.Ask(ask::GET_BATTLE_RESULT);
            const S2C_GVEBattleResult result = anna.Told(answer::GET_BATTLE_RESULT);
            const bool has_things = !result.users_reward.at(0).items.empty();
            EXPECT_EQ(has_things, victories < enough_for) << victories;
        }
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
        ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    }
}

}  // namespace
}  // namespace game
