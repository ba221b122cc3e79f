#include "tests/tools/local_server/together.h"

#include <chrono>
#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/friends.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "tests/support/temporary_folder.h"
#include "tools/local_server/rooms/refusals.h"

// Players who meet on one server.
namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""ms;
using std::chrono_literals::operator""s;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

TEST_F(Together, AreToldThingsWhoeverHasAsked) {
    const Said news = Say(answer::PLAYER_BE_KICKED);
    service.Tell(ben.id, news);
    EXPECT_THAT(ben.Listen(), ElementsAre(answer::PLAYER_BE_KICKED.id));
    EXPECT_THAT(anna.Listen(), IsEmpty());
    ben.Part();
    service.Tell(ben.id, news);
    service.Tell(12345, news);
    EXPECT_THAT(ben.Listen(), IsEmpty());
}

TEST_F(Together, HearOfEachChangeOfTheirRoom) {
    const int32_t room = Meet("open");
    S2C_RoomInfo seen = ben.Told(answer::ROOM_INFO);
    EXPECT_EQ(seen.room_id, room);
    EXPECT_EQ(seen.room_leader_session_id, anna.id);
    EXPECT_THAT(seen.sites, ElementsAre(anna.id, ben.id, 0, 0));
    EXPECT_TRUE(seen.player_state_list.at(1).is_ready);
    EXPECT_EQ(seen.pwd, "");
    EXPECT_EQ(anna.Told(answer::ROOM_INFO).pwd, "open");

    // Only the leader begins, and only when all are ready.
    anna.Listen();
    ben.Ask(ask::START_BATTLE);
    ben.Ask(ask::KICK_PLAYER, {.player_id = anna.id});
    ben.Ask(ask::PLAYER_READY, {.is_ready = false});
    anna.Ask(ask::START_BATTLE);
    EXPECT_THAT(anna.Listen(), ElementsAre(answer::ROOM_INFO.id, answer::ROOM_INFO.id));

    anna.Ask(ask::QUIT_ROOM);
    seen = ben.Told(answer::ROOM_INFO);
    EXPECT_EQ(seen.room_leader_session_id, ben.id);
    EXPECT_THAT(seen.sites, ElementsAre(0, ben.id, 0, 0));
    EXPECT_TRUE(seen.player_state_list.at(0).is_ready);
    anna.Ask(ask::JOIN_ROOM, {.room_id = room, .pass_word = "open"});
    ben.Ask(ask::KICK_PLAYER, {.player_id = anna.id});
    EXPECT_THAT(anna.Listen(), Contains(answer::PLAYER_BE_KICKED.id));
    EXPECT_EQ(service.rooms.Of(anna.id), nullptr);
    ben.Ask(ask::QUIT_ROOM);
    EXPECT_TRUE(service.rooms.All().empty());
}

TEST_F(Together, FindRoomsThatWaitForMore) {
    Guest carl(service, players, "carl"), dora(service, players, "dora");
    const auto listed = [&](int32_t level) {
        std::vector<int32_t> rooms;
        for (const auto& room :
             carl.Ask(ask::GET_ROOM_LIST, answer::GET_ROOM_LIST, {.level = level}).room_list)
            rooms.push_back(room.room_id);
        return rooms;
    };
    carl.Ask(ask::QUICK_JOIN_ROOM, {.level = four_seats});
    EXPECT_EQ(static_cast<Refused>(carl.Told(answer::ROOM_INFO_ERROR).error_code), refused::NobodyWaits);
    const int32_t secret = Meet("open");
    EXPECT_THAT(listed(four_seats), ElementsAre(secret));
    EXPECT_THAT(listed(0), ElementsAre(secret));
    EXPECT_THAT(listed(four_seats - 1), IsEmpty());
    carl.Ask(ask::QUICK_JOIN_ROOM, {.level = four_seats});
    EXPECT_EQ(service.rooms.Of(carl.id), nullptr);

    const int32_t open = dora.Ask(ask::CREATOR_ROOM, answer::CREATOR_ROOM, {.level = four_seats}).room_id;
    EXPECT_THAT(listed(four_seats), ElementsAre(secret, open));
    carl.Ask(ask::QUICK_JOIN_ROOM, {.level = four_seats});
    EXPECT_EQ(carl.Told(answer::ROOM_INFO).room_id, open);
    carl.Ask(ask::FIND_ROOM, {.room_id = secret});
    EXPECT_TRUE(carl.Told(answer::GET_ROOM_LIST).room_list.at(0).has_password);
    Begin();
    EXPECT_THAT(listed(four_seats), ElementsAre(open));
}

TEST_F(Together, ChangeSeatsWhenTheirLeaderWantsIt) {
    Meet();
    ben.Ask(ask::CHANGE_SITE, {.from_site = 0, .to_site = 1});
    EXPECT_THAT(ben.Told(answer::ROOM_INFO).sites, ElementsAre(anna.id, ben.id, 0, 0));
    for (const int32_t nowhere : {-1, four_seats})
        anna.Ask(ask::CHANGE_SITE, {.from_site = 0, .to_site = nowhere});
    anna.Ask(ask::CHANGE_SITE, {.from_site = 0, .to_site = 3});
    EXPECT_THAT(ben.Told(answer::ROOM_INFO).sites, ElementsAre(0, ben.id, 0, anna.id));
}

TEST_F(Together, ReadWhyTheyCannotJoin) {
    const int32_t room = Meet("open");
    Guest carl(service, players, "carl");
    const auto why = [&](int32_t id, const std::string& password) {
        carl.Ask(ask::JOIN_ROOM, {.room_id = id, .pass_word = password});
        return static_cast<Refused>(carl.Told(answer::JOIN_ROOM_FAILED).error_code);
    };
    EXPECT_EQ(why(room, ""), refused::WrongPassword);
    EXPECT_EQ(why(room + 1, ""), refused::NoSuchRoom);
    Guest dora(service, players, "dora"), emil(service, players, "emil");
    for (Guest* guest : {&dora, &emil}) guest->Ask(ask::JOIN_ROOM, {.room_id = room, .pass_word = "open"});
    EXPECT_EQ(why(room, "open"), refused::RoomIsFull);
    dora.Ask(ask::QUIT_ROOM);
    emil.Ask(ask::QUIT_ROOM);
    Begin();
    EXPECT_EQ(why(room, "open"), refused::RoomIsFighting);
}

TEST_F(Together, FightWithTheSameFramesAndMeetAgain) {
    const int32_t room = Meet();
    anna.Ask(ask::START_BATTLE);
    EXPECT_EQ(ben.Told(answer::START_BATTLE_INFO).battle_room_id, room);
    anna.Reconnect();
    anna.Ask(ask::READY_FINISH);
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::READY_FINISH.id))) << "Ben still loads";
    ben.Reconnect();
    ben.Ask(ask::READY_FINISH);
    const auto battle = anna.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    EXPECT_EQ(ben.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH), battle);
    EXPECT_THAT(battle.sites, ElementsAre(anna.id, ben.id, -1, -2)) << "robots take the other seats";

    anna.Command({7, 1});
    ben.Command({8, 2});
    Pass(100ms);
    const std::vector<D2D_SyncFrameAction> frames = anna.Frames();
    ASSERT_GE(frames.size(), 3u);
    EXPECT_EQ(ben.Frames(), frames);
    ASSERT_EQ(frames[0].actions.size(), 2u);
    EXPECT_EQ(frames[0].actions[1].session_id, ben.id);
    EXPECT_THAT(frames[0].actions[1].cmds.args, ElementsAre(8, 2));

    // They tell the same of it, or somebody reads that they don't.
    const engine::LogCapture log;
    const auto check = [](Guest& guest, int32_t frame, int32_t draws) {
        guest.Ask(ask::FRAME_VERIFY, {.verify_infos = {{.frame = frame, .values = {draws}}}});
    };
    check(anna, 1, 5);
    check(ben, 1, 5);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "another battle"), 0);
    check(ben, 2, 6);
    check(anna, 2, 7);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "since frame 2"), 1);

    // Who comes back has the same battle, with what was played without him.
    ben.Reconnect();
    ben.Ask(ask::READY_FINISH);
    const auto again = ben.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    EXPECT_EQ(again.players, battle.players);
    EXPECT_THAT(again.all_frame, ElementsAre(frames[0]));

    for (Guest* guest : {&anna, &ben}) {
        const int64_t silver = players.Find(guest->id)->character.resources[0];
        guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
        guest->Ask(ask::GET_BATTLE_RESULT);
        guest->Ask(ask::GET_BATTLE_RESULT);
        EXPECT_TRUE(guest->Told(answer::GET_BATTLE_RESULT).is_win);
        EXPECT_EQ(guest->Told(answer::GET_BATTLE_RESULT).players, battle.sites);
        EXPECT_EQ(players.Find(guest->id)->character.resources[0], silver + 200) << "once";
        guest->Ask(ask::OBTAIN_ROOM_INFO);
    }
    const S2C_RoomInfo info = anna.Told(answer::ROOM_INFO);
    EXPECT_EQ(info.room_id, room);
    EXPECT_TRUE(info.player_state_list.at(0).is_ready);
    EXPECT_FALSE(info.player_state_list.at(1).is_ready);
}

TEST_F(Together, SeeThatALeaderStillReadsTheResult) {
    Meet();
    Begin();
    for (Guest* guest : {&anna, &ben}) {
        guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
        guest->Ask(ask::GET_BATTLE_RESULT);
    }
    const auto is_leader_ready = [&] { return ben.Told(answer::ROOM_INFO).player_state_list.at(0).is_ready; };
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_FALSE(is_leader_ready());
    anna.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_TRUE(is_leader_ready());
}

TEST_F(Together, DoNotWaitForEverForOneWhoLoads) {
    Meet();
    anna.Ask(ask::START_BATTLE);
    anna.Ask(ask::READY_FINISH);
    Pass(19s);
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::READY_FINISH.id)));
    Pass(2s);
    const auto battle = anna.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    anna.Command({7, 1});
    Pass(1s);
    ben.Ask(ask::READY_FINISH);
    const auto late = ben.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    EXPECT_EQ(late.players, battle.players);
    EXPECT_EQ(late.all_frame.size(), 1u);
    EXPECT_GE(late.current_frame, 30);
}

TEST_F(Together, BeginWithoutOneWhoHasGoneWhileItLoads) {
    Meet();
    anna.Ask(ask::START_BATTLE);
    ben.Part();
    anna.Reconnect();
    anna.Ask(ask::READY_FINISH);
    Wait(17, {&anna});
    EXPECT_FALSE(service.rooms.Of(ben.id));
    const auto begun = anna.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    EXPECT_THAT(begun.sites, Contains(anna.id));
    EXPECT_THAT(begun.sites, Not(Contains(ben.id)));
}

TEST_F(Together, WaitAgainForOneWhoHasLoadedAndStartsAnew) {
    Meet();
    anna.Ask(ask::START_BATTLE);
    ben.Ask(ask::READY_FINISH);
    ben.ComeIn();
    anna.Ask(ask::READY_FINISH);
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::READY_FINISH.id)));
    Pass(21s);
    Pass(1s);
    EXPECT_THAT(anna.Frames(), Not(IsEmpty()));
    EXPECT_THAT(ben.Frames(), IsEmpty()) << "he may play something else";
    ben.Ask(ask::READY_FINISH);
    Pass(1s);
    EXPECT_THAT(ben.Frames(), Not(IsEmpty()));
}

// Who has gone leaves a waiting room, but keeps his place in a battle for a minute.
TEST_F(Together, KeepTheirPlacesForAWhile) {
    Meet();
    ben.Part();
    Pass(9s);
    anna.Ask(ask::PING);
    EXPECT_TRUE(service.rooms.Of(ben.id));
    Pass(2s);
    EXPECT_FALSE(service.rooms.Of(ben.id));
    const std::vector<S2C_RoomPlayerInfo> left = anna.Told(answer::ROOM_INFO).player_state_list;
    EXPECT_EQ(std::ranges::count(left, ben.id, &S2C_RoomPlayerInfo::session_id), 0);

    ben.Reconnect();
    Meet();
    Begin();
    ben.Part();
    const auto fight = [&](int seconds) {
        for (; seconds > 0; --seconds) {
            Pass(1s);
            anna.Ask(ask::FRAME_VERIFY);
        }
    };
    anna.Command({7, 1});
    fight(50);
    ben.Reconnect();
    ben.Ask(ask::IS_NEED_RECONNECT_BATTLE);
    EXPECT_EQ(ben.Told(answer::START_BATTLE_INFO).battle_room_id, service.rooms.Of(anna.id)->id);
    ben.Ask(ask::READY_FINISH);
    const auto late = ben.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH);
    EXPECT_GT(late.current_frame, 50 * 30);
    EXPECT_EQ(late.all_frame.size(), 2u) << "one tells that he was lost";
    ben.Part();
    fight(110);
    EXPECT_TRUE(service.rooms.relay.Plays(ben.id));
    fight(20);
    EXPECT_FALSE(service.rooms.Of(ben.id));
    const std::vector<D2D_SyncFrameAction> frames = anna.Frames();
    const auto told = std::ranges::find_if(frames.rbegin(), frames.rend(),
                                           [](const auto& frame) { return !frame.actions.empty(); });
    ASSERT_NE(told, frames.rend());
    constexpr int32_t quit_game = 25;
    EXPECT_EQ(told->actions[0].session_id, ben.id);
    EXPECT_THAT(told->actions[0].cmds.args, ElementsAre(quit_game));
}

TEST_F(Together, DuelFromOneRoom) {
    MeetToDuel();
    anna.Ask(ask::PVP_START_BATTLE);
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
    const auto duel = ben.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    EXPECT_THAT(duel.sites, ElementsAre(anna.id, ben.id));
    EXPECT_TRUE(duel.players.at(0).is_blue_team);
    EXPECT_FALSE(duel.players.at(1).is_blue_team);
    for (Guest* guest : {&anna, &ben}) {
        guest->Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = false});
        guest->Ask(ask::PVP_GET_BATTLE_RESULT);
        const S2C_PVPBattleResult result = guest->Told(answer::PVP_BATTLE_RESULT);
        EXPECT_FALSE(result.is_blue_team_win);
        EXPECT_THAT(result.red_players, ElementsAre(ben.id));
        EXPECT_EQ(result.users_reward.at(0).resources.empty(), guest == &anna)
            << "only the winner gets something";
    }
}

TEST_F(Together, AreFriendsWhenBothWantIt) {
    const auto friends = [](Guest& guest) {
        guest.Ask(ask::GET_FRIEND_LIST);
        std::vector<int32_t> ids;
        for (const S2C_FriendVO& one : guest.Told(answer::GET_FRIEND_LIST).friend_list)
            ids.push_back(one.pannel.session_id);
        return ids;
    };
    ben.Ask(ask::ADD_FRIEND_CONFIRM, {.session_id = anna.id, .is_agree = true});
    EXPECT_THAT(friends(ben), IsEmpty()) << "she hasn't asked";
    anna.Ask(ask::ADD_FRIEND, {.session_id = ben.id});
    EXPECT_EQ(ben.Told(answer::BE_APPLYED_FRIEND).name, "anna");
    ben.Ask(ask::ADD_FRIEND_CONFIRM, {.session_id = anna.id, .is_agree = true});
    EXPECT_EQ(anna.Told(answer::GET_FRIEND_LIST).friend_list.size(), 1u) << "she is told at once";
    EXPECT_THAT(friends(anna), ElementsAre(ben.id));
    EXPECT_THAT(friends(ben), ElementsAre(anna.id));
}

constexpr Common<S2C_FriendList> club{"club"};
constexpr Kept<S2C_FriendList> letters{"letters"};

TEST(Changes, AreWholeOrNotAtAll) {
    const test::TemporaryFolder folder;
    const std::string file = folder / "players.json";
    int32_t anna = 0, ben = 0;
    {
        Players players(file);
        anna = *players.Register("anna", "");
        ben = *players.Register("ben", "");
        const auto change = [&](bool fails) {
            players.Change([&](Changes& all) {
                all.Of(anna).character.like_count += 1;
                all.Of(ben, letters).all_page += 1;
                all.Of(club).all_page += 1;
                all.Of(club).friend_list.push_back({.state = 1});
                if (fails) throw std::runtime_error("no room left");
            });
        };
        change(false);
        EXPECT_THROW(change(true), std::runtime_error);
        change(false);
    }
    const Players players(file);
    EXPECT_EQ(players.Find(anna)->character.like_count, 2);
    EXPECT_EQ(players.Find(ben, letters).all_page, 2);
    EXPECT_EQ(players.Find(club).all_page, 2);
    EXPECT_EQ(players.Find(club).friend_list.size(), 2u);
}

}  // namespace
}  // namespace game
