#include "tools/local_server/pvp/matching.h"

#include <functional>
#include <gmock/gmock.h>
#include <limits>
#include <memory>
#include <set>
#include <string>
#include <thread>
#include <tuple>
#include <vector>

#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "config/constants/game_mode.h"
#include "config/constants/resources.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "net/messages/honours.h"
#include "net/messages/presence.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "tests/support/allocations.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pvp/duel_fight.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/pvp/team_run.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;
using std::chrono_literals::operator""ms;
using std::chrono_literals::operator""s;
using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using testing::Not;

struct MatchingTest : Together {
    static bool IsSearching(const Guest& guest) { return guest.Told(answer::PVP_UPDATE_ROOM_INFO).is_match; }
    static bool IsFound(Guest& guest) {
        return std::ranges::count(guest.Listen(), answer::PVP_MATCH_SUCCESS.id) > 0;
    }
    S2C_PVPRankLevelInfo Rank(const Guest& guest) {
        return RankOf(service.For(guest.id), GameMode::pvp_1v1_rank);
    }
};

// From the search to the stars, and back into their own rooms.
TEST_F(MatchingTest, TwoWhoSearchMeetAndFightForAStar) {
    Search(anna);
    EXPECT_TRUE(IsSearching(anna));
    Search(ben);
    Pass(300ms);
    const S2C_MatchSuccess match = ben.Told(answer::PVP_MATCH_SUCCESS);
    ASSERT_EQ(match.players.size(), 2u);
    EXPECT_TRUE(match.is_rank);
    EXPECT_EQ(match.players[0].session_id, anna.id);
    EXPECT_NE(match.players[0].is_blue_team, match.players[1].is_blue_team);
    Confirm(anna);
    EXPECT_THAT(ben.Told(answer::PVP_CONFIRMED_PLAYERS).session_ids, ElementsAre(anna.id));
    Confirm(ben);
    for (Guest* guest : {&anna, &ben}) {
        EXPECT_EQ(guest->Told(answer::PVP_START_BATTLE_INFO).mode,
                  static_cast<int32_t>(GameMode::pvp_1v1_rank));
        guest->Reconnect();
        guest->Ask(ask::PVP_READY_FINISH);
    }
    const auto duel = ben.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    EXPECT_THAT(duel.sites, ElementsAre(anna.id, ben.id));
    EXPECT_TRUE(duel.is_rank);
    for (const S2C_PVPReadyFinishPlayerState& player : duel.players) {
        constexpr int32_t frame = 5;
        EXPECT_TRUE(player.ornament_map.Has(frame)) << "they look as when they met";
        EXPECT_GT(player.pet.pet_id, 0) << "and bring their pets";
    }

    const int32_t stars[] = {Rank(anna).rank_star, Rank(ben).rank_star};
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = true});
    for (Guest* guest : {&anna, &ben, &anna, &ben}) guest->Ask(ask::PVP_GET_BATTLE_RESULT);
    EXPECT_EQ(Rank(anna).rank_star, stars[0] + 1) << "once";
    EXPECT_EQ(Rank(ben).rank_star, stars[1]) << "beginners lose none";
    EXPECT_EQ(anna.Told(answer::PVP_BATTLE_RESULT).rank_level_info.rank_star, stars[0] + 1);

    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::OBTAIN_ROOM_INFO);
    for (const Guest* guest : {&anna, &ben}) {
        const S2C_PVPRoomInfo room = guest->Told(answer::PVP_UPDATE_ROOM_INFO);
        EXPECT_THAT(room.sites, ElementsAre(guest->id));
        EXPECT_FALSE(room.is_match);
        EXPECT_EQ(service.rooms.Of(guest->id)->id, room.room_id);
    }
}

// The result of angels and demons has no page for the rank.
TEST_F(MatchingTest, WhatARankBringsIsListedInEachEvent) {
    constexpr int32_t prize = 200, star = 300;  // silver
    for (const auto& [event, listed] : {std::pair(0, prize), std::pair(4, prize + star)}) {
        SCOPED_TRACE(event);
        service.seed = 7 + event;
        for (Guest* guest : {&anna, &ben}) Search(*guest);
        Wait(1);
        for (Guest* guest : {&anna, &ben}) Confirm(*guest);
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = true});
        for (int i = 0; i < 2; ++i) {
            anna.Listen();
            anna.Ask(ask::PVP_GET_BATTLE_RESULT);
            EXPECT_THAT(anna.Listen(),
                        IsSupersetOf({answer::UPDATE_USER_DATA.id, answer::PVP_GET_RANK_INFO.id}))
                << "also if she asks again";
        }
        const S2C_UserReward reward = anna.Told(answer::PVP_BATTLE_RESULT).users_reward.at(0);
        EXPECT_THAT(reward.resources,
                    Contains(S2C_UserResourcesVO{.type = Resource::silver, .count = listed}));
        EXPECT_EQ(reward.rank_point_resource.empty(), listed > prize);
    }
}

TEST_F(MatchingTest, WhoFindsNobodyFightsARobotWithAFace) {
    Search(anna);
    Wait(9);
    EXPECT_FALSE(IsFound(anna));
    Wait(2);
    const S2C_MatchSuccess match = anna.Told(answer::PVP_MATCH_SUCCESS);
    ASSERT_EQ(match.players.size(), 2u);
    EXPECT_LT(match.players[1].session_id, 0) << "clients let it think for a while";
    EXPECT_NE(match.players[1].name, "");
    Confirm(anna);
    anna.Ask(ask::PVP_READY_FINISH);
    const auto duel = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    EXPECT_EQ(duel.players.at(1).name, match.players[1].name);
    EXPECT_EQ(duel.players.at(1).robot_level, 1);

    Wait(9);
    const std::vector<D2D_SyncFrameAction> frames = anna.Frames();
    EXPECT_TRUE(std::ranges::any_of(frames, [&](const D2D_SyncFrameAction& frame) {
        return std::ranges::count(frame.actions, duel.sites[1], &D2D_PlayerActionsVO::session_id) > 0;
    })) << "it says how it likes that";
}

// Whoever reads a call knows whether he is meant.
TEST_F(MatchingTest, TeamsTellWhoCanBeAPartner) {
    anna.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_nvn)});
    Ladder own = LadderOf(service.For(anna.id), 0);
    for (const auto& [rank, least, best] : {std::tuple(0, 0, 3), std::tuple(5, 2, 7)}) {
        own.rank.rank_level = rank;
        service.For(anna.id).players.Change(anna.id, ladders[0],
                                            [&](Ladder& ladder, Player&) { ladder = own; });
        ben.Ask(ask::GET_ROOM_STATE, {.room_id_list = {service.rooms.Of(anna.id)->id}});
        const S2C_RoomStateInfo state = ben.Told(answer::GET_ROOM_STATE).infos.at(0);
        EXPECT_EQ(state.rank_level_lower_limit, least);
        EXPECT_EQ(state.rank_level_upper_limit, best);
    }
}

// Who goes on looking, and who doesn't.
TEST_F(MatchingTest, MatchesThatComeToNothing) {
    const struct {
        const char* what;
        std::function<void()> happens;
        bool anna_goes_on, ben_goes_on;
    } cases[] = {
        {"one confirms and the other doesn't",
         [&] {
             Confirm(anna);
             Wait(16);
         },
         true, false},
        {"nobody does", [&] { Wait(16); }, false, false},
        {"one gives up", [&] { ben.Ask(ask::PVP_CANCEL_MATCHING); }, true, false},
        {"one says no", [&] { ben.AskById(ask::PVP_MATCHING_CONFIRM, C2S_MatchingConfirm()); }, true, false},
        {"one changes the arena",
         [&] {
             ben.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_fair)});
             Pass(33ms);
         },
         true, false},
        {"one fights alone",
         [&] {
             ben.Ask(ask::OWN_BATTLE, {.bool_value = true});
             Pass(33ms);
             ben.Ask(ask::OWN_BATTLE, {.bool_value = false});
         },
         true, false},
        {"one loses his connection",
         [&] {
             ben.Part();
             for (int i = 0; i < 6; ++i) {
                 Pass(1s);
                 anna.AskById(ask::PING);
             }
             ben.Reconnect();
             ben.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_1v1_rank)});
         },
         true, false},
    };
    for (const auto& match : cases) {
        SCOPED_TRACE(match.what);
        Search(anna);
        Search(ben);
        Pass(300ms);
        ASSERT_TRUE(IsFound(anna));
        match.happens();
        EXPECT_THAT(anna.Listen(), Contains(answer::PVP_CONFIRM_FAILED.id));
        EXPECT_EQ(IsSearching(anna), match.anna_goes_on);
        EXPECT_EQ(IsSearching(ben), match.ben_goes_on);
        EXPECT_THAT(anna.Listen(), Not(Contains(answer::PVP_START_BATTLE_INFO.id)));
        for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_QUIT_ROOM);
        Pass(300ms);
        anna.Listen();
    }
}

// Before they are found, on the way into the battle, and in it.
TEST_F(MatchingTest, TheOtherOneFightsOnWhenSomebodyLeaves) {
    Search(anna);
    Search(ben);
    ben.Ask(ask::PVP_QUIT_ROOM);
    Wait(1);
    EXPECT_FALSE(IsFound(anna));
    EXPECT_TRUE(IsSearching(anna));

    Search(ben);
    Wait(1);
    for (Guest* guest : {&anna, &ben}) Confirm(*guest);
    anna.Ask(ask::PVP_READY_FINISH);
    ben.Ask(ask::PVP_QUIT_ROOM);
    const auto duel = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    EXPECT_GT(duel.players.at(1).robot_level, 0) << "a robot takes his place";
    anna.Ask(ask::OBTAIN_ROOM_INFO);

    for (Guest* guest : {&anna, &ben}) Search(*guest);
    Wait(1);
    for (Guest* guest : {&anna, &ben}) Confirm(*guest);
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
    ben.Ask(ask::PVP_QUIT_ROOM);
    anna.Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = true});
    anna.Ask(ask::PVP_GET_BATTLE_RESULT);
    EXPECT_TRUE(anna.Told(answer::PVP_BATTLE_RESULT).is_blue_team_win);
}

// Else friends could climb by giving up to each other.
TEST_F(MatchingTest, NobodyClimbsWhenADuelEndsBeforeACrystalCanFall) {
    service.rooms.wants_time = true;
    enum Way { reports, leaves, leaves_and_searches, plays_something_else };
    const struct {
        const char* what;
        int first, last;  // seconds until one of them has ended it, and the other one
        Way bens_way;
        int climbed;
    } cases[] = {
        {"at once", 0, 0, reports, 0},
        {"too short", 40, 40, reports, 0},
        {"as soon as a crystal can fall", 53, 53, reports, 1},
        {"one waits until it can", 10, 70, reports, 0},
        {"one only leaves", 20, 20, leaves_and_searches, 0},
        {"one leaves late", 70, 70, leaves_and_searches, 1},
        {"one leaves, and the other one waits", 20, 70, leaves, 0},
        {"one has something better to do", 70, 70, plays_something_else, 1},
    };
    for (const auto& duel : cases) {
        for (Guest* first : {&anna, &ben}) {
            SCOPED_TRACE(duel.what);
            players.Change([&](Changes& all) {
                for (const Guest* guest : {&anna, &ben}) {
                    all.Of(guest->id, ladders[0]) = {.rank = {.rank_level = 3, .rank_star = 2},
                                                     .season = PresentSeason(service.tables)};
                }
            });
            for (Guest* guest : {&anna, &ben}) Search(*guest);
            Wait(1);
            for (Guest* guest : {&anna, &ben}) Confirm(*guest);
            for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
            const auto play = [&](int seconds) {
                for (; seconds > 0; --seconds) {
                    Wait(1);
                    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::FRAME_VERIFY);
                }
            };
            const auto end = [&](Guest& guest) {
                if (&guest == &anna || duel.bens_way == reports)
                    return guest.Ask(
                        ask::PVP_BATTLE_RESULT,
                        {.is_blue_win_team = true, .honor_statistics = {.wave = 4}, .end_frame = 900});
                if (duel.bens_way == plays_something_else)
                    return ben.Ask(ask::CREATOR_ROOM, {.level = four_seats});
                ben.Ask(ask::PVP_QUIT_ROOM);
                if (duel.bens_way == leaves_and_searches) Search(ben);
            };
            play(duel.first);
            end(*first);
            play(duel.last - duel.first);
            end(first == &anna ? ben : anna);
            for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_GET_BATTLE_RESULT);
            EXPECT_EQ(Rank(anna).rank_star, 2 + duel.climbed);
            EXPECT_EQ(Rank(ben).rank_star, 2 - duel.climbed);
            const auto result = anna.Told(answer::PVP_BATTLE_RESULT);
            EXPECT_TRUE(result.is_blue_team_win) << "she has won anyway";
            EXPECT_EQ(result.users_reward.at(0).resources.empty(), duel.climbed == 0);
            const auto log = anna.Ask(ask::BATTLE_RECORDS, answer::BATTLE_RECORDS, {.session_id = anna.id});
            EXPECT_EQ(log.records.at(0).result, 0) << "and finds a victory among her battles";
            EXPECT_EQ(log.records[0].wave_index, 4);
            EXPECT_EQ(log.records[0].use_time, 30'000) << "though she may have told of it later";
        }
    }
}

// He says nothing, and begins again later.
TEST_F(MatchingTest, WhoLeavesADuelHasLostItOnce) {
    players.Change(ben.id, ladders[0], [season = PresentSeason(service.tables)](Ladder& ladder, Player&) {
        ladder.rank = {.rank_level = 3, .rank_star = 3};
        ladder.season = season;
    });
    players.Change(anna.id, ladders[0], [](Ladder& ladder, Player&) { ladder.rank.rank_level = 3; });
    for (Guest* guest : {&anna, &ben}) Search(*guest);
    Wait(1);
    for (Guest* guest : {&anna, &ben}) Confirm(*guest);
    for (Guest* guest : {&anna, &ben}) guest->Ask(ask::PVP_READY_FINISH);
    ben.Ask(ask::PVP_QUIT_ROOM);
    for (int i = 0; i < 2; ++i) {
        Search(ben);
        EXPECT_EQ(Rank(ben).rank_star, 2);
        const auto log = ben.Ask(ask::BATTLE_RECORDS, answer::BATTLE_RECORDS, {.session_id = ben.id});
        ASSERT_EQ(log.records.size(), 1u);
        EXPECT_EQ(log.records[0].result, 1) << "he finds the defeat among his battles";
    }
}

// Nothing would count for whose run is over.
TEST_F(MatchingTest, FriendsStopWhenARunIsOver) {
    anna.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_nvn)});
    ben.Ask(ask::PVP_JOIN_ROOM, {.room_id = anna.Told(answer::PVP_UPDATE_ROOM_INFO).room_id});
    ben.Ask(ask::PVP_PLAYER_READY, {.is_ready = true});
    for (const auto& [guest, reason] : {std::pair(&ben, 2133), std::pair(&anna, 2131)}) {
        players.Change([&, loser = guest->id](Changes& all) {
            for (int defeat = 0; defeat < 3; ++defeat) CountForRun(service.For(loser), all, false);
        });
        anna.Ask(ask::PVP_START_MATCHING);
        EXPECT_EQ(anna.Told(answer::PVP_START_BATTLE_INFO_ERROR).error_code, reason);
        EXPECT_FALSE(IsSearching(anna));
    }
}

// Two friends against two who have come alone, and all are back where they were.
TEST_F(MatchingTest, TeamsMeet) {
    Guest carl(service, players, "carl"), dora(service, players, "dora");
    anna.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_nvn)});
    const int32_t room = anna.Told(answer::PVP_UPDATE_ROOM_INFO).room_id;
    ben.Ask(ask::PVP_JOIN_ROOM, {.room_id = room});
    anna.Ask(ask::PVP_START_MATCHING);
    EXPECT_FALSE(IsSearching(anna)) << "Ben isn't ready";
    ben.Ask(ask::PVP_PLAYER_READY, {.is_ready = true});
    Search(carl, GameMode::pvp_nvn);
    anna.Ask(ask::PVP_START_MATCHING);
    Search(dora, GameMode::pvp_nvn);
    Pass(300ms);
    Guest* const all[] = {&anna, &ben, &carl, &dora};
    for (Guest* guest : all) Confirm(*guest);
    for (Guest* guest : all) guest->Ask(ask::PVP_READY_FINISH);
    const auto duel = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    ASSERT_EQ(duel.players.size(), 4u);
    const auto side = [&](const Guest& guest) {
        return std::ranges::find(duel.players, guest.id, &S2C_PVPReadyFinishPlayerState::session_id)
            ->is_blue_team;
    };
    EXPECT_EQ(side(anna), side(ben));
    EXPECT_EQ(side(carl), side(dora));
    EXPECT_NE(side(anna), side(carl));
    const std::string battle = std::to_string(service.rooms.Of(anna.id)->id);
    for (const Guest* guest : all) {
        EXPECT_EQ(service.rooms.MayHear(guest->id, battle + "_blue"), side(*guest));
        EXPECT_EQ(service.rooms.MayHear(guest->id, battle + "_red"), !side(*guest));
    }

    for (Guest* guest : all) guest->Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = side(anna)});
    ben.Ask(ask::OBTAIN_ROOM_INFO);
    const S2C_PVPRoomInfo first = ben.Told(answer::PVP_UPDATE_ROOM_INFO);
    EXPECT_THAT(first.sites, ElementsAre(anna.id, ben.id)) << "though she still reads the result";
    anna.Ask(ask::PVP_PLAYER_READY, {.is_ready = true});
    ben.Ask(ask::PVP_START_MATCHING);
    EXPECT_FALSE(IsSearching(ben));
    anna.Ask(ask::PVP_GET_BATTLE_RESULT);
    EXPECT_EQ(anna.Told(answer::PVP_BATTLE_RESULT).is_blue_team_win, side(anna));
    for (Guest* guest : {&carl, &anna, &dora}) guest->Ask(ask::OBTAIN_ROOM_INFO);
    EXPECT_EQ(anna.Told(answer::PVP_UPDATE_ROOM_INFO).room_id, room);
    EXPECT_THAT(ben.Told(answer::PVP_UPDATE_ROOM_INFO).sites, ElementsAre(anna.id, ben.id));
    EXPECT_THAT(dora.Told(answer::PVP_UPDATE_ROOM_INFO).sites, ElementsAre(dora.id, 0));
    EXPECT_EQ(service.rooms.Of(ben.id)->leader, anna.id) << "though Ben was back first";
    EXPECT_FALSE(service.rooms.Of(ben.id)->Find(ben.id)->is_ready);
}

TEST_F(MatchingTest, FriendsDuelWithoutASearch) {
    anna.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(GameMode::pvp_1v1_friend)});
    const S2C_PVPRoomInfo room = anna.Told(answer::PVP_UPDATE_ROOM_INFO);
    EXPECT_TRUE(room.friend_room);
    anna.Ask(ask::PVP_START_BATTLE);
    anna.Ask(ask::PVP_START_MATCHING);
    Wait(30);
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::PVP_START_BATTLE_INFO.id))) << "alone";
    EXPECT_EQ(anna.Told(answer::PVP_UPDATE_ROOM_INFO).player_state_list.size(), 1u) << "nobody comes unasked";
    ben.Ask(ask::PVP_JOIN_ROOM, {.room_id = room.room_id});
    EXPECT_EQ(WhyNot(ben, answer::JOIN_ROOM_RETURN_ERROR), refused::NoSuchRoom) << "nor a stranger";
    anna.Ask(ask::PVP_INVITE_FRIEND_JOINROOM, {.pvp_room_id = room.room_id, .friend_session_id = ben.id});
    ben.Ask(ask::PVP_JOIN_ROOM, {.room_id = room.room_id});
    ben.Ask(ask::PVP_PLAYER_READY, {.is_ready = true});
    ben.Ask(ask::PVP_START_BATTLE);
    EXPECT_THAT(anna.Listen(), Not(Contains(answer::PVP_START_BATTLE_INFO.id))) << "he doesn't lead it";
    anna.Ask(ask::PVP_START_BATTLE);
    for (Guest* guest : {&anna, &ben}) {
        guest->Ask(ask::PVP_READY_FINISH);
        guest->Ask(ask::PVP_BATTLE_RESULT);
        guest->Ask(ask::OBTAIN_ROOM_INFO);
    }
    EXPECT_EQ(ben.Told(answer::PVP_UPDATE_ROOM_INFO).room_id, room.room_id);
    EXPECT_THAT(ben.Told(answer::PVP_UPDATE_ROOM_INFO).sites, ElementsAre(anna.id, ben.id));

    Guest carl(service, players, "carl");
    ben.Ask(ask::PVP_QUIT_ROOM);
    anna.Ask(ask::PVP_INVITE_FRIEND_JOINROOM, {.pvp_room_id = room.room_id, .friend_session_id = carl.id});
    carl.Ask(ask::PVP_JOIN_ROOM, {.room_id = room.room_id});
    EXPECT_THAT(anna.Told(answer::PVP_UPDATE_ROOM_INFO).sites, ElementsAre(anna.id, carl.id));
    carl.Ask(ask::PVP_QUIT_ROOM);
    const auto log = carl.Ask(ask::BATTLE_RECORDS, answer::BATTLE_RECORDS, {.session_id = carl.id});
    EXPECT_EQ(log.records.size(), 0u) << "who comes later hasn't lost their duel";
}

// All at once, of all ranks; an odd one out gets a robot.
TEST_F(MatchingTest, TwoHundredGuestsAllFight) {
    constexpr int32_t count = 200;
    std::vector<std::unique_ptr<Guest>> guests;
    for (int32_t i = 0; i < count; ++i) {
        guests.push_back(std::make_unique<Guest>(service, players, "guest" + std::to_string(i)));
        players.Change(guests.back()->id, ladders[0],
                       [i](Ladder& ladder, Player&) { ladder.rank = {.rank_level = i % 8, .rank_star = 1}; });
        Search(*guests.back());
    }
    std::set<int32_t> fighting;
    for (int second = 0; second < 30 && fighting.size() < count; ++second) {
        Pass(1s);
        for (const auto& guest : guests) {
            guest->AskById(ask::PING);
            const std::vector<int32_t> told = guest->Listen();
            if (std::ranges::count(told, answer::PVP_MATCH_SUCCESS.id) > 0) Confirm(*guest);
            if (std::ranges::count(told, answer::PVP_START_BATTLE_INFO.id) == 0) continue;
            guest->Ask(ask::PVP_READY_FINISH);
            fighting.insert(guest->id);
        }
    }
    EXPECT_EQ(fighting.size(), static_cast<size_t>(count));
    for (const auto& guest : guests) EXPECT_TRUE(service.rooms.relay.Plays(guest->id)) << guest->id;
}

// Duels for a rank of which somebody doesn't tell the truth.
struct DisputedDuel : MatchingTest {
    void Begin(GameMode mode = GameMode::pvp_1v1_rank) {
        const int32_t season = PresentSeason(service.tables);
        for (Guest* guest : duellists) {
            players.Change(guest->id, ladders[ArenaOf(mode)], [season](Ladder& ladder, Player&) {
                ladder = {.rank = {.rank_level = 3, .rank_star = 2}, .season = season};
            });
            Search(*guest, mode);
        }
        Wait(duellists.size() > 1 ? 1 : 11);  // a robot comes to who is alone
        for (Guest* guest : duellists) Confirm(*guest);
        for (Guest* guest : duellists) guest->Ask(ask::PVP_READY_FINISH);
    }
    // The winner buys whom he can get, and the other one does nothing, until his crystal has fallen.
    void LetWin(Guest& winner) {
        const auto duel = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
        for (int32_t second = 0; second < 210; ++second) {
            winner.Command(command::refresh_hero_shop(false, false).args);
            for (const int32_t hero : duel.season_heroes) winner.Command(command::buy_hero_shop(hero).args);
            for (int32_t pad = 1; pad <= 23; ++pad)
                winner.Command(command::shangzhen_from_backpack(0, pad).args);
            Pass(1s);
            for (Guest* guest : duellists) guest->Ask(ask::FRAME_VERIFY);
        }
    }
    static void Claim(Guest& guest, bool is_blue) {
        guest.Ask(ask::PVP_BATTLE_RESULT, {.is_blue_win_team = is_blue});
    }
    // The server may still fight.
    S2C_PVPBattleResult ResultOf(Guest& guest) {
        guest.Listen();
        for (std::vector<int32_t> told; std::ranges::count(told, answer::PVP_BATTLE_RESULT.id) == 0;) {
            std::this_thread::yield();
            Pass(33ms);
            guest.Ask(ask::PVP_GET_BATTLE_RESULT);
            told = guest.Listen();
        }
        return guest.Told(answer::PVP_BATTLE_RESULT);
    }

    std::vector<Guest*> duellists = {&anna, &ben};
};

TEST_F(DisputedDuel, WhoClaimsAVictoryOfSomebodyElseHasLost) {
    for (const GameMode mode : {GameMode::pvp_1v1_rank, GameMode::pvp_fair}) {
        for (Guest* winner : {&anna, &ben}) {
            SCOPED_TRACE(static_cast<int32_t>(mode));
            Begin(mode);
            LetWin(*winner);
            Claim(ben, false);
            Claim(anna, true);
            for (Guest* guest : {&anna, &ben}) {
                EXPECT_EQ(ResultOf(*guest).is_blue_team_win, winner == &anna);
                EXPECT_EQ(RankOf(service.For(guest->id), mode).rank_star, guest == winner ? 3 : 1);
            }
        }
    }
}

// Only their looks are left, and what all of them together give the crystal.
TEST_F(DisputedDuel, HeroesAreAsNewInTheFairArena) {
    constexpr int32_t hero = 602900, skin = 602901;
    players.Change(anna.id, [&](Player& player) {
        player.heroes.gve_card_package[hero].level = 30;
        player.heroes.gve_card_package[hero].quality = 3;
        player.heroes.gve_card_package[hero].wear_skin_id = skin;
    });
    for (const GameMode mode : {GameMode::pvp_1v1_rank, GameMode::pvp_fair}) {
        Begin(mode);
        const auto duel = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
        const auto own = std::ranges::find(duel.players, anna.id, &S2C_PVPReadyFinishPlayerState::session_id);
        ASSERT_NE(own, duel.players.end());
        const S2C_BattleHeroInfo& info = own->gve_hero_list.At(hero);
        const bool is_fair = mode == GameMode::pvp_fair;
        EXPECT_EQ(info.id, skin);
        EXPECT_EQ(info.level, is_fair ? 0 : 30);
        EXPECT_EQ(info.quality, is_fair ? 0 : 3);
        EXPECT_EQ(own->total_quality, 3);
    }
}

TEST_F(DisputedDuel, TeamsAreNotBelievedEither) {
    Guest carl(service, players, "carl"), dora(service, players, "dora");
    duellists = {&anna, &ben, &carl, &dora};
    Begin(GameMode::pvp_nvn);
    LetWin(anna);
    const auto duel = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    const auto is_blue = [&](const Guest& guest) {
        return std::ranges::find(duel.players, guest.id, &S2C_PVPReadyFinishPlayerState::session_id)
            ->is_blue_team;
    };
    for (Guest* guest : duellists) Claim(*guest, is_blue(*guest));
    for (Guest* guest : duellists) {
        EXPECT_EQ(ResultOf(*guest).is_blue_team_win, is_blue(anna));
        const S2C_PVP2V2Info run = guest->Ask(ask::PVP_2V2_INFO, answer::PVP_2V2_INFO);
        EXPECT_EQ(run.win_times, is_blue(*guest) == is_blue(anna) ? 1 : 0);
    }
}

// He stays in the battle without a word, and the winner looks for the next one.
TEST_F(DisputedDuel, NobodyKeepsTheWinnerWaiting) {
    Begin();
    LetWin(anna);
    Claim(anna, true);
    Search(anna);
    while (Rank(anna).rank_star == 2) {
        std::this_thread::yield();
        Wait(1);
        ben.Ask(ask::FRAME_VERIFY);
    }
    EXPECT_EQ(Rank(anna).rank_star, 3);
    EXPECT_TRUE(service.rooms.relay.Plays(ben.id));
}

// He may come back, and win it.
TEST_F(DisputedDuel, IsNotWonByAWordWhileTheOtherOneHasNoConnection) {
    constexpr int32_t a_while = 70;  // seconds
    for (const bool comes_back : {true, false}) {
        SCOPED_TRACE(comes_back);
        Begin();
        ben.Part();
        for (int32_t second = 0; second < a_while; ++second) {
            Pass(1s);
            anna.Ask(ask::FRAME_VERIFY);
        }
        Claim(anna, true);
        if (comes_back) {
            ben.Reconnect();
            LetWin(ben);
            Claim(ben, false);
        }
        EXPECT_EQ(ResultOf(anna).rank_level_info.rank_star, comes_back ? 1 : 2);
        if (!comes_back) ben.Reconnect();
        EXPECT_EQ(ResultOf(ben).rank_level_info.rank_star, comes_back ? 3 : 2);
    }
}

TEST_F(DisputedDuel, IsWonAlsoWhenTheOtherOneStaysAway) {
    Begin();
    ben.Part();
    duellists = {&anna};
    LetWin(anna);
    Claim(anna, true);
    EXPECT_TRUE(ResultOf(anna).is_blue_team_win);
    EXPECT_EQ(Rank(anna).rank_star, 3);
    Pass(70s);
    ben.Reconnect();
    EXPECT_TRUE(service.rooms.relay.Plays(ben.id)) << "he still sees how it has ended";
    Claim(ben, true);
    EXPECT_TRUE(ResultOf(ben).is_blue_team_win);
    EXPECT_EQ(Rank(ben).rank_star, 1);
}

// Robots don't contradict, so the server fights these duels again.
struct DuelWithRobot : DisputedDuel {
    DuelWithRobot() { duellists = {&anna}; }
};

TEST_F(DuelWithRobot, IsWonByWhoHasWonIt) {
    Begin();
    const auto duel = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    LetWin(anna);
    Claim(anna, true);
    EXPECT_EQ(Rank(anna).rank_star, 2) << "not yet";
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(ResultOf(anna).is_blue_team_win);
        EXPECT_EQ(Rank(anna).rank_star, 3);
    }
    // The next one is better.
    Search(anna);
    Wait(11);
    Confirm(anna);
    anna.Ask(ask::PVP_READY_FINISH);
    const auto next = anna.ToldPacked<S2C_PVPReadyFinishData>(answer::PVP_READY_FINISH);
    EXPECT_EQ(next.players.at(1).robot_level, duel.players.at(1).robot_level + 1);
    EXPECT_NE(next.players.at(1).name, duel.players.at(1).name);
}

TEST_F(DuelWithRobot, IsLostByWhoEndsIt) {
    Begin();
    Pass(1s);
    Claim(anna, true);
    EXPECT_FALSE(ResultOf(anna).is_blue_team_win);
    EXPECT_EQ(Rank(anna).rank_star, 1);
}

// The next server goes on with it, and nobody has to ask.
TEST_F(DuelWithRobot, IsPaidOnceThoughTheServerEnds) {
    Begin();
    LetWin(anna);
    Claim(anna, true);
    for (int32_t server = 0; server < 2; ++server) {
        GameService next(players);
        next.tables = ServerTables(SampleContent());
        next.content = service.content;
        auto time = next.Now();
        next.Tick(time);
        for (int32_t tick = 0; Rank(anna).rank_star == 2; ++tick) {
            std::this_thread::sleep_for(1ms);
            next.Tick(time += 33ms);
        }
        EXPECT_EQ(Rank(anna).rank_star, 3);
    }
    EXPECT_TRUE(ResultOf(anna).is_blue_team_win) << "the first one is back";
    EXPECT_EQ(Rank(anna).rank_star, 3);
}

// It finds out one after the other that one claim is true, and one isn't.
TEST_F(DisputedDuel, IsWonThoughTheServerEnds) {
    Begin();
    LetWin(anna);
    Claim(anna, true);
    Claim(ben, false);
    GameService next(players);
    next.tables = ServerTables(SampleContent());
    next.content = service.content;
    auto time = next.Now();
    while (Rank(anna).rank_star == 2) {
        std::this_thread::sleep_for(1ms);
        next.Tick(time += 33ms);
    }
    for (int32_t tick = 0; tick < 10; ++tick) next.Tick(time += 33ms);
    EXPECT_EQ(Rank(anna).rank_star, 3);
    EXPECT_EQ(Rank(ben).rank_star, 2);
}

// However many have to be fought again, and however often.
TEST_F(DisputedDuel, TakesNoMemoryOnceItIsFoughtAgain) {
    Begin();
    Pass(1s);
    const auto duel = service.rooms.Of(anna.id)->players.Get<S2C_PVPReadyFinishData>();
    const S2C_FrameSupplement played = service.rooms.relay.PlayedSince(anna.id, 0);
    const auto fight = [&](size_t count) {
        std::vector<std::unique_ptr<DuelFight>> fights;
        for (size_t i = 0; i < count; ++i)
            fights.push_back(std::make_unique<DuelFight>(duel, played, service.content));
        for (const auto& one : fights) {
            while (one->Result() == DuelFight::Winner::Open) std::this_thread::yield();
        }
        fights.clear();
        Pass(33ms);
    };
    // What threads keep for others grows now and then; a table that a duel leaves behind has 13,000 bytes.
    constexpr size_t at_once = 5, of_each = 6500;
    size_t least = std::numeric_limits<size_t>::max();
    for (int round = 0; round < 8; ++round) {
        const size_t before = test::HeldMemory();
        fight(at_once);
        const size_t after = test::HeldMemory();
        least = std::min(least, after > before ? after - before : 0);
    }
    EXPECT_LT(least, at_once * of_each);
}

TEST_F(DisputedDuel, CountsForNobodyWhenItIsNotOver) {
    for (const bool is_blue_said : {true, false}) {
        SCOPED_TRACE(is_blue_said);
        Begin();
        Claim(anna, is_blue_said);
        Claim(ben, !is_blue_said);
        for (Guest* guest : {&anna, &ben}) {
            EXPECT_EQ(ResultOf(*guest).rank_level_info.rank_star, 2);
            EXPECT_EQ(Rank(*guest).rank_star, 2);
        }
    }
}

}  // namespace
}  // namespace game
