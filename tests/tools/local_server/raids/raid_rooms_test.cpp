#include <algorithm>
#include <gmock/gmock.h>

#include "net/messages/account.h"
#include "net/messages/raid.h"
#include "net/messages/raid_room.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/rooms/refusals.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using testing::ElementsAre;

constexpr int32_t first_phase = 1010, two_parts = 1210;  // battles with which they begin

struct RaidRoomsOfServer : Together {
    int32_t OpenRaid(int32_t battle, const std::string& password = {}) {
        return anna
            .Ask(ask::RAID_CREATE_ROOM, answer::RAID_CREATE_ROOM, {.pass_word = password, .level = battle})
            .room_id;
    }
};

TEST_F(RaidRoomsOfServer, HaveTheSeatsOfAllParts) {
    const int32_t room = OpenRaid(first_phase);
    ben.Ask(ask::RAID_JOIN_ROOM, {.room_id = room});
    EXPECT_THAT(ben.Told(answer::RAID_ROOM_INFO).sites, ElementsAre(anna.id, ben.id, 0, 0));

    const int32_t larger = OpenRaid(two_parts);
    const S2C_RaidRoomInfo info = anna.Told(answer::RAID_ROOM_INFO);
    EXPECT_EQ(std::tuple(info.room_id, info.level, info.phase, info.difficulty, info.battle_id),
              std::tuple(larger, 1, 2, 1, two_parts));
    ASSERT_EQ(info.sites.size(), 8u);
    // Each chooses where he sits, but takes nobody's place.
    anna.Ask(ask::RAID_TAKE_SEAT, {.int_value = 6});
    for (const int32_t nowhere : {-1, 8}) anna.Ask(ask::RAID_TAKE_SEAT, {.int_value = nowhere});
    EXPECT_THAT(anna.Told(answer::RAID_ROOM_INFO).sites, ElementsAre(0, 0, 0, 0, 0, 0, anna.id, 0));
    ben.Ask(ask::RAID_JOIN_ROOM, {.room_id = larger});
    ben.Ask(ask::RAID_TAKE_SEAT, {.int_value = 6});
    EXPECT_THAT(anna.Told(answer::RAID_ROOM_INFO).sites, ElementsAre(ben.id, 0, 0, 0, 0, 0, anna.id, 0));
}

TEST_F(RaidRoomsOfServer, HearEachOtherInTheirBattle) {
    const int32_t room = OpenRaid(two_parts);
    anna.Ask(ask::RAID_START);
    const int32_t battle = anna.Told(answer::RAID_START_BATTLE).room_id;
    EXPECT_NE(battle, room);
    constexpr int32_t nobody = 0;
    for (const int32_t place : {room, battle}) {
        EXPECT_TRUE(service.rooms.MayHear(anna.id, std::to_string(place)));
        EXPECT_FALSE(service.rooms.MayHear(nobody, std::to_string(place))) << "what is said there is refused";
    }
}

// The server fights each of them along.
TEST_F(RaidRoomsOfServer, AreNotBegunWithoutPauseUntrusted) {
    int64_t begun = 0;
    for (int times = 0; times < 50; ++times) {
        OpenRaid(first_phase);
        anna.Ask(ask::RAID_START);
        begun += std::ranges::count(anna.Listen(), answer::RAID_START_BATTLE.id);
    }
    EXPECT_GE(begun, 3);
    EXPECT_LT(begun, 10);
    EXPECT_EQ(WhyNot(anna, answer::GLOBAL_ERROR_MESSAGE), refused::TooManyBattles);
}

TEST_F(RaidRoomsOfServer, OpenForWhoIsInvitedOrKnowsThePassword) {
    anna.Ask(ask::RAID_CREATE_ROOM, {.level = 1211});  // the second part of a phase
    EXPECT_EQ(WhyNot(anna, answer::RAID_CREATE_ROOM_ERROR), refused::NoSuchLevel);
    const int32_t room = OpenRaid(two_parts, "open");
    ben.Ask(ask::RAID_JOIN_ROOM, {.room_id = room, .pass_word = "shut"});
    EXPECT_EQ(WhyNot(ben, answer::RAID_JOIN_ROOM_ERROR), refused::WrongPassword);
    anna.Ask(ask::RAID_INVITE, {.room_id = room, .friend_session_id = ben.id});
    const S2C_RaidInviteJoinRoom invitation = ben.Told(answer::RAID_INVITE);
    EXPECT_EQ(invitation.invite_session_id, anna.id);
    EXPECT_EQ(invitation.room_info.player_state_list.at(0).name, "anna");
    ben.Ask(ask::RAID_JOIN_ROOM, {.room_id = invitation.room_info.room_id, .pass_word = invitation.password});
    EXPECT_EQ(service.rooms.Of(ben.id), service.rooms.Of(anna.id));
}

}  // namespace
}  // namespace game
