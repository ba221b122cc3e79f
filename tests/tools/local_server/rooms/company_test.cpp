#include "tools/local_server/rooms/company.h"

#include <gmock/gmock.h>

#include "config/constants/game_mode.h"
#include "config/managers/battles/plain_player.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/rooms/refusals.h"
#include "tools/local_server/system_settings.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""s;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

constexpr int32_t two_seats = 3;  // a level

struct WaitingAlone : Together {
    void Wait(int seconds) { Together::Wait(seconds, {&anna}); }
    size_t Members() const { return anna.Told(answer::ROOM_INFO).player_state_list.size(); }
};

TEST_F(WaitingAlone, PlayersGetCompanyOneAfterAnother) {
    anna.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    Wait(9);
    EXPECT_EQ(Members(), 1u);
    Wait(2);
    EXPECT_EQ(Members(), 2u);
    Wait(7);
    const S2C_RoomInfo full = anna.Told(answer::ROOM_INFO);
    ASSERT_EQ(full.player_state_list.size(), 4u);
    for (const S2C_RoomPlayerInfo& member : full.player_state_list) {
        EXPECT_TRUE(member.is_ready);
        EXPECT_NE(member.name, "");
    }
    EXPECT_EQ(full.room_leader_session_id, anna.id);
    anna.Ask(ask::TRANSFER_ROOM_LEADER, {.player_id = full.sites[1]});
    EXPECT_EQ(anna.Told(answer::ROOM_INFO).room_leader_session_id, anna.id) << "who would start?";
    EXPECT_EQ(anna.Told(answer::GLOBAL_ERROR_MESSAGE).error_code, static_cast<int32_t>(refused::LeadsNoRoom));

    // They don't stay for ever.
    Wait(54);
    EXPECT_LT(Members(), 4u);
    anna.Ask(ask::QUIT_ROOM);
    EXPECT_TRUE(service.rooms.All().empty());
}

TEST_F(WaitingAlone, SeatsStayFreeForWhoIsInvited) {
    const int32_t room = anna.Ask(ask::CREATOR_ROOM, answer::CREATOR_ROOM, {.level = four_seats}).room_id;
    anna.Ask(ask::INVITE_FRIEND_JOINROOM, {.room_id = room, .friend_session_id = ben.id});
    Wait(29);
    EXPECT_EQ(Members(), 1u);
    Wait(2);
    EXPECT_EQ(Members(), 2u) << "he doesn't come";
}

// Else he is told to call for others in the very second in which somebody takes the seat.
TEST_F(WaitingAlone, TheOnlyFreeSeatIsStillFreeWhenItsLeaderIsRemindedOfIt) {
    const SystemVO* reminder = Setting(service.tables, SYSTEMCONFIG_ID::CALL_OPENTIPS);
    ASSERT_TRUE(reminder);
    anna.Ask(ask::CREATOR_ROOM, {.level = two_seats});
    Wait(reminder->intvalue + 5);
    EXPECT_EQ(Members(), 1u);
}

TEST_F(WaitingAlone, TheSeatOfWhoWasPutOutStaysFreeForAWhile) {
    anna.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    Wait(19);
    const std::vector<int32_t> sites = anna.Told(answer::ROOM_INFO).sites;
    ASSERT_EQ(Members(), 4u);
    anna.Ask(ask::KICK_PLAYER, {.player_id = sites[1]});
    Wait(9);
    EXPECT_EQ(Members(), 3u);
    Wait(2);
    EXPECT_EQ(Members(), 4u);
    EXPECT_THAT(anna.Told(answer::ROOM_INFO).sites, Not(Contains(sites[1])));
}

// No robots act there.
TEST_F(WaitingAlone, AgainstTheBossOfTheWeekCompanyStaysOutOfTheBattle) {
    anna.Ask(ask::MGVE_CREATE_ROOM, {.level = 2});
    Wait(18);
    EXPECT_GT(anna.Told(answer::MGVE_ROOM_INFO).player_state_list.size(), 1u);
    anna.Ask(ask::MGVE_START_BATTLE);
    anna.Reconnect();
    anna.Ask(ask::MGVE_READY_FINISH);
    const auto battle = anna.ToldPacked<S2C_ReadyFinishData>(answer::MGVE_READY_FINISH);
    EXPECT_THAT(battle.sites, ElementsAre(anna.id));
    EXPECT_EQ(battle.players.size(), 1u);
}

TEST_F(WaitingAlone, WhoComesLaterTakesAPlace) {
    const int32_t room = anna.Ask(ask::CREATOR_ROOM, answer::CREATOR_ROOM, {.level = four_seats}).room_id;
    Wait(18);
    const std::vector<int32_t> before = anna.Told(answer::ROOM_INFO).sites;
    const auto listed = ben.Ask(ask::GET_ROOM_LIST, answer::GET_ROOM_LIST, {.level = four_seats}).room_list;
    ASSERT_EQ(listed.size(), 1u);
    EXPECT_EQ(listed[0].player_count, 1);
    const auto state = [&] {
        return ben.Ask(ask::GET_ROOM_STATE, answer::GET_ROOM_STATE, {.room_id_list = {room}}).infos.at(0);
    };
    EXPECT_EQ(state().state, 0) << "calls into it are open still";
    EXPECT_EQ(state().current_player_count, 1);
    ben.Ask(ask::JOIN_ROOM, {.room_id = room});
    EXPECT_THAT(ben.Told(answer::ROOM_INFO).sites, ElementsAre(anna.id, before[1], before[2], ben.id));

    // The next ones, too, until only players are left.
    Guest carl(service, players, "carl"), dora(service, players, "dora"), emil(service, players, "emil");
    for (Guest* guest : {&carl, &dora, &emil}) guest->Ask(ask::JOIN_ROOM, {.room_id = room});
    EXPECT_THAT(anna.Told(answer::ROOM_INFO).sites, ElementsAre(anna.id, dora.id, carl.id, ben.id));
    EXPECT_FALSE(service.rooms.Of(emil.id));
    EXPECT_EQ(state().state, 0) << "one of them may leave";
    EXPECT_EQ(state().current_player_count, 4);
}

TEST_F(WaitingAlone, RobotsFightForThemAndTheyComeBack) {
    anna.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    Wait(12);
    const std::string name = anna.Told(answer::ROOM_INFO).player_state_list.at(1).name;
    anna.Ask(ask::START_BATTLE);
    anna.Ask(ask::READY_FINISH);
    const auto battle = anna.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    EXPECT_THAT(battle.sites, ElementsAre(anna.id, -1, -2, -3));
    EXPECT_EQ(battle.players.at(1).player.name, name);
    EXPECT_GT(battle.players.at(1).player.robot_level, 0);

    Wait(100);
    anna.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true});
    anna.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_EQ(anna.Told(answer::ROOM_INFO).player_state_list.at(1).name, name);
    anna.Ask(ask::START_BATTLE);
    EXPECT_EQ(service.rooms.Of(anna.id)->Find(anna.id)->stage, RoomMember::Stage::Loading)
        << "they are ready again";
}
// Each of four guards a part of the field. Where two share it, a robot mustn't hold it for both.
TEST_F(WaitingAlone, ARobotWhoSharesTheFieldTakesHisTime) {
    anna.Ask(ask::CREATOR_ROOM, {.level = two_seats});
    anna.Ask(ask::START_BATTLE);
    anna.Ask(ask::READY_FINISH);
    const auto battle = anna.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    ASSERT_EQ(battle.players.size(), 2u);
    EXPECT_EQ(battle.players.at(1).player.robot_level, shared_field_robot);
}

TEST_F(WaitingAlone, NobodyComesUnasked) {
    anna.Ask(ask::CREATOR_ROOM, {.pass_word = "secret", .level = four_seats});
    Wait(30);
    EXPECT_EQ(Members(), 1u) << "the room is closed to others";
    anna.Ask(ask::ENDLESS_GVE_CREATE_ROOM, {.level = 1});
    const size_t alone = service.rooms.Of(anna.id)->members.size();
    Wait(30);
    EXPECT_EQ(service.rooms.Of(anna.id)->members.size(), alone) << "no robot fights there";
}

TEST_F(WaitingAlone, FriendsComeToADuelWhenTheyAreAsked) {
    constexpr int32_t somebody = 90001;
    anna.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_1v1_friend)});
    anna.Ask(ask::PVP_INVITE_FRIEND_JOINROOM,
             {.pvp_room_id = anna.Told(answer::PVP_UPDATE_ROOM_INFO).room_id, .friend_session_id = somebody});
    Wait(3);
    const S2C_PVPRoomInfo room = anna.Told(answer::PVP_UPDATE_ROOM_INFO);
    ASSERT_EQ(room.player_state_list.size(), 2u);
    anna.Ask(ask::PVP_START_BATTLE);
    anna.Ask(ask::PVP_READY_FINISH);
    const auto duel = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    EXPECT_EQ(duel.players.at(1).name, room.player_state_list[1].name);
    EXPECT_GT(duel.players.at(1).robot_level, 0);
}

}  // namespace
}  // namespace game
