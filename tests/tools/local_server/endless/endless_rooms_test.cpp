#include <algorithm>
#include <gmock/gmock.h>

#include "net/messages/account_records.h"
#include "net/messages/chat.h"
#include "net/messages/endless.h"
#include "net/messages/heroes.h"
#include "net/messages/rooms.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/endless/abyss.h"
#include "tools/local_server/endless/refusals.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/rooms/refusals.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

constexpr int32_t with_key = 3;  // a level

struct EndlessRoomsTest : Together {
    int32_t Open(int32_t level = 1, const std::string& password = {}) {
        anna.Ask(ask::ENDLESS_GVE_CREATE_ROOM, {.pass_word = password, .level = level});
        return anna.Told(answer::ENDLESS_GVE_CREATE_ROOM).room_id;
    }
    std::vector<int32_t> Listed(int32_t level, int32_t type) {
        std::vector<int32_t> rooms;
        for (const S2C_LobbyEGVERoomInfo& room :
             ben.Ask(ask::ENDLESS_GVE_GET_ROOM_LIST, answer::ENDLESS_GVE_GET_ROOM_LIST,
                     {.count = 50, .level = level, .list_type = type})
                 .room_list)
            rooms.push_back(room.room_id);
        return rooms;
    }
};

TEST_F(EndlessRoomsTest, OthersFindThem) {
    constexpr int32_t calls = 1, friends = 3;
    ben.Ask(ask::ENDLESS_GVE_QUICK_JOIN_ROOM, {.level = 1});
    EXPECT_EQ(WhyNot(ben, answer::ENDLESS_GVE_QUICK_JOIN_ROOM_ERROR), refused::NobodyWaits);
    const int32_t room = Open();
    EXPECT_THAT(Listed(1, calls), ElementsAre(room));
    EXPECT_THAT(Listed(2, calls), IsEmpty());
    EXPECT_THAT(Listed(1, friends), IsEmpty());
    ben.Ask(ask::ENDLESS_GVE_FIND_ROOM, {.room_id = room});
    EXPECT_EQ(ben.Told(answer::ENDLESS_GVE_FIND_ROOM).room_list.size(), 1u);
    ben.Ask(ask::ENDLESS_GVE_FIND_ROOM, {.room_id = room + 1});
    EXPECT_THAT(ben.Told(answer::ENDLESS_GVE_FIND_ROOM).room_list, IsEmpty());
    ben.Ask(ask::ENDLESS_GVE_QUICK_JOIN_ROOM, {.level = 1});
    EXPECT_THAT(ben.Told(answer::ENDLESS_GVE_ROOM_INFO).sites, ElementsAre(anna.id, ben.id, 0, 0));
}

TEST_F(EndlessRoomsTest, OnlyTheLeaderChangesThem) {
    const int32_t room = Open();
    ben.Ask(ask::ENDLESS_GVE_JOIN_ROOM, {.room_id = room});
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    ben.Ask(ask::ENDLESS_GVE_MODIFY_ROOM_INFO, {.password = "7", .password_modifyed = true});
    EXPECT_EQ(WhyNot(ben, answer::ENDLESS_GVE_MODIFY_ROOM_INFO_ERROR), refused::NoSuchRoom);
    ben.Ask(ask::ENDLESS_GVE_ROOM_SELECT_SPEED_UP, {.room_id = room, .speed_up_arr = {1, 1}});
    EXPECT_EQ(WhyNot(ben, answer::ENDLESS_GVE_ROOM_SELECT_SPEED_UP_ERROR), refused::NoSuchPace);
    ben.Ask(ask::ENDLESS_GVE_KICK_PLAYER, {.player_id = anna.id});
    ben.Ask(ask::ENDLESS_GVE_START_BATTLE, {.room_id = room});
    EXPECT_THAT(ben.Listen(), Not(Contains(answer::ENDLESS_GVE_START_BATTLE.id)));
    EXPECT_EQ(service.rooms.Of(anna.id)->leader, anna.id);

    anna.Ask(ask::ENDLESS_GVE_ROOM_SELECT_SPEED_UP, {.room_id = room, .speed_up_arr = {0, 1}});
    const S2C_EndlessGVERoomInfo info = ben.Told(answer::ENDLESS_GVE_ROOM_INFO);
    EXPECT_THAT(info.select_speed_up_arr, ElementsAre(0, 1));
    EXPECT_TRUE(info.player_state_list.at(0).is_allow_speed_up);
    anna.Ask(ask::ENDLESS_GVE_MODIFY_ROOM_INFO, {.password = "7", .password_modifyed = true});
    anna.Ask(ask::ENDLESS_GVE_KICK_PLAYER, {.player_id = ben.id});
    EXPECT_THAT(ben.Listen(), Contains(answer::ENDLESS_GVE_PLAYER_BE_KICKED.id));
    ben.Ask(ask::ENDLESS_GVE_JOIN_ROOM, {.room_id = room});
    EXPECT_EQ(WhyNot(ben, answer::ENDLESS_GVE_JOIN_ROOM_ERROR), refused::WrongPassword);
    // It closes while he looks for the password.
    anna.Ask(ask::ENDLESS_GVE_QUIT_ROOM, {.room_id = room});
    ben.Ask(ask::ENDLESS_GVE_JOIN_ROOM, {.room_id = room, .pass_word = "7"});
    EXPECT_EQ(WhyNot(ben, answer::ENDLESS_GVE_JOIN_ROOM_ERROR), refused::NoSuchRoom);
}

// All who come along play with it.
TEST_F(EndlessRoomsTest, AKeyIsItsRoomsAndItsBattles) {
    constexpr int32_t first = 1, better_key = 100433, its_silver = 300;
    players.Change(anna.id, abyss_records,
                   [](AbyssRecords& records, Player&) { records.Of(with_key).furthest = 20; });
    const int32_t room = Open(with_key);
    ben.Ask(ask::ENDLESS_GVE_FIND_ROOM, {.room_id = room});
    const auto listed = ben.Told(answer::ENDLESS_GVE_FIND_ROOM).room_list;
    ASSERT_EQ(listed.size(), 1u);
    ben.Ask(ask::ENDLESS_GVE_JOIN_ROOM, {.room_id = room});
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    const auto keys = ben.Told(answer::ENDLESS_GVE_ROOM_INFO).index_to_key_info;
    EXPECT_EQ(keys, listed[0].index_to_key_info);
    ASSERT_TRUE(keys.Find(first));
    EXPECT_EQ(keys.Find(first)->session_id, anna.id);
    EXPECT_EQ(keys.Find(first)->goods_id, better_key);

    anna.Ask(ask::ENDLESS_GVE_START_BATTLE, {.room_id = room});
    EXPECT_EQ(ben.Told(answer::ENDLESS_GVE_START_BATTLE).battle_room_id, room);
    for (Guest* guest : {&anna, &ben}) {
        guest->Reconnect();
        guest->Ask(ask::ENDLESS_READY_FINISH);
    }
    const auto battle = anna.ToldPacked<S2C_EndlessGVEReadyFinishData>(answer::ENDLESS_READY_FINISH);
    EXPECT_EQ(ben.ToldPacked<S2C_EndlessGVEReadyFinishData>(answer::ENDLESS_READY_FINISH), battle);
    EXPECT_EQ(battle.index_to_key_info, keys);
    EXPECT_THAT(battle.sites, ElementsAre(anna.id, ben.id));

    for (Guest* guest : {&anna, &ben}) {
        guest->AskById(ask::ENDLESS_GVE_BATTLE_RESULT, C2S_SendEndlessGVEBattleResult{.wave_index = 10});
        guest->Ask(ask::ENDLESS_GVE_BATTLE_REPORT);
        const S2C_EndlessGVEBattleReport report = guest->Told(answer::ENDLESS_GVE_BATTLE_REPORT);
        EXPECT_EQ(report.wave_index, 10);
        const auto own = std::ranges::find(report.users_reward, guest->id, &S2C_UserReward::session_id);
        ASSERT_NE(own, report.users_reward.end());
        EXPECT_TRUE(std::ranges::any_of(own->resources, [](const S2C_UserResourcesVO& paid) {
            return paid.type == 0 && paid.count >= its_silver;
        })) << "it pays all who come along";
        guest->Ask(ask::OBTAIN_ROOM_INFO);
    }
    EXPECT_EQ(anna.Told(answer::ENDLESS_GVE_ROOM_INFO).room_id, room);
    EXPECT_EQ(anna.Told(answer::ENDLESS_GVE_ROOM_INFO).index_to_key_info, keys);
}

TEST_F(EndlessRoomsTest, OthersSeeWhoTalks) {
    ben.Ask(ask::ENDLESS_GVE_JOIN_ROOM, {.room_id = Open()});
    anna.Ask(ask::CHANGE_VOICE_STATE, {.state = 1});
    ben.Ask(ask::CHANGE_VOICE_STATE, {.state = 2});
    const std::vector<S2C_SyncVoiceState> states = anna.Told(answer::SYNC_VOICE_STATES).states;
    ASSERT_EQ(states.size(), 2u);
    EXPECT_EQ(states[0].state, 1);
    EXPECT_EQ(states[1].session_id, ben.id);
    EXPECT_EQ(states[1].state, 2);
}

}  // namespace
}  // namespace game
