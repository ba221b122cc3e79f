#include <gtest/gtest.h>

#include "net/messages/mgve.h"
#include "tests/tools/local_server/together.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

TEST_F(Together, TurnToAnotherBossForPractice) {
    constexpr int32_t bosses[] = {2, 3};
    const int32_t of_the_week = anna.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info.current_boss;
    const int32_t other = of_the_week == bosses[0] ? bosses[1] : bosses[0];
    const auto fight = [&](int32_t waves) {
        anna.Ask(ask::MGVE_START_BATTLE);
        for (Guest* guest : {&anna, &ben}) {
            guest->Reconnect();
            guest->Ask(ask::MGVE_READY_FINISH);
            guest->AskById(ask::MGVE_BATTLE_RESULT, C2S_SendGVEBattleResult{.wave_index = waves});
        }
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
        return anna.Ask(ask::MGVE_INFO, answer::MGVE_INFO).info.max_wave;
    };
    anna.Ask(ask::MGVE_CREATE_ROOM, {.level = of_the_week});
    ben.Ask(ask::MGVE_JOIN_ROOM, {.room_id = anna.Told(answer::MGVE_ROOM_INFO).room_id});
    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    EXPECT_EQ(fight(3), 3);

    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    ben.Ask(ask::MODIFY_MGVE_ROOM_INFO, {.level = other});
    EXPECT_EQ(anna.Told(answer::MGVE_ROOM_INFO).level, of_the_week) << "he doesn't lead the room";
    anna.Ask(ask::MODIFY_MGVE_ROOM_INFO, {.level = other});
    const S2C_MGVERoomInfo room = anna.Told(answer::MGVE_ROOM_INFO);
    EXPECT_EQ(room.level, other);
    EXPECT_FALSE(room.player_state_list[1].is_ready) << "he has agreed to fight the first one";
    ben.Ask(ask::MGVE_PLAYER_READY, {.is_ready = true});
    EXPECT_EQ(fight(9), 3) << "only the boss of the week counts";
}

}  // namespace
}  // namespace game
