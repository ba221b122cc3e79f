#include <utility>

#include "app/chat/chat_channels.h"
#include "app/rooms/rooms.h"
#include "app/stores/people/invitations.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_data.h"
#include "net/messages/friends_records.h"
#include "net/messages/raid.h"
#include "net/messages/raid_room.h"
#include "net/messages/rooms.h"
#include "tests/app/road/together_test.h"
#include "tests/app/road/troubled_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/raid/raid_room_player_ui.h"
#include "ui/rooms/invitation_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t first_phase = 1010;  // a battle

struct RaidTogetherRoadTest : TogetherTest {
    // Answers the room.
    int32_t BeInvitedBy(Guest& ben) {
        const int32_t room = ben.Ask(ask::RAID_CREATE_ROOM, answer::RAID_CREATE_ROOM,
                                     {.pass_word = "open", .level = first_phase})
                                 .room_id;
        ben.Ask(ask::RAID_INVITE,
                {.room_id = room, .friend_session_id = Store<UserCurrentDBVO>().session_id});
        EXPECT_TRUE(Await([] { return HallScreens::Held<InvitationAllUI>().Active(); }));
        return room;
    }
    // He follows the invitation, and they fight side by side.
    void LoseWith(Guest& ben, int32_t room) {
        Touch(HallScreens::Held<InvitationAllUI>()->ok_button);
        ASSERT_TRUE(Await([] { return HallScreens::Held<RaidRoomPlayerUI>().Active(); }));
        EXPECT_FALSE(HallScreens::Held<InvitationAllUI>().Active());
        Touch(HallScreens::Held<RaidRoomPlayerUI>()->roomUI->ready_button);
        ASSERT_TRUE(Await([&] {
            const auto members = ben.Told(answer::RAID_ROOM_INFO).player_state_list;
            return members.size() == 2 && members[1].is_ready;
        }));

        ben.Ask(ask::RAID_START, {.room_id = room});
        ben.Ask(ask::RAID_READY_FINISH);
        ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_PLAYING"); }));
        BattleStage::Instance().Clear();
        for (const int32_t player : {Store<UserCurrentDBVO>().session_id, ben.id})
            EXPECT_TRUE(PlayerInGameManager::Instance()->player_session_ids.Contains(player));
        RunInBattle([] { RaidGameDataInBattleManager::Instance().RealGameOver(false); });
        ben.Ask(ask::RAID_BATTLE_END, C2S_RaidBattleResult());
    }
};

// Somebody asks the player to come. They fight side by side, and stand in the room again.
TEST_F(RaidTogetherRoadTest, AnInvitationLeadsIntoTheRaidAndBack) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    const int32_t room = BeInvitedBy(ben);
    ASSERT_NO_FATAL_FAILURE(LoseWith(ben, room));
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    ASSERT_TRUE(GoOn("GAME_STATE_RAID_PREPARE"));
    EXPECT_EQ(Rooms::Present().room_id, room);
    EXPECT_NE(Rooms::Present().Find(ben.id), nullptr);
}

// Into a room of friends: nothing of the raid stays.
TEST_F(RaidTogetherRoadTest, IsOverForWhoGoesElsewhereFromItsResult) {
    constexpr int32_t four_seats = 4;  // a level
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben"), cara(Servers(), "cara");
    ASSERT_NO_FATAL_FAILURE(LoseWith(ben, BeInvitedBy(ben)));
    cara.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    bool has_joined = false;
    ASSERT_TRUE(GoOn("GAME_STATE_GVE_PREPAER", [&] {
        if (!HallScreens::Held<SettlementUI>().Active() || std::exchange(has_joined, true)) return;
        Server::Send(ask::JOIN_ROOM, {.room_id = cara.Told(answer::CREATOR_ROOM).room_id});
        ASSERT_TRUE(Await([&] { return Rooms::Present().Find(cara.id) != nullptr; }));
    }));
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.lobby_room_id, -1);
    EXPECT_EQ(ChatChannels::GetRaidBigTeamChannelID(), "");
}

TEST_F(RaidTogetherRoadTest, AnInvitationIntoAClosedRoomIsGoneWithItsAnswer) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest ben(Servers(), "ben");
    const int32_t room = BeInvitedBy(ben);
    ben.Ask(ask::RAID_QUIT_ROOM, {.room_id = room});
    Touch(HallScreens::Held<InvitationAllUI>()->ok_button);
    ASSERT_TRUE(Await([] { return MainSceneCanvasUI::Instance()->error_ui.Active(); }));
    EXPECT_TRUE(Store<Invitations>().inviteAllList.empty());
}

using TroubledRaidRoadTest = TroubledTest;

// It may be gone by then, or he may.
TEST_F(TroubledRaidRoadTest, WhoComesBackToARaidsRoomAsksForItAgain) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Server::Send(ask::RAID_CREATE_ROOM, {.level = first_phase});
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_RAID_PREPARE"); }));
    const auto asked = Spoil(ask::OBTAIN_ROOM_INFO.id, Trouble::AskedTwice);
    LoseConnection();
    EXPECT_TRUE(Await([&] { return asked->Has(ask::OBTAIN_ROOM_INFO.id); }));
}

}  // namespace
}  // namespace game
