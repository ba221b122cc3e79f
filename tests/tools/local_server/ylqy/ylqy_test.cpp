#include <gmock/gmock.h>

#include "net/messages/battle.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/rooms/refusals.h"
#include "tools/local_server/ylqy/refusals.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using testing::ElementsAre;

struct YlqyRoomTest : Together {
    int32_t Open() {
        anna.Ask(ask::YING_LING_JOIN_ROOM, {.activity_id = 1});
        return anna.Told(answer::YING_LING_ROOM_INFO).room_id;
    }
};

TEST_F(YlqyRoomTest, TwoMeetThere) {
    const int32_t room = Open();
    anna.Ask(ask::YING_LING_MODIFY_ROOM_INFO,
             {.name = "来", .password = "7", .difficulty = 1, .password_modifyed = true});
    ben.Ask(ask::YING_LING_JOIN_ROOM, {.room_id = room});
    EXPECT_EQ(ben.Told(answer::JOIN_ROOM_FAILED).error_code, static_cast<int32_t>(refused::WrongPassword));

    anna.Ask(ask::YING_LING_INVITE, {.room_id = room, .friend_session_id = ben.id});
    const S2C_YingLingInviteInfo invitation = ben.Told(answer::YING_LING_INVITE);
    EXPECT_EQ(invitation.room_info.difficulty, 1);
    ben.Ask(ask::YING_LING_JOIN_ROOM, {.room_id = room, .password = invitation.password});
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    // Only its leader says how they fight.
    ben.Ask(ask::YING_LING_CHANGE_GEZIWEIZHAN, {.bool_value = true});
    EXPECT_FALSE(ben.Told(answer::YING_LING_ROOM_INFO).geziweizhan);
    anna.Ask(ask::YING_LING_CHANGE_GEZIWEIZHAN, {.bool_value = true});
    const S2C_YingLingRoomInfo info = ben.Told(answer::YING_LING_ROOM_INFO);
    EXPECT_TRUE(info.geziweizhan);
    EXPECT_EQ(info.room_name, "来");
    EXPECT_EQ(info.pwd, "") << "for the leader alone";
    EXPECT_THAT(info.sites, ElementsAre(anna.id, ben.id));
    EXPECT_NE(info.players[0].skill_info.id, -1) << "what everybody begins with";

    anna.Ask(ask::YING_LING_KICK_PLAYER, {.player_id = ben.id});
    EXPECT_EQ(service.rooms.Of(ben.id), nullptr);
    anna.Ask(ask::YING_LING_QUIT_ROOM);
    EXPECT_TRUE(service.rooms.All().empty());
}

// By whatever request.
TEST_F(YlqyRoomTest, ItHasNoBattles) {
    Open();
    anna.Ask(ask::YING_LING_START_BATTLE);
    EXPECT_EQ(anna.Told(answer::YING_LING_START_BATTLE_ERROR).error_code,
              static_cast<int32_t>(refused::NoBattles));
    anna.Ask(ask::START_BATTLE);
    anna.Ask(ask::READY_FINISH);
    Pass(std::chrono::seconds(30));
    EXPECT_FALSE(service.rooms.Of(anna.id)->HasBattle());
    anna.Ask(ask::YING_LING_JOIN_ROOM, {.activity_id = 99});
    EXPECT_EQ(anna.Told(answer::JOIN_ROOM_FAILED).error_code, static_cast<int32_t>(refused::NoSuchLevel));
}

}  // namespace
}  // namespace game
