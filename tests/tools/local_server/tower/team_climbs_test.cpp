#include "tools/local_server/tower/team_climbs.h"

#include <algorithm>

#include "config/records/mode_campaigns.h"
#include "net/messages/account.h"
#include "net/messages/rooms.h"
#include "net/messages/tower.h"
#include "tests/tools/local_server/together.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct TowerOfTwo : Together {
    void BeginClimb() {
        anna.Ask(ask::TOWER_CREATE_TEAM_ROOM, {.archive_index = 1, .difficulty = 1});
        const int32_t room = anna.Told(answer::TOWER_CREATE_TEAM_ROOM).room_id;
        ben.Ask(ask::TOWER_JOIN_ROOM, {.int_value = room});
        ben.Ask(ask::PLAYER_READY, {.is_ready = true});
        anna.Ask(ask::TOWER_TEAM_START);
    }
    // Goes as far as the guard of the first chapter.
    int32_t MeetTheGuard(Guest& guest) { return Walk(guest, {111, 121, 131, 141, 151}); }
    int32_t Walk(Guest& guest, const std::vector<int32_t>& nodes) {
        const int32_t place = guest.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).archive_index;
        guest.Ask(ask::TOWER_TEAM_CHOOSE_START_BUFF,
                  {.buff_id = guest.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).tower_info.start_buffs.at(0),
                   .archive_index = place});
        guest.Ask(ask::TOWER_TEAM_STRATEGY_START, {.int_value = place});
        for (const int32_t node : nodes) {
            PassNode(guest);
            guest.Ask(ask::TOWER_TEAM_CHOOSE_PATH, {.path_id = node, .archive_index = place});
        }
        return place;
    }
    void PassNode(const Guest& guest) {
        players.Change(guest.id, team_climbs, [&](TeamClimbs& climbs, Player&) {
            for (TeamClimb& climb : climbs.all) {
                climb.record.climb.current_event.passed = true;
                ++climb.record.floors;
                climb.record.climb.recruit_label_to_times.Clear();
            }
        });
    }
    // Ben leads the room.
    void BeginBattle() {
        anna.Ask(ask::PLAYER_READY, {.is_ready = true});
        ben.Ask(ask::TOWER_2P_ROOM_START, {.int_value = 0});
        for (Guest* guest : {&anna, &ben}) {
            guest->Reconnect();
            guest->AskById(ask::TOWER_READY_FINISH);
        }
    }
    S2C_TowerBattleRewards End(Guest& guest, bool is_win) {
        const int32_t hp = guest.Told(answer::TOWER_READY_FINISH).players.at(0).hp;
        guest.Ask(ask::TOWER_START_CHALLENGE);
        guest.Ask(ask::TOWER_CHALLENGE_RESULT, {.battle_uid = guest.Told(answer::TOWER_START_CHALLENGE).value,
                                                .is_win = is_win,
                                                .hp = is_win ? hp - 3 : 0});
        return guest.Told(answer::TOWER_CHALLENGE_RESULT_2);
    }
    S2C_TowerBattleRewards Win(Guest& guest) { return End(guest, true); }
};

TEST_F(TowerOfTwo, BeginTogetherAndGoTheirOwnWays) {
    anna.Ask(ask::TOWER_CREATE_TEAM_ROOM, {.archive_index = 0, .difficulty = 3});
    EXPECT_EQ(anna.Told(answer::TOWER_CREATE_TEAM_ROOM_ERROR).error_code, 2022);
    anna.Ask(ask::TOWER_CREATE_TEAM_ROOM, {.archive_index = 1, .difficulty = 1});
    anna.Listen();
    anna.Ask(ask::TOWER_TEAM_START);
    EXPECT_EQ(anna.Listen(), std::vector<int32_t>{answer::TOWER_CREATE_TEAM_ROOM}) << "nobody begins alone";

    BeginClimb();
    EXPECT_EQ(service.rooms.Of(anna.id), nullptr);
    EXPECT_EQ(anna.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).archive_index, 1);
    EXPECT_EQ(ben.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).archive_index, 0);
    EXPECT_EQ(ben.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).teammate_id, anna.id);

    MeetTheGuard(anna);
    EXPECT_EQ(ben.Told(answer::TOWER_TEAMMATE_PROGRESS_SYNC).teammate_choose_id, 151);
    PassNode(anna);
    ben.Ask(ask::TOWER_TEAM_CONTINUE_ARCHIVE, {.int_value = 0});
    EXPECT_EQ(ben.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).teammate_progress,
              (S2C_TowerTeammateProgressSync{.teammate_chapter = 2, .teammate_chapter_level = 1}))
        << "behind the guard she is in the next chapter, where his map marks her";
    const S2C_TowerChallengeInfo home = ben.Ask(ask::TOWER_CHALLENGE_INFO, answer::TOWER_CHALLENGE_INFO);
    ASSERT_EQ(home.team_infos.size(), 1u);
    EXPECT_EQ(home.team_infos[0].teammate_name, "anna");
    EXPECT_FALSE(home.has_single_progress);
    EXPECT_EQ(home.difficulty_to_used_times.At(2), 1);

    anna.Ask(ask::TOWER_TEAM_DELEVE_ARCHIVE, {.int_value = 1});
    EXPECT_EQ(ben.Told(answer::TOWER_TEAMMATE_PROGRESS_SYNC), S2C_TowerTeammateProgressSync())
        << "his map marks her no longer";
    EXPECT_NE(
        ben.Ask(ask::TOWER_CHALLENGE_INFO, answer::TOWER_CHALLENGE_INFO).team_infos.at(0).teammate_state,
        home.team_infos[0].teammate_state);
    MeetTheGuard(ben);
    ben.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = 0});
    ben.Ask(ask::TOWER_INVITE_2P_ROOM, {.target_session_id = anna.id});
    anna.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.is_outer = true});
    EXPECT_EQ(ben.Told(answer::TOWER_JOIN_2P_ROOM).players.size(), 2u)
        << "he goes on, and whoever he invites helps him";
}

TEST_F(TowerOfTwo, LeaveTheShopAsItIs) {
    BeginNextSeason(service);
    anna.Ask(ask::TOWER_CHALLENGE_INFO);
    players.Change(anna.id, own_climb, [](TowerRecord& record, Player&) { record.home.coin = 1000; });
    const auto buy = [&] {
        constexpr int32_t incense = 2;  // three a season
        anna.Ask(ask::TOWER_BUY_GOODS, {.goods_id = incense, .num = 3});
        return players.Find(anna.id, own_climb).home.coin;
    };
    EXPECT_EQ(buy(), 880);
    EXPECT_EQ(buy(), 880);
    BeginClimb();
    EXPECT_EQ(buy(), 880);
}

TEST_F(TowerOfTwo, MeltThreePiecesIntoABetterOne) {
    constexpr int32_t sword = 103, best_sword = 105, bow = 203, place_of_bow = 0;
    BeginClimb();
    const int32_t place = anna.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).archive_index;
    const int32_t hero =
        anna.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).tower_info.choosed_heroes.Keys().front();
    players.Change(anna.id, team_climbs, [&](TeamClimbs& climbs, Player&) {
        for (TeamClimb& climb : climbs.all) {
            climb.record.climb.equips = {{sword, 3}, {best_sword, 3}};
            climb.record.climb.choosed_heroes[hero].wearing_equips = {{place_of_bow, bow}};
        }
    });
    const auto melt = [&](std::vector<int32_t> from_bag) {
        anna.Ask(ask::TOWER_TEAM_EQUIP_SYNTHESIS,
                 {.archive_index = place,
                  .equip_synthesis = {
                      .tower_wears = {{.position = place_of_bow, .equip_id = bow, .hero_id = hero}},
                      .equip_ids = std::move(from_bag)}});
    };
    melt({best_sword, best_sword, best_sword});
    EXPECT_EQ(anna.Told(answer::GLOBAL_ERROR_MESSAGE).error_code, 1805);
    melt({sword, sword, sword});
    const S2C_TowerEquipsSync after = anna.Told(answer::TOWER_TEAM_EQUIP_SYNTHESIS);
    EXPECT_EQ(after.equips, (tolvi::OrderedMap<int32_t, int32_t>{{best_sword, 3}, {sword + 1, 1}}));
    EXPECT_EQ(after.choosed_heroes.At(hero).wearing_equips.At(place_of_bow), bow) << "it was one too many";
}

TEST_F(TowerOfTwo, FightTheGuardSideBySide) {
    BeginClimb();
    const int32_t place = MeetTheGuard(anna);
    MeetTheGuard(ben);
    ben.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = 0});
    EXPECT_EQ(ben.Told(answer::TOWER_JOIN_2P_ROOM).battle_id, 1113);
    ben.Ask(ask::TOWER_2P_ROOM_START, {.int_value = 0});
    EXPECT_EQ(ben.Told(answer::TOWER_2P_ROOM_START_ERROR).error_code, 2023);
    anna.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = place});
    EXPECT_EQ(anna.Told(answer::TOWER_JOIN_2P_ROOM).players.size(), 2u) << "where he waits already";
    BeginBattle();
    const S2C_TowerReadyFinishData start = anna.Told(answer::TOWER_READY_FINISH);
    EXPECT_EQ(start, ben.Told(answer::TOWER_READY_FINISH));
    ASSERT_EQ(start.players.size(), 2u);
    EXPECT_FALSE(start.players[1].battle_array.Empty());

    for (Guest* guest : {&anna, &ben}) {
        const S2C_TowerBattleRewards won = Win(*guest);
        EXPECT_TRUE(won.is_win);
        EXPECT_EQ(won.deduct_hp, 3);
        EXPECT_EQ(won.archive_index, guest == &anna ? place : 0);
        EXPECT_FALSE(won.rewards.empty());
        constexpr int32_t at_first = 2;
        EXPECT_GT(won.soul, at_first) << "each week's change brings souls";
    }
    EXPECT_TRUE(service.rooms.All().empty());
}

TEST_F(TowerOfTwo, StandInOneRankingWithHowFarTheyCame) {
    BeginClimb();
    const int32_t place = MeetTheGuard(anna);
    MeetTheGuard(ben);
    const S2C_TowerChallengeInfo home = anna.Ask(ask::TOWER_CHALLENGE_INFO, answer::TOWER_CHALLENGE_INFO);
    EXPECT_EQ(home.team_infos.at(0).chapter, 1) << "its guard still stands";
    ben.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = 0});
    anna.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = place});
    BeginBattle();
    for (Guest* guest : {&anna, &ben}) End(*guest, false);
    for (Guest* guest : {&anna, &ben}) guest->Reconnect();

    anna.Ask(ask::TOWER_RANK_LIST, {.int_value = 1});
    const S2C_TowerRankListInfo ranks = anna.Told(answer::TOWER_RANK_LIST);
    for (const Guest* guest : {&anna, &ben}) {
        const auto row =
            std::ranges::find(ranks.player_rank_info_list, guest->id, &S2C_TowerRankPlayerInfo::session_id);
        ASSERT_NE(row, ranks.player_rank_info_list.end());
        EXPECT_EQ(row->chapter, 1);
    }
    EXPECT_EQ(ranks.self_rank_info.session_id, anna.id);
}

// She has passed the floor before the guard, and does something else when he calls her.
TEST_F(TowerOfTwo, WhoIsCalledToHerOwnGuardGoesOnAsWell) {
    BeginClimb();
    MeetTheGuard(ben);
    const int32_t place = Walk(anna, {111, 121, 131, 141});
    const auto join = [&] {
        ben.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = 0});
        ben.Ask(ask::TOWER_INVITE_2P_ROOM, {.target_session_id = anna.id, .archive_index = 0});
        anna.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = 0, .is_outer = true});
        return anna.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).tower_info.current_event.battle_event;
    };
    EXPECT_FALSE(join().is_2p) << "the floor before isn't finished";
    anna.Ask(ask::TOWER_2P_QUIT_ROOM);
    PassNode(anna);
    EXPECT_EQ(join().battle_id, 1113);
    EXPECT_EQ(anna.Told(answer::TOWER_TEAM_CONTINUE_ARCHIVE).archive_index, place);

    BeginBattle();
    const S2C_TowerBattleRewards won = Win(anna);
    EXPECT_EQ(won.archive_index, place);
    EXPECT_FALSE(won.rewards.empty());
}

// His client has ended in the battle, and knows nothing of it any more.
TEST_F(TowerOfTwo, WhoComesBackIsToldWhoseBattleHeFights) {
    BeginClimb();
    const auto is_told = [&] {
        ben.Reconnect();
        ben.AskById(ask::PING);
        ben.Listen();
        ben.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
        return std::ranges::count(ben.Listen(), answer::TOWER_TEAM_CONTINUE_ARCHIVE.id) == 1;
    };
    EXPECT_FALSE(is_told()) << "he begins in the hall";
    MeetTheGuard(anna);
    const int32_t place = MeetTheGuard(ben);
    ben.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = place});
    anna.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = 1});
    BeginBattle();
    EXPECT_TRUE(is_told()) << "the battle goes on, and is one of this climb";
    for (Guest* guest : {&anna, &ben}) Win(*guest);

    ben.AskById(ask::TOWER_TEAM_QUIT_ROOM);
    EXPECT_FALSE(is_told()) << "he has left the tower himself";
}

// What he answers tells only the place of the climb for which he was asked.
TEST_F(TowerOfTwo, WhoIsInvitedTwiceChoosesWhomHeHelps) {
    Guest cara(service, players, "cara");
    for (const auto& [leader, place] : {std::pair(&anna, 1), std::pair(&cara, 2)}) {
        leader->Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = TowerRecord::alone});
        leader->Ask(ask::TOWER_INVITE_2P_ROOM, {.target_session_id = ben.id, .archive_index = place});
    }
    for (const auto& [leader, place] : {std::pair(&cara, 2), std::pair(&anna, 1)}) {
        ben.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = place, .is_outer = true});
        EXPECT_EQ(ben.Told(answer::TOWER_JOIN_2P_ROOM).leader_id, leader->id);
    }
}

TEST_F(TowerOfTwo, SomebodyComesAlongWhenNobodyElseHasTime) {
    anna.Ask(ask::TOWER_BATTLE_CREATE_TEAM_ROOM, {.archive_index = TowerRecord::alone});
    Pass(std::chrono::seconds(4));
    const S2C_TowerTeam2PRoomInfo room = anna.Told(answer::TOWER_JOIN_2P_ROOM);
    ASSERT_EQ(room.players.size(), 2u);
    anna.Ask(ask::TOWER_2P_ROOM_START, {.int_value = TowerRecord::alone});
    anna.Reconnect();
    anna.AskById(ask::TOWER_READY_FINISH);
    anna.Ask(ask::TOWER_START_CHALLENGE);
    Pass(std::chrono::seconds(1));
    const std::vector<D2D_SyncFrameAction> frames = anna.Frames();
    EXPECT_TRUE(std::ranges::any_of(frames, [&](const D2D_SyncFrameAction& frame) {
        return std::ranges::any_of(frame.actions, [&](const auto& action) {
            return action.session_id == room.players[1].session_id;
        });
    })) << "he places his heroes";
}

TEST_F(TowerOfTwo, WhoeverComesAlongIsSeenOnTheMap) {
    const auto wait = [&](int seconds) {
        Wait(seconds, {&anna});
        return anna.Told(answer::TOWER_CREATE_TEAM_ROOM).players.size();
    };
    anna.Ask(ask::TOWER_CREATE_TEAM_ROOM, {.archive_index = 0, .difficulty = 1});
    EXPECT_EQ(wait(29), 1u) << "a friend has time to come";
    ASSERT_EQ(wait(2), 2u);
    anna.Ask(ask::TOWER_TEAM_START);
    Walk(anna, {111, 121});
    EXPECT_EQ(anna.Told(answer::TOWER_TEAMMATE_PROGRESS_SYNC).teammate_choose_id, 121);
}

}  // namespace
}  // namespace game
