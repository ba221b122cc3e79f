#include <gmock/gmock.h>

#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/friends.h"
#include "net/messages/mgve.h"
#include "net/messages/presence.h"
#include "net/messages/profile.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/rooms/refusals.h"
#include "tools/local_server/social/social.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""s;
using testing::ElementsAre;
using testing::IsEmpty;

struct InvitedTogether : Together {
    // Whom Anna sees, and what he does: 1 waits, 2 fights.
    std::vector<std::pair<int32_t, int32_t>> Seen() {
        std::vector<std::pair<int32_t, int32_t>> seen;
        anna.Ask(ask::GET_RECENTLY_FRIEND_LIST);
        for (const S2C_FriendVO& one : anna.Told(answer::GET_RECENTLY_FRIEND_LIST).friend_list) {
            if (!IsSample(one.pannel.session_id)) seen.emplace_back(one.pannel.session_id, one.state);
        }
        return seen;
    }
    // Anna's, with a seat more than the sample level has.
    int32_t RoomForTwo() {
        Room& room = *service.rooms.Of(anna.id);
        room.sites = {anna.id, 0};
        return room.id;
    }
};

TEST_F(InvitedTogether, ComeWithoutKnowingThePassword) {
    anna.Ask(ask::CREATOR_ROOM, {.pass_word = "open", .level = four_seats});
    const int32_t room = anna.Told(answer::CREATOR_ROOM).room_id;
    ben.Ask(ask::INVISIBLE_SETTING, {.invisible = true});
    EXPECT_THAT(Seen(), IsEmpty()) << "he hides";
    ben.Ask(ask::INVISIBLE_SETTING, {.invisible = false});
    const auto set_named = [&](bool is_named) {
        players.Change(ben.id, [&](Player& player) { player.character.is_init_finish = is_named; });
    };
    set_named(false);
    EXPECT_THAT(Seen(), IsEmpty()) << "he has no name yet";
    set_named(true);
    EXPECT_THAT(Seen(), ElementsAre(std::pair(ben.id, 1)));
    anna.Ask(ask::INVITE_FRIEND_JOINROOM, {.room_id = room, .friend_session_id = ben.id});
    const S2C_InviteFriendJoinRoom invitation = ben.Told(answer::INVITE_FRIEND_JOINROOM);
    EXPECT_EQ(invitation.invite_session_id, anna.id);
    EXPECT_EQ(invitation.room_info.player_state_list.at(0).name, "anna");
    ben.Ask(ask::JOIN_ROOM, {.room_id = invitation.room_info.room_id, .pass_word = invitation.password});
    EXPECT_EQ(service.rooms.Of(ben.id), service.rooms.Of(anna.id));

    ben.Ask(ask::PLAYER_READY, {.is_ready = true});
    Begin();
    EXPECT_THAT(Seen(), ElementsAre(std::pair(ben.id, 2)));
    ben.Part();
    Pass(6s);
    EXPECT_THAT(Seen(), IsEmpty());
}

// He may come before he has heard it, and others have fought in that room.
TEST_F(InvitedTogether, StillHearTheResultOfTheirBattle) {
    const int32_t room = Meet();
    Begin();
    Guest carl(service, players, "carl");
    carl.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    carl.Ask(ask::START_BATTLE);
    carl.Ask(ask::READY_FINISH);
    for (Guest* guest : {&anna, &ben, &carl}) guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{});
    carl.Ask(ask::OBTAIN_ROOM_INFO);
    ben.Ask(ask::JOIN_ROOM, {.room_id = carl.Told(answer::CREATOR_ROOM).room_id});
    ASSERT_EQ(service.rooms.Of(ben.id), service.rooms.Of(carl.id));
    ben.Ask(ask::GET_BATTLE_RESULT, {.room_id = room});
    EXPECT_EQ(ben.Told(answer::GET_BATTLE_RESULT).players.at(0), anna.id);
    const auto hears_her = [&] { return service.rooms.MayHear(ben.id, std::to_string(room)); };
    EXPECT_TRUE(hears_her()) << "as long as he reads it";
    Guest dora(service, players, "dora");
    dora.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    ben.Ask(ask::JOIN_ROOM, {.room_id = dora.Told(answer::CREATOR_ROOM).room_id});
    EXPECT_TRUE(hears_her()) << "also when he's called once more";
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_FALSE(hears_her());
}

// Each invitation takes room on his screen.
TEST_F(InvitedTogether, AreNotOverrunUntrusted) {
    anna.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    const int32_t room = anna.Told(answer::CREATOR_ROOM).room_id;
    const auto invite = [&] {
        anna.Ask(ask::INVITE_FRIEND_JOINROOM, {.room_id = room, .friend_session_id = ben.id});
        return ben.Listen().size();
    };
    size_t heard = 0;
    for (int times = 0; times < 1000; ++times) heard += invite();
    EXPECT_GE(heard, 20u) << "all his friends";
    EXPECT_LT(heard, 100u);
    EXPECT_EQ(WhyNot(anna, answer::GLOBAL_ERROR_MESSAGE), refused::TooManyInvitations);
}

// Also where the server doesn't see it.
TEST_F(InvitedTogether, LearnWhyNobodyComes) {
    anna.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    const int32_t room = anna.Told(answer::CREATOR_ROOM).room_id;
    ben.Ask(ask::OWN_BATTLE, {.bool_value = true});
    EXPECT_THAT(Seen(), ElementsAre(std::pair(ben.id, 2)));
    ben.Listen();
    anna.Ask(ask::INVITE_FRIEND_JOINROOM, {.room_id = room, .friend_session_id = ben.id});
    EXPECT_THAT(ben.Listen(), IsEmpty());
    const S2C_FriendVO invited = anna.Told(answer::INVITED_IS_BUSY);
    EXPECT_EQ(std::pair(invited.pannel.session_id, invited.state), std::pair(ben.id, 2));
    ben.Ask(ask::OWN_BATTLE, {.bool_value = false});
    EXPECT_THAT(Seen(), ElementsAre(std::pair(ben.id, 1)));
    // A client that has crashed says nothing of its end.
    ben.Ask(ask::OWN_BATTLE, {.bool_value = true});
    ben.SignIn();
    EXPECT_THAT(Seen(), IsEmpty()) << "he is on the start screen";
    ben.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
    EXPECT_THAT(Seen(), ElementsAre(std::pair(ben.id, 1)));
}

TEST_F(InvitedTogether, AreOnlyAskedByThoseWhoCan) {
    const int32_t room = Meet();
    Guest carl(service, players, "carl");
    const auto invite = [&](Guest& who, int32_t where, int32_t whom) {
        who.Ask(ask::INVITE_FRIEND_JOINROOM, {.room_id = where, .friend_session_id = whom});
    };
    invite(carl, room, anna.id);      // who isn't there
    invite(anna, room + 1, carl.id);  // into another one
    invite(anna, room, ben.id);       // somebody who is there
    invite(anna, room, 12345);
    anna.Listen();
    EXPECT_THAT(carl.Listen(), IsEmpty());
    // Nobody refuses what he wasn't asked, or twice.
    carl.Ask(ask::REFUSE_INVITE_JOINROOM, {.room_id = room, .invate_session_id = anna.id});
    EXPECT_THAT(anna.Listen(), IsEmpty());
    invite(anna, room, carl.id);
    carl.Ask(ask::REFUSE_INVITE_JOINROOM, {.room_id = room - 1, .invate_session_id = anna.id});
    EXPECT_THAT(anna.Listen(), IsEmpty()) << "that was an older invitation";
    for (int time = 0; time < 2; ++time)
        carl.Ask(ask::REFUSE_INVITE_JOINROOM, {.room_id = room, .invate_session_id = anna.id});
    EXPECT_THAT(anna.Listen(), ElementsAre(answer::REFUSE_INVITE_JOINROOM.id));
    EXPECT_EQ(anna.Told(answer::REFUSE_INVITE_JOINROOM).refuse_session_id, carl.id);
}

TEST_F(InvitedTogether, AreNotAskedIntoAFullRoom) {
    const int32_t room = MeetToDuel();
    const Guest carl(service, players, "carl");
    anna.Ask(ask::PVP_INVITE_FRIEND_JOINROOM, {.pvp_room_id = room, .friend_session_id = carl.id});
    EXPECT_EQ(WhyNot(anna, answer::GLOBAL_ERROR_MESSAGE), refused::RoomIsFull);
}

// They come at once, also through a locked door.
TEST_F(InvitedTogether, AskSamplePlayersToo) {
    anna.Ask(ask::CREATOR_ROOM, {.pass_word = "open", .level = four_seats});
    const int32_t room = anna.Told(answer::CREATOR_ROOM).room_id;
    anna.Ask(ask::GET_RECENTLY_FRIEND_LIST);
    const auto there = anna.Told(answer::GET_RECENTLY_FRIEND_LIST).friend_list;
    const int32_t sample = there.back().pannel.session_id;
    ASSERT_TRUE(IsSample(sample));
    anna.Ask(ask::INVITE_FRIEND_JOINROOM, {.room_id = room, .friend_session_id = sample});
    service.Tick(now);
    EXPECT_THAT(anna.Told(answer::ROOM_INFO).sites, ElementsAre(anna.id, sample, 0, 0));
    // Where none can fight they say so.
    anna.Ask(ask::ENDLESS_GVE_CREATE_ROOM, {.level = 1});
    anna.Ask(ask::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM,
             {.room_id = RoomForTwo(), .friend_session_id = there[1].pannel.session_id});
    EXPECT_EQ(anna.Told(answer::REFUSE_INVITE_JOINROOM).refuse_session_id, there[1].pannel.session_id);
}

TEST_F(InvitedTogether, HearOfRoomsOfAllModes) {
    const auto invite = [&](auto create, const auto& wanted, auto request, Guest& whom) {
        anna.Ask(create, wanted);
        anna.Ask(request, {.room_id = RoomForTwo(), .friend_session_id = whom.id});
    };
    invite(ask::MGVE_CREATE_ROOM, C2S_CreatorRoom{.level = 1}, ask::MGVE_INVITE_FRIEND_JOIN_ROOM, ben);
    EXPECT_EQ(ben.Told(answer::MGVE_INVITE_FRIEND_JOIN_ROOM).invite_session_id, anna.id);
    invite(ask::ENDLESS_GVE_CREATE_ROOM, C2S_CreatorRoom{.level = 1},
           ask::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM, ben);
    EXPECT_EQ(ben.Told(answer::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM).invite_session_id, anna.id);
    invite(ask::BSYZ_CREATE_ROOM, C2S_WinOrDieCreateRoom{.level = 1}, ask::BSYZ_INVITE, ben);
    EXPECT_EQ(ben.Told(answer::BSYZ_INVITE).invite_session_id, anna.id);

    anna.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_1v1_friend)});
    const int32_t duel = anna.Told(answer::PVP_UPDATE_ROOM_INFO).room_id;
    anna.Ask(ask::PVP_INVITE_FRIEND_JOINROOM, {.pvp_room_id = duel, .friend_session_id = ben.id});
    EXPECT_EQ(ben.Told(answer::PVP_INVITE_FRIEND_JOINROOM).invite_name, "anna");
    ben.Ask(ask::PVP_REFUSE_INVITE_JOINROOM, {.room_id = duel, .invate_session_id = anna.id});
    EXPECT_EQ(anna.Told(answer::PVP_REFUSE_INVITE_JOINROOM).refuse_session_id, ben.id);
}

TEST_F(InvitedTogether, FightFasterWhenTheirLeaderWantsIt) {
    Meet();
    ben.Ask(ask::GVE_ROOM_SELECT_SPEED_UP, {.speed_up_arr = {1, 1}});
    EXPECT_THAT(ben.Told(answer::ROOM_INFO).select_speed_up_arr, ElementsAre(0, 0));
    anna.Ask(ask::GVE_ROOM_SELECT_SPEED_UP, {.speed_up_arr = {1, 0}});
    EXPECT_THAT(ben.Told(answer::ROOM_INFO).select_speed_up_arr, ElementsAre(1, 0));
    Begin();
    EXPECT_THAT(ben.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH).select_speed_up_arr,
                ElementsAre(1, 0));
}

TEST_F(InvitedTogether, FindRoomsByTheirKind) {
    const int32_t room = Meet();
    Guest carl(service, players, "carl");
    enum Kind : int32_t { all, calls, of_guild, with_friends };
    const auto listed = [&](Kind kind) {
        std::vector<int32_t> rooms;
        carl.Ask(ask::GET_ROOM_LIST, {.count = 50, .level = four_seats, .list_type = kind});
        for (const S2C_LobbyRoomInfo& one : carl.Told(answer::GET_ROOM_LIST).room_list)
            rooms.push_back(one.room_id);
        return rooms;
    };
    EXPECT_THAT(listed(all), ElementsAre(room));
    EXPECT_THAT(listed(calls), IsEmpty());
    EXPECT_THAT(listed(with_friends), IsEmpty());
    ben.Ask(ask::ROOM_CALL_UP, {.int_value = 1});
    EXPECT_THAT(listed(calls), IsEmpty()) << "only its leader calls";
    anna.Ask(ask::ROOM_CALL_UP, {.int_value = 1});
    EXPECT_THAT(listed(calls), ElementsAre(room));
    carl.Ask(ask::ADD_FRIEND, {.session_id = ben.id});
    ben.Ask(ask::ADD_FRIEND_CONFIRM, {.session_id = carl.id, .is_agree = true});
    EXPECT_THAT(listed(with_friends), ElementsAre(room));

    const auto state = [&](int32_t id) {
        carl.Ask(ask::GET_ROOM_STATE, {.room_id_list = {id}});
        return carl.Told(answer::GET_ROOM_STATE).infos.at(0).state;
    };
    EXPECT_EQ(state(room), 0);
    EXPECT_EQ(state(room + 1), 1);
    Begin();
    EXPECT_EQ(state(room), 1);
}

}  // namespace
}  // namespace game
