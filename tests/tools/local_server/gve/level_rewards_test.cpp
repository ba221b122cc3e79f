#include "base/number_set.h"
#include "net/messages/gve.h"
#include "tests/tools/local_server/together.h"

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
