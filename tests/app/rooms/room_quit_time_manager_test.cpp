#include "app/rooms/room_quit_time_manager.h"

#include "app/chat/chat_data_manager.h"
#include "app/rooms/room_rules.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/text/text_of.h"
#include "net/udp_net_manager.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

constexpr int32_t self = 812, other = 5;

// With two seats; who leaves says so here.
int left = 0;
constexpr RoomRules duo{.mode = GameMode::gve,
                        .chat = RecordChatGameMode::gve,
                        .level = [](int32_t) { return RoomLevel{.seats = 2}; },
                        .quit = [](int32_t) { ++left; },
                        .idle_timers = true};

class RoomQuitTimeTest : public ScreenTest {
  protected:
    RoomQuitTimeTest() {
        left = 0;
        Store<EnergyAndLimits>().SetNoControlMaxTime();
    }
    ~RoomQuitTimeTest() override {
        timers.Stop();
        Store<EnergyAndLimits>() = {};
    }

    static RoomView Room(int32_t leader, bool self_ready, bool other_ready) {
        RoomView room{.room_id = 7, .level = 1, .leader = leader, .sites = {self, other}};
        room.members.resize(2);
        room.members[0].card.session_id = self;
        room.members[0].is_ready = self_ready;
        room.members[1].card.session_id = other;
        room.members[1].is_ready = other_ready;
        return room;
    }
    void Pass(int64_t seconds) {
        for (; seconds > 0; --seconds) {
            now += 1000;
            timers.Update();
        }
    }
    QUITTIMETYPE Own() const { return timers.GetQuitTimeData(RoomQuitTimeManager::self).quitTimeType; }

    RoomQuitTimeManager& timers = RoomQuitTimeManager::Instance();
};

TEST_F(RoomQuitTimeTest, ALeaderWhoDoesNotStartLeaves) {
    timers.SetRoomData(duo, Room(self, true, false));
    Pass(100);
    EXPECT_EQ(left, 0);
    timers.SetRoomData(duo, Room(self, true, true));
    Pass(29);
    EXPECT_EQ(Own(), QUITTIMETYPE::LEADER_NOSTART);
    timers.SetRoomData(duo, Room(self, true, true));  // the same room again doesn't begin anew
    Pass(1);
    EXPECT_EQ(Own(), QUITTIMETYPE::LEADER_SHOW);
    EXPECT_EQ(timers.SecondsLeft(RoomQuitTimeManager::self), 30);
    Pass(31);
    EXPECT_EQ(left, 1);
    EXPECT_TRUE(Store<EnergyAndLimits>().isRoomStartTimeOverLeader_Quit);
    Pass(100);
    EXPECT_EQ(left, 1);
}

TEST_F(RoomQuitTimeTest, WhoHasReadThatTheLeaderLeavesReadsWhyHeDoesNot) {
    const auto told = [] {
        const auto& lines = ChatDataManager::Instance().GetCommonMessageData(ChatList::LobbyRoom);
        return lines.empty() ? std::string() : lines.back()->message;
    };
    timers.SetRoomData(duo, Room(self, true, true));
    Pass(35);
    timers.SetRoomData(duo, Room(self, true, false));
    EXPECT_EQ(told(), TextOf("SYSTEM_TIPS_627"));
    EXPECT_EQ(Own(), QUITTIMETYPE::NONE);

    timers.SetRoomData(duo, Room(self, true, true));
    Pass(35);
    const std::string before = told();
    RoomView alone = Room(self, true, true);
    alone.members.pop_back();
    timers.SetRoomData(duo, alone);
    EXPECT_EQ(told(), before) << "with other players all begins anew";
    EXPECT_EQ(Own(), QUITTIMETYPE::NONE);
}

TEST_F(RoomQuitTimeTest, AMemberLeavesUnlessHeGetsReady) {
    timers.SetRoomData(duo, Room(other, false, true));
    Pass(15);
    EXPECT_EQ(Own(), QUITTIMETYPE::PLAYER_SHOW);
    UDPNetManager::Instance().SetLastSendMessageTime(now);  // he does something
    Pass(1);
    EXPECT_EQ(Own(), QUITTIMETYPE::PLAYER_NOSTART);
    Pass(15);
    EXPECT_EQ(Own(), QUITTIMETYPE::PLAYER_SHOW);
    timers.SetRoomData(duo, Room(other, true, true));
    EXPECT_EQ(Own(), QUITTIMETYPE::NORMAL);
    // That the leader doesn't start is no reason for him to go.
    Pass(200);
    EXPECT_EQ(left, 0);
    timers.SetRoomData(duo, Room(other, false, true));
    Pass(1);
    EXPECT_EQ(Own(), QUITTIMETYPE::PLAYER_SHOW) << "he has idled before";
    Pass(45);
    EXPECT_EQ(left, 1);
    EXPECT_TRUE(Store<EnergyAndLimits>().isRoomStartTimeOverPlayer_Quit);
}

}  // namespace
}  // namespace game
