#include "tools/local_server/rooms/rooms.h"

#include <chrono>
#include <functional>
#include <gmock/gmock.h>
#include <memory>
#include <random>
#include <set>
#include <thread>
#include <vector>

#include "config/constants/server_phrase.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/chat.h"
#include "net/messages/mgve.h"
#include "net/messages/presence.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/rooms/room_answers.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""min;
using std::chrono_literals::operator""ms;
using std::chrono_literals::operator""s;
using Stage = RoomMember::Stage;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Whatever players ask, and whenever: nobody is in two rooms, and everybody gets out of his.
struct RoomsUnderAttack : Together, testing::WithParamInterface<uint32_t> {
    // Empty: all is well.
    std::string Fault() {
        std::set<int32_t> seen;
        for (const auto& [id, room] : service.rooms.All()) {
            std::multiset<int32_t> members, sites(room.sites.begin(), room.sites.end());
            sites.erase(0);
            for (const RoomMember& member : room.members) {
                members.insert(member.player);
                if (!seen.insert(member.player).second) return "somebody is in two rooms";
                if (service.rooms.relay.Plays(member.player) && member.stage != Stage::Fighting)
                    return "somebody gets frames who doesn't fight";
            }
            if (members.empty()) return "a room without members";
            if (members != sites) return "seats and members differ";
            if (members.count(room.leader) == 0) return "nobody leads a room";
        }
        for (const auto& guest : guests) {
            if (service.rooms.relay.Plays(guest->id) && seen.count(guest->id) == 0)
                return "somebody fights without a room";
        }
        return {};
    }

    std::vector<std::unique_ptr<Guest>> guests;
};

TEST_P(RoomsUnderAttack, EverybodyGetsOut) {
    std::mt19937 random(GetParam());
    const auto below = [&](size_t end) { return static_cast<int32_t>(random() % end); };
    for (const char* name : {"carl", "dora", "emil", "fred"})
        guests.push_back(std::make_unique<Guest>(service, players, name));
    const auto anybody = [&]() -> Guest& { return *guests[random() % guests.size()]; };
    const auto a_room = [&] {
        const auto& rooms = service.rooms.All();
        return rooms.empty() ? 99 : std::next(rooms.begin(), below(rooms.size()))->first;
    };
    constexpr auto duel = static_cast<int32_t>(GameMode::pvp_1v1_friend);
    const std::vector<std::function<void(Guest&)>> deeds = {
        [&](Guest& one) { one.Ask(ask::CREATOR_ROOM, {.level = below(6)}); },
        [&](Guest& one) { one.Ask(ask::PVP_CREATOR_ROOM, {.mode = below(2) ? duel : below(300)}); },
        [&](Guest& one) {
            one.Ask(ask::PVP_CREATOR_ROOM, {.mode = 1 + below(4)});
            one.Ask(ask::PVP_START_MATCHING);
        },
        [&](Guest& one) { one.Ask(ask::PVP_START_MATCHING); },
        [&](Guest& one) { one.Ask(ask::PVP_CANCEL_MATCHING); },
        [&](Guest&) {
            for (const auto& guest : guests)
                guest->AskById(ask::PVP_MATCHING_CONFIRM, C2S_MatchingConfirm{.confirm = below(5) > 0});
        },
        [&](Guest& one) { one.Ask(ask::JOIN_ROOM, {.room_id = a_room()}); },
        [&](Guest& one) { one.Ask(ask::JOIN_ROOM, {.room_id = a_room()}); },
        [&](Guest& one) { one.Ask(ask::PVP_JOIN_ROOM, {.room_id = a_room()}); },
        [&](Guest& one) { one.Ask(ask::PLAYER_READY, {.is_ready = below(4) > 0}); },
        [&](Guest& one) { one.Ask(ask::PLAYER_READY, {.is_ready = true}); },
        [&](Guest& one) { one.Ask(ask::KICK_PLAYER, {.player_id = anybody().id}); },
        [&](Guest& one) { one.Ask(ask::TRANSFER_ROOM_LEADER, {.player_id = anybody().id}); },
        [&](Guest& one) { one.Ask(ask::QUIT_ROOM); },
        [&](Guest& one) { one.Ask(ask::START_BATTLE); },
        [&](Guest& one) { one.Ask(ask::START_BATTLE); },
        [&](Guest& one) { one.Ask(ask::READY_FINISH); },
        [&](Guest& one) { one.Ask(ask::READY_FINISH); },
        [&](Guest& one) { one.Ask(ask::PVP_READY_FINISH); },
        [&](Guest& one) {
            one.Command({below(300), below(9)});
        },
        [&](Guest& one) { one.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true}); },
        [&](Guest& one) { one.Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = true}); },
        [&](Guest& one) { one.Ask(ask::GET_BATTLE_RESULT); },
        [&](Guest& one) { one.Ask(ask::PVP_GET_BATTLE_RESULT); },
        [&](Guest& one) { one.Ask(ask::OBTAIN_ROOM_INFO); },
        [&](Guest& one) { one.Ask(ask::IS_NEED_RECONNECT_BATTLE); },
        [&](Guest& one) { one.Reconnect(); },
        [&](Guest& one) { one.Part(); },
        [&](Guest&) { Pass(100ms); },
        [&](Guest&) { Pass(below(30) ? 33ms : 21s); },
    };
    for (int step = 0; step < 600; ++step) {
        const auto deed = random() % deeds.size();
        deeds[deed](anybody());
        ASSERT_EQ(Fault(), "") << "after deed " << deed << " of step " << step;
    }
    for (const auto& guest : guests) {
        guest->Ask(ask::QUIT_ROOM);
        guest->Ask(ask::PVP_QUIT_ROOM);
    }
    EXPECT_TRUE(service.rooms.All().empty());
}
INSTANTIATE_TEST_SUITE_P(Seeds, RoomsUnderAttack, testing::Range(1u, 4u));

// Else they would wait for him without knowing why.
TEST_F(Together, SeeThatALeaderWhoFightsAloneIsNotReady) {
    Meet();
    const auto is_ready = [this] { return ben.Told(answer::ROOM_INFO).player_state_list.at(0).is_ready; };
    for (const bool fights : {true, false, true}) {
        anna.Ask(ask::OWN_BATTLE, {.bool_value = fights});
        EXPECT_EQ(is_ready(), !fights);
    }
    anna.Ask(ask::GET_USER_DATA);
    EXPECT_TRUE(is_ready()) << "nobody can return to such a battle";
}

// Whoever leads the room may be back in it while others still read how it ended.
TEST_F(Together, AreGivenWhatTheyHaveWonAlsoWhenKickedMeanwhile) {
    Meet();
    Begin();
    const auto silver = [&] { return players.Find(ben.id)->character.resources[0]; };
    const int64_t before = silver();
    for (Guest* guest : {&anna, &ben})
        guest->AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
    anna.Ask(ask::OBTAIN_ROOM_INFO);
    anna.Ask(ask::KICK_PLAYER, {.player_id = ben.id});
    EXPECT_FALSE(service.rooms.Of(ben.id));
    EXPECT_EQ(silver(), before + 200) << "his client may not live to ask for it";
    for (int i = 0; i < 2; ++i) ben.Ask(ask::GET_BATTLE_RESULT);
    EXPECT_TRUE(ben.Told(answer::GET_BATTLE_RESULT).is_win);
    EXPECT_EQ(silver(), before + 200) << "once";
}

// Clients say so when they close that lobby.
TEST_F(Together, KeepTheirPlacesWhenTheyLeaveTheLobbyOfAnotherMode) {
    Meet();
    ben.Ask(ask::MGVE_QUIT_ROOM);
    EXPECT_TRUE(service.rooms.Of(ben.id));
    ben.Ask(ask::QUIT_ROOM);
    EXPECT_FALSE(service.rooms.Of(ben.id));
}

TEST_F(Together, ComeBackAfterAKickOnlyWhenInvited) {
    const int32_t room = Meet();
    const auto come = [&] {
        ben.Ask(ask::JOIN_ROOM, {.room_id = room});
        return service.rooms.Of(ben.id) != nullptr;
    };
    ben.Ask(ask::QUIT_ROOM);
    EXPECT_TRUE(come()) << "he had left by himself";
    anna.Ask(ask::KICK_PLAYER, {.player_id = ben.id});
    EXPECT_FALSE(come());
    EXPECT_EQ(WhyNot(ben, answer::JOIN_ROOM_FAILED), refused::PutOutOfRoom);
    ben.Ask(ask::QUICK_JOIN_ROOM, {.level = four_seats});
    EXPECT_FALSE(service.rooms.Of(ben.id));
    anna.Ask(ask::INVITE_FRIEND_JOINROOM, {.room_id = room, .friend_session_id = ben.id});
    EXPECT_TRUE(come());
}

// What a member asks that only the leader may, or of a battle that he isn't in, changes nothing.
TEST_F(Together, ObeyTheirLeaderOnly) {
    const int32_t room = Meet("open");
    Guest carl(service, players, "carl");
    const S2C_RoomInfo before = anna.Told(answer::ROOM_INFO);
    for (Guest* guest : {&ben, &carl}) {
        guest->Ask(ask::START_BATTLE, {.room_id = room});
        guest->Ask(ask::KICK_PLAYER, {.player_id = anna.id});
        guest->Ask(ask::TRANSFER_ROOM_LEADER, {.player_id = guest->id});
        guest->Ask(ask::MODIFY_GVE_ROOM_INFO,
                   {.name = "mine", .password = "mine", .password_modifyed = true});
        guest->Ask(ask::CHANGE_SITE, {.from_site = 0, .to_site = 2});
        anna.Ask(ask::PLAYER_READY, {.is_ready = true});  // all are told of the room again
        EXPECT_EQ(anna.Told(answer::ROOM_INFO), before);
    }
    Begin();
    // Commands carry a name, which the server doesn't trust.
    ben.Ask(ask::SYNC_PLAYER_ACTION, {.action = {.session_id = anna.id, .cmds = {.args = {7, 1}}}});
    carl.Ask(ask::SYNC_PLAYER_ACTION, {.action = {.session_id = anna.id, .cmds = {.args = {7, 2}}}});
    Pass(100ms);
    const std::vector<D2D_SyncFrameAction> frames = anna.Frames();
    ASSERT_EQ(frames.at(0).actions.size(), 1u);
    EXPECT_EQ(frames[0].actions[0].session_id, ben.id);
}

// What a broken connection still brings may have been said again over the next one.
TEST_F(Together, CommandsOfAnOldConnectionDontCount) {
    Meet("open");
    Begin();
    const int old = ben.TurnTo();
    ben.Command({7, 1});
    ben.TurnTo(old);
    ben.Command({7, 1});
    Pass(100ms);
    EXPECT_EQ(anna.Frames().at(0).actions.size(), 1u);
}

TEST_F(Together, ReadNoLongNames) {
    const int32_t room = Meet();
    const auto rename = [&](const std::string& name, const std::string& password) {
        anna.Listen();
        anna.Ask(ask::MODIFY_GVE_ROOM_INFO, {.name = name, .password = password, .password_modifyed = true});
        const bool is_refused =
            testing::Value(anna.Listen(), testing::Contains(answer::MODIFY_GVE_ROOM_INFO_ERROR.id));
        return is_refused ? WhyNot(anna, answer::MODIFY_GVE_ROOM_INFO_ERROR) : Refused::No;
    };
    EXPECT_EQ(rename(" 来玩 ", "1"), Refused::No);
    EXPECT_EQ(rename(std::string(100'000, 'a'), "2"), refused::BadName);
    EXPECT_EQ(rename("two\nlines", "2"), refused::BadName);
    EXPECT_EQ(rename("", std::string(100'000, 'a')), refused::TextTooLong);
    EXPECT_EQ(ben.Told(answer::ROOM_INFO).room_name, "来玩");
    EXPECT_EQ(service.rooms.All().at(room).password, "1");
    anna.Ask(ask::CREATOR_ROOM, {.pass_word = std::string(100'000, 'a'), .level = four_seats});
    EXPECT_EQ(WhyNot(anna, answer::CREATOR_ROOM_ERROR), refused::TextTooLong);
}

TEST_F(Together, CantMeetForALevelThatIsFoughtAlone) {
    constexpr int32_t of_the_prologue = 1;
    anna.Ask(ask::CREATOR_ROOM, {.level = of_the_prologue});
    EXPECT_EQ(WhyNot(anna, answer::CREATOR_ROOM_ERROR), refused::NoSuchLevel);
}

// Their chat asks who belongs to them.
TEST_F(Together, AreHeardByNobodyElse) {
    Guest carl(service, players, "carl");
    const std::string room = std::to_string(Meet());
    const auto hear = [&](std::string_view place) {
        return std::array{service.rooms.MayHear(anna.id, place), service.rooms.MayHear(ben.id, place),
                          service.rooms.MayHear(carl.id, place), service.rooms.MayHear(0, place)};
    };
    EXPECT_EQ(hear(room), (std::array{true, true, false, false}));
    EXPECT_EQ(hear("4711"), (std::array{true, true, true, true})) << "nobody is there";
    Begin();
    const std::string battle = service.rooms.Of(anna.id)->battle_uid;
    ben.Ask(ask::QUIT_GAME);
    EXPECT_EQ(hear(battle), (std::array{true, true, false, false})) << "he still looks at the result";
    carl.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    ben.Ask(ask::CREATOR_ROOM, {.level = four_seats});
    EXPECT_EQ(hear(room), (std::array{true, false, false, false}));
}

TEST_F(Together, HearEachOtherInADuelOfFriends) {
    MeetToDuel();
    const Room& room = *service.rooms.Of(anna.id);
    const auto hear = [&](const std::string& side) {
        const std::string place = std::to_string(room.id) + side;
        return std::pair(service.rooms.MayHear(anna.id, place), service.rooms.MayHear(ben.id, place));
    };
    EXPECT_EQ(hear(""), std::pair(true, true));
    EXPECT_EQ(hear("_blue"), std::pair(true, true));
    EXPECT_EQ(hear("_red"), std::pair(true, true));
}

// Wherever their leader vanishes, the others go on, and the next one leads.
TEST_F(Together, GoOnWithoutTheirLeader) {
    using Step = std::function<void()>;
    const auto come = [&](Guest& guest) {
        guest.Reconnect();
        guest.Ask(ask::READY_FINISH);
    };
    const auto finish = [&](Guest& guest) {
        guest.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
    };
    const Step steps[] = {
        [&] { anna.Ask(ask::START_BATTLE); },
        [&] { come(anna); },
        [&] { come(ben); },
        [&] { finish(anna); },
        [&] { anna.Ask(ask::GET_BATTLE_RESULT); },
    };
    for (size_t done = 0; done <= std::size(steps); ++done) {
        SCOPED_TRACE(done);
        anna.Reconnect();
        ben.Reconnect();
        Meet();
        for (size_t step = 0; step < done; ++step) steps[step]();
        anna.Part();
        if (done == 1 || done == 2) come(ben);
        const bool has_battle = done > 0;
        for (int second = 0; second < 25; ++second) {
            Pass(1s);
            ben.Ask(ask::FRAME_VERIFY);
        }
        EXPECT_EQ(service.rooms.relay.Plays(ben.id), has_battle);
        const int64_t silver = players.Find(ben.id)->character.resources[0];
        finish(ben);
        ben.Ask(ask::GET_BATTLE_RESULT);
        EXPECT_EQ(players.Find(ben.id)->character.resources[0], silver + (has_battle ? 200 : 0));
        ben.Ask(ask::OBTAIN_ROOM_INFO);
        ben.Ask(ask::KICK_PLAYER, {.player_id = anna.id});
        Wait(65, {&ben});
        EXPECT_FALSE(service.rooms.Of(anna.id));
        ASSERT_TRUE(service.rooms.Of(ben.id));
        EXPECT_EQ(service.rooms.Of(ben.id)->leader, ben.id);
        EXPECT_EQ(ben.Told(answer::ROOM_INFO).room_leader_session_id, ben.id);
        ben.Ask(ask::START_BATTLE);
        EXPECT_EQ(service.rooms.Of(ben.id)->Find(ben.id)->stage, Stage::Loading);
        ben.Ask(ask::QUIT_ROOM);
    }
}

// Who starts his client anew is connected long before he is back in his battle.
TEST_F(Together, ReadWhoHasLeftHisBattleForAMoment) {
    Meet();
    Begin();
    size_t read = 0;
    const auto phrases = [&] {
        std::vector<int32_t> phrases;
        for (const D2D_SyncFrameAction& frame : anna.Frames(std::exchange(read, anna.Frames().size()))) {
            for (const D2D_PlayerActionsVO& action : frame.actions)
                if (action.session_id == ben.id) phrases.push_back(action.cmds.args.at(1));
        }
        return phrases;
    };
    const auto wait = [&](int seconds) {
        for (int second = 0; second < seconds; ++second) {
            Pass(1s);
            anna.Ask(ask::FRAME_VERIFY);
            ben.AskById(ask::PING);
        }
    };
    wait(7);
    EXPECT_THAT(phrases(), IsEmpty());
    ben.ComeIn();
    wait(50);
    EXPECT_THAT(phrases(), ElementsAre(SERVER_PHRASE::connection_lost));
    ben.Ask(ask::READY_FINISH);
    ben.Ask(ask::FRAME_VERIFY);
    wait(1);
    EXPECT_THAT(phrases(), ElementsAre(SERVER_PHRASE::back_again));
    // Nobody waits for the last one.
    anna.Ask(ask::QUIT_GAME);
    ben.ComeIn();
    wait(70);
    EXPECT_FALSE(service.rooms.relay.Plays(ben.id));

    Meet();
    Begin();
    ben.ComeIn();
    wait(1);
    EXPECT_THAT(phrases(), ElementsAre(SERVER_PHRASE::connection_lost));
    Meet();
    Begin();
    wait(1);
    EXPECT_THAT(phrases(), IsEmpty()) << "he comes back to no battle that he has left";
}

// He has signed in again, and does something else.
TEST_F(Together, KeepNoPlaceForLongForWhoStaysAway) {
    const auto wait = [&](std::chrono::seconds time) {
        for (; time > 0s; time -= 1s) {
            Pass(1s);
            anna.Ask(ask::FRAME_VERIFY);
            ben.AskById(ask::PING);
        }
    };
    Meet();
    Begin();
    ben.ComeIn();
    const size_t known = ben.Frames().size();
    wait(50s);
    EXPECT_EQ(ben.Frames().size(), known) << "they would disturb another battle";
    ben.Ask(ask::READY_FINISH);
    wait(1s);
    EXPECT_GT(ben.Frames().size(), known);
    wait(2min);
    EXPECT_FALSE(service.rooms.Of(ben.id)) << "his client has never followed the battle";
    EXPECT_TRUE(service.rooms.relay.Plays(anna.id));
    anna.Ask(ask::QUIT_ROOM);

    Meet();
    Begin();
    anna.Ask(ask::KICK_PLAYER, {.player_id = ben.id});
    EXPECT_TRUE(service.rooms.Of(ben.id)) << "he fights";
    ben.ComeIn();
    anna.Ask(ask::KICK_PLAYER, {.player_id = ben.id});
    EXPECT_FALSE(service.rooms.Of(ben.id));
}

// The word that a battle is over may be lost, and come again.
TEST_F(Together, AskForAResultTooEarly) {
    Meet();
    Begin();
    const int64_t silver = players.Find(ben.id)->character.resources[0];
    ben.Listen();
    ben.Ask(ask::GET_BATTLE_RESULT);
    EXPECT_THAT(ben.Listen(), testing::IsEmpty());
    ben.AskById(ask::BATTLE_RESULT, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
    ben.Ask(ask::GET_BATTLE_RESULT);
    EXPECT_TRUE(ben.Told(answer::GET_BATTLE_RESULT).is_win);
    EXPECT_EQ(players.Find(ben.id)->character.resources[0], silver + 200);
}

// He looks for another room, and the others don't wait for him.
TEST_F(Together, WhoGivesUpHasLeftTheRoom) {
    Meet();
    Begin();
    anna.AskById(ask::QUIT_GAME, C2S_SendGVEBattleResult{.is_win = true, .wave_index = 5});
    anna.Ask(ask::GET_BATTLE_RESULT);
    const S2C_GVEBattleResult result = anna.Told(answer::GET_BATTLE_RESULT);
    EXPECT_FALSE(result.is_win);
    EXPECT_EQ(result.wave_index, 5);
    EXPECT_FALSE(service.rooms.Of(anna.id));
    EXPECT_EQ(service.rooms.Of(ben.id)->leader, ben.id);
}

TEST_F(Together, ReadWhenOneLosesHisConnection) {
    Meet();
    Begin();
    const auto phrases = [&] {
        std::vector<int32_t> phrases;
        for (const D2D_SyncFrameAction& frame : anna.Frames()) {
            for (const D2D_PlayerActionsVO& action : frame.actions)
                if (action.session_id == ben.id) phrases.push_back(action.cmds.args.back());
        }
        return phrases;
    };
    const auto wait = [&](Guest& there) {
        for (int second = 0; second < 6; ++second) {
            Pass(1s);
            for (Guest* guest : {&anna, &there}) guest->Ask(ask::PVP_GET_RANK_INFO);
        }
    };
    const auto voice_of_ben = [&] { return anna.Told(answer::SYNC_VOICE_STATES_BATTLE).states.at(1).state; };
    ben.Ask(ask::CHANGE_VOICE_STATE_BATTLE, {.state = 1});
    EXPECT_EQ(voice_of_ben(), 1);
    ben.Part();
    wait(anna);
    EXPECT_THAT(phrases(), ElementsAre(17));
    EXPECT_EQ(voice_of_ben(), 0);
    ben.Reconnect();
    wait(ben);
    EXPECT_THAT(phrases(), ElementsAre(17, 18));
    EXPECT_EQ(voice_of_ben(), 1);
}

// Back from a restart, he stands in the room again.
TEST_F(Together, FindTheirRoomAgain) {
    Meet();
    ben.Reconnect();
    ben.Listen();
    ben.Ask(ask::IS_NEED_RECONNECT_BATTLE);
    EXPECT_THAT(ben.Listen(), ElementsAre(answer::DO_NOT_NEED_RECONNCET_BATTLE.id, answer::ROOM_INFO.id));
    anna.Ask(ask::START_BATTLE);
    ben.Reconnect();
    ben.Ask(ask::IS_NEED_RECONNECT_BATTLE);
    EXPECT_EQ(ben.Listen().back(), answer::START_BATTLE_INFO.id) << "also while others load";
}

// Of two who claim a duel, the word of the other side decides, or the server's own fight.
struct Duel : Together {
    void SetUp() override {
        MeetToDuel();
        anna.Ask(ask::PVP_START_BATTLE);
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
    }
    int64_t Silver(const Guest& guest) const { return players.Find(guest.id)->character.resources[0]; }
    // Whether he is told how it has ended.
    bool HasResult(Guest& guest) {
        guest.Listen();
        guest.Ask(ask::PVP_GET_BATTLE_RESULT);
        return std::ranges::count(guest.Listen(), answer::PVP_BATTLE_RESULT.id) > 0;
    }
    void Claim(Guest& guest, bool is_blue_win_team) {
        guest.Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = is_blue_win_team});
    }
};

TEST_F(Duel, IsWonWhenTheLoserAgrees) {
    const int64_t silver = Silver(anna);
    Claim(anna, true);
    EXPECT_FALSE(HasResult(anna)) << "Ben still fights";
    Claim(ben, true);
    EXPECT_TRUE(HasResult(anna));
    EXPECT_GT(Silver(anna), silver);
}

TEST_F(Duel, IsWonByNobodyWhenBothClaimItTooEarly) {
    const int64_t silver[] = {Silver(anna), Silver(ben)};
    Claim(anna, true);
    anna.Ask(ask::PVP_QUIT_ROOM);  // leaving early doesn't help
    Claim(ben, false);
    for (Guest* guest : {&anna, &ben}) {
        while (!HasResult(*guest)) std::this_thread::yield();
    }
    EXPECT_EQ(Silver(anna), silver[0]);
    EXPECT_EQ(Silver(ben), silver[1]);
}

TEST_F(Duel, IsLostByWhoLeavesIt) {
    EXPECT_FALSE(HasResult(anna)) << "she still fights";
    anna.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_TRUE(HasResult(anna));
    EXPECT_FALSE(anna.Told(answer::PVP_BATTLE_RESULT).is_blue_team_win);
}

TEST_F(Duel, IsWonWhenTheOtherOneHasGone) {
    const int64_t silver = Silver(anna);
    ben.Part();
    while (service.rooms.relay.Plays(ben.id)) {
        Pass(1s);
        anna.Ask(ask::FRAME_VERIFY);
    }
    Claim(anna, true);
    EXPECT_TRUE(HasResult(anna));
    EXPECT_GT(Silver(anna), silver);
}

TEST_F(Together, JoinNoRoomOfAnotherMode) {
    const int32_t room = Meet();
    Guest carl(service, players, "carl");
    carl.Ask(ask::PVP_JOIN_ROOM, {.room_id = room});
    EXPECT_EQ(static_cast<Refused>(carl.Told(answer::JOIN_ROOM_RETURN_ERROR).error_code),
              refused::NoSuchRoom);
    EXPECT_FALSE(service.rooms.Of(carl.id));
}

// The rarest of his team, whatever the levels are.
TEST_F(Together, SeatsShowTheSameHeroAsTheHall) {
    constexpr int32_t blue = 603600, orange = 601900, visiting_card = 3;
    players.Change(anna.id, [&](Player& player) {
        player.heroes.gve_card_package = {};
        player.heroes.gve_card_package[blue].level = 2;
        player.heroes.gve_card_package[orange].level = 1;
    });
    EXPECT_EQ(HeroOnShow(service.For(anna.id)), orange);
    EXPECT_EQ(WornWithCard(service.For(anna.id))[visiting_card].id, 400319);
}

// What his first device still sends has no effect, and it hears no more of him.
TEST_F(Together, PlayOnOneDevice) {
    Meet();
    Guest other(service, players, "ben");
    EXPECT_THAT(ben.Listen(), Contains(answer::KICK_ERROR.id));
    ben.Ask(ask::QUIT_ROOM);
    EXPECT_TRUE(service.rooms.Of(ben.id));
    anna.Ask(ask::PLAYER_READY);
    EXPECT_THAT(ben.Listen(), testing::IsEmpty());
    EXPECT_THAT(other.Listen(), ElementsAre(answer::ROOM_INFO.id));
}

// It may have signed in by itself, and be forgotten.
TEST_F(Together, PlayOnUntilTheyStartOnAnotherDevice) {
    Meet();
    Begin();
    ben.Listen();
    const int first = ben.TurnTo();
    ben.SignIn();
    const int second = ben.TurnTo(first);
    ben.Command({7, 1});
    Pass(1s);
    EXPECT_FALSE(service.rooms.IsLost(ben.id));
    EXPECT_EQ(anna.Frames().at(0).actions.size(), 1u);
    EXPECT_EQ(ben.Frames(), anna.Frames()) << "only one device gets them";
    EXPECT_THAT(ben.Listen(), testing::Not(Contains(answer::KICK_ERROR.id)));
    ben.TurnTo(second);
    ben.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
    EXPECT_THAT(ben.Listen(), Contains(answer::KICK_ERROR.id));
    EXPECT_TRUE(service.rooms.IsLost(ben.id)) << "until this device has loaded the battle, too";
}

// The first device had no connection while the other one signed in.
TEST_F(Together, AreOnlineWhereTheyPlayOn) {
    ben.Part();
    ben.TurnTo();
    ben.SignIn();
    EXPECT_FALSE(service.IsOnline(ben.id));
    const int second = ben.TurnTo();
    ben.Ask(ask::PING);
    EXPECT_TRUE(service.IsOnline(ben.id));
    ben.TurnTo(second);
    ben.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
    EXPECT_THAT(ben.Listen(), Contains(answer::KICK_ERROR.id));
}

// The first device had no connection when they started the other one, and comes back by itself: in the hall,
// or while the other one loads a battle, for which a client gives up its connection.
TEST_F(Together, PlayOnWhereTheyHaveStartedLast) {
    for (const bool is_loading : {false, true}) {
        SCOPED_TRACE(is_loading);
        Meet();
        ben.Part();
        Guest other(service, players, "ben");
        anna.Ask(ask::START_BATTLE);
        if (is_loading) other.Part();
        ben.Reconnect();
        ben.Listen();
        for (const int32_t request : {ask::PING.id, ask::OBTAIN_ROOM_INFO.id}) ben.AskById(request);
        EXPECT_EQ(ben.Listen().back(), answer::KICK_ERROR.id);
        other.Reconnect();
        for (Guest* guest : {&anna, &other}) guest->Ask(ask::READY_FINISH);
        const size_t known = anna.Frames().size();
        other.Command({7, 1});
        Pass(1s);
        EXPECT_EQ(anna.Frames(known).at(0).actions.size(), 1u);
        EXPECT_THAT(other.Listen(), testing::Not(Contains(answer::KICK_ERROR.id)));
        for (Guest* guest : {&anna, &other}) guest->Ask(ask::QUIT_ROOM);
        ben.ComeIn();
    }
}

// They had already signed in on the first device when they started the other one.
TEST_F(Together, PlayOnWhereTheyHaveSignedInFirstAndStartedLast) {
    ben.SignIn();
    Guest other(service, players, "ben");
    other.Part();
    ben.Start();
    ben.Listen();
    other.Reconnect();
    other.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_THAT(other.Listen(), Contains(answer::KICK_ERROR.id));
    EXPECT_THAT(ben.Listen(), testing::Not(Contains(answer::KICK_ERROR.id)));
}

// That the last client has ended is known late, as over KCP. A forgotten device keeps nobody's seat.
TEST_F(Together, KeepTheirSeatsWhileTheyStartAnew) {
    for (const bool is_another : {false, true}) {
        ben.ComeIn();
        Meet();
        const int last = ben.TurnTo();
        ben.SignIn();
        if (is_another) Pass(1s);  // in which he plays on
        service.Part(last);
        Wait(12);
        EXPECT_EQ(service.rooms.Of(ben.id) == nullptr, is_another);
        Wait(60);
        EXPECT_FALSE(service.rooms.Of(ben.id)) << "who only looks at the start screen";
    }
}

TEST_F(Together, StayWhileTheServerStandsStill) {
    Meet();
    service.Tick(now += 30s);
    EXPECT_TRUE(service.rooms.Of(ben.id));
    EXPECT_THAT(service.Online(), testing::UnorderedElementsAre(anna.id, ben.id));
    ben.Part();
    Pass(6s);
    EXPECT_THAT(service.Online(), ElementsAre(anna.id));
}

// His client had lost its connection on the way there, so it has signed in twice.
TEST_F(Together, CountAsThereOnceTheHallAsksForTheirBattle) {
    ben.Reconnect();
    ben.Ask(ask::LOGIN, {.token = players.PassFor(ben.id)});
    EXPECT_FALSE(service.IsOnline(ben.id));
    ben.Ask(ask::IS_NEED_RECONNECT_BATTLE);
    EXPECT_TRUE(service.IsOnline(ben.id));
    ben.Reconnect();
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_THAT(ben.Listen(), testing::Not(Contains(answer::KICK_ERROR.id)));
}

// The server has stood still while he came into the hall: his client is back on a new connection, which is
// heard before the rest of the lost one.
TEST_F(Together, PlayOnWhenTheirFirstRequestComesLate) {
    ben.Reconnect();
    ben.Ask(ask::LOGIN, {.token = players.PassFor(ben.id)});
    const int lost = ben.TurnTo();
    ben.Ask(ask::PING);
    ben.TurnTo(lost);
    ben.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
    EXPECT_THAT(ben.Listen(), testing::Not(Contains(answer::KICK_ERROR.id)));
}

// As after a lost connection, or from the map of the guild war.
TEST_F(Together, StayInTheBattleThatBeginsWhileTheyAskForTheirRoom) {
    Meet();
    anna.Ask(ask::START_BATTLE);
    ben.Listen();
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_THAT(ben.Listen(), ElementsAre(answer::START_BATTLE_INFO.id));
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::READY_FINISH);
    EXPECT_TRUE(service.rooms.relay.Plays(ben.id));
}

// All that was played is much, and others wait for their frames meanwhile.
TEST_F(Together, HearTheirBattleOnceMoreButNotAllTheTime) {
    Meet();
    Begin();
    const auto heard = [&](int times) {
        anna.Listen();
        for (int i = 0; i < times; ++i) {
            anna.Ask(ask::READY_FINISH);
            anna.Ask(ask::BATTLE_FRAME_SUPPLEMENT);
        }
        const std::vector<int32_t> told = anna.Listen();
        return std::ranges::count(told, answer::READY_FINISH.id) +
               std::ranges::count(told, answer::BATTLE_FRAME_SUPPLEMENT.id);
    };
    EXPECT_EQ(heard(1), 2);
    EXPECT_EQ(heard(100), 3);
    Pass(6s);
    EXPECT_EQ(heard(100), 1);
}

}  // namespace
}  // namespace game
