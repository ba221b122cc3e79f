#include <algorithm>
#include <atomic>
#include <gmock/gmock.h>
#include <set>
#include <thread>

#include "net/messages/account.h"
#include "net/messages/raid.h"
#include "net/messages/raid_room.h"
#include "net/messages/tower.h"
#include "net/messages/voice.h"
#include "net/voice_line.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/rooms/refusals.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""s;

struct VoicesOfServer : Together {
    VoicesOfServer() { service.rooms.voices = &voices; }

    bool MayTalk(Guest& guest, int32_t room) {
        guest.Listen();
        guest.Ask(ask::VOICE_PASS, {.int_value = room});
        return std::ranges::count(guest.Listen(), answer::VOICE_PASS.id) > 0;
    }
    // Anna, Ben, and Carl, who sits elsewhere.
    std::string WhoMayTalk(int32_t room) {
        std::string names;
        if (MayTalk(anna, room)) names += 'a';
        if (MayTalk(ben, room)) names += 'b';
        if (MayTalk(carl, room)) names += 'c';
        return names;
    }

    far_end::VoiceRelay voices;
    Guest carl{service, players, "carl"};
};

TEST_F(VoicesOfServer, AreForThoseWhoSitInTheRoom) {
    carl.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    const int32_t room = Meet();
    EXPECT_EQ(WhoMayTalk(room), "ab");
    EXPECT_EQ(WhoMayTalk(0), "");
    const S2C_VoicePass pass = ben.Told(answer::VOICE_PASS);
    EXPECT_EQ(pass.room, room);
    EXPECT_EQ(pass.address, "127.0.0.1:" + std::to_string(voices.Port()));
    EXPECT_EQ(pass.key.size(), 16u);
    EXPECT_NE(pass.key, anna.Told(answer::VOICE_PASS).key);

    Begin();
    EXPECT_EQ(WhoMayTalk(room), "ab");
    ben.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
    EXPECT_EQ(WhoMayTalk(room), "ab") << "he reads the result, she still fights";
    anna.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_EQ(WhoMayTalk(room), "ab");

    anna.Ask(ask::KICK_PLAYER, {.player_id = ben.id});
    EXPECT_EQ(WhoMayTalk(room), "a");
    EXPECT_EQ(WhyNot(ben, answer::VOICE_PASS_ERROR), refused::NoSuchRoom);
    anna.Ask(ask::QUIT_ROOM, {.room_id = room});
    EXPECT_EQ(WhoMayTalk(room), "");
}

TEST_F(VoicesOfServer, EndForWhoIsLost) {
    const int32_t room = Meet();
    ben.Part();
    Wait(12, {&anna});
    ben.Reconnect();
    EXPECT_EQ(WhoMayTalk(room), "a");
}

TEST_F(VoicesOfServer, LeaveTheDeviceOfWhoSignsInOnAnother) {
    ASSERT_TRUE(MayTalk(ben, Meet()));
    const S2C_VoicePass pass = ben.Told(answer::VOICE_PASS);
    std::atomic<bool> is_there = false;
    const tolvi::VoiceLine line(
        pass.address, static_cast<uint32_t>(pass.ticket), pass.key,
        {.members = [&](const auto&) { is_there = true; }, .heard = [](int32_t, engine::ByteView) {}});
    while (!is_there) std::this_thread::yield();
    const Guest other(service, players, "ben");
    while (!line.IsLost()) std::this_thread::yield();
    EXPECT_TRUE(MayTalk(anna, service.rooms.Of(ben.id)->id));
}

TEST_F(VoicesOfServer, AreOneForAllPartsOfARaid) {
    constexpr int32_t two_parts = 1210, other_part = 6;
    const int32_t room =
        anna.Ask(ask::RAID_CREATE_ROOM, answer::RAID_CREATE_ROOM, {.level = two_parts}).room_id;
    ben.Ask(ask::RAID_JOIN_ROOM, {.room_id = room});
    ben.Ask(ask::RAID_TAKE_SEAT, {.int_value = other_part});
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    EXPECT_EQ(WhoMayTalk(room), "ab");
    anna.Ask(ask::RAID_START);
    EXPECT_NE(anna.Told(answer::RAID_START_BATTLE).room_id, ben.Told(answer::RAID_START_BATTLE).room_id);
    EXPECT_EQ(WhoMayTalk(room), "ab");
}

TEST_F(VoicesOfServer, JoinFriendsInADuelButNoStrangers) {
    const int32_t friends = MeetToDuel();
    EXPECT_EQ(WhoMayTalk(friends), "ab");
    Begin();
    EXPECT_EQ(WhoMayTalk(friends), "ab");

    Search(anna);
    Search(ben);
    const int32_t annas = service.rooms.Of(anna.id)->id, bens = service.rooms.Of(ben.id)->id;
    Pass(1s);
    Confirm(anna);
    Confirm(ben);
    const Room& duel = *service.rooms.Of(anna.id);
    ASSERT_TRUE(duel.Find(ben.id));
    for (const int32_t room : {duel.id, annas, bens, friends}) EXPECT_EQ(WhoMayTalk(room), "");
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
    anna.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_EQ(WhoMayTalk(annas), "a");
}

TEST_F(VoicesOfServer, EndWithTheRoomOfATower) {
    anna.Ask(ask::TOWER_CREATE_TEAM_ROOM, {.archive_index = 1, .difficulty = 1});
    const int32_t room = anna.Told(answer::TOWER_CREATE_TEAM_ROOM).room_id;
    ben.Ask(ask::TOWER_JOIN_ROOM, {.int_value = room});
    EXPECT_EQ(WhoMayTalk(room), "ab");
    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    anna.Ask(ask::TOWER_TEAM_START);
    ASSERT_FALSE(service.rooms.Of(anna.id));
    EXPECT_EQ(WhoMayTalk(room), "");
}

TEST_F(VoicesOfServer, AreNotEnteredWithoutPause) {
    const int32_t room = Meet();
    int entered = 0;
    for (int times = 0; times < 100; ++times) entered += MayTalk(anna, room);
    EXPECT_EQ(entered, 30);
    EXPECT_EQ(WhyNot(anna, answer::VOICE_PASS_ERROR), refused::TooManyVoicePasses);
    Pass(2s);
    EXPECT_TRUE(MayTalk(anna, room));
}

}  // namespace
}  // namespace game
