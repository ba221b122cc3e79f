#include "battle/local_server/raid_rooms.h"

#include <gmock/gmock.h>

#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_start.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_robots.h"
#include "battle/robots/robot_players.h"
#include "config/constants/frame_sync_action_type.h"
#include "tests/battle/raid/test_raid.h"

namespace game {
namespace {

// The last phase of level 1: the player's room, and one of robots.
PreparedBattle TwoRooms() {
    constexpr int32_t phase = 2;
    PreparedBattle battle{.session_id = 10'001,
                          .name = "anna",
                          .battle_level = 1210,
                          .random_seed = 7,
                          .season_heroes = {600100},
                          .raid = {.phase = phase, .level = 1, .difficulty = 1}};
    battle.hero_infos[600100].id = 600100;
    const TestBattle::Options other = TestRaid::RoomOf({.phase = phase}, 1);
    battle.raid_files[other.battle_level] = {std::make_shared<const BattleSpawnsConfigVO>(other.spawns),
                                             other.map};
    return battle;
}

// Plays so many frames; answers all that the player's battle hears.
std::vector<D2D_PlayerActionsVO> Play(RaidRooms& rooms, int32_t frames, int32_t first = 1) {
    std::vector<D2D_PlayerActionsVO> heard;
    for (int32_t index = first; index < first + frames; ++index) {
        D2D_SyncFrameAction frame{.frame_index = index};
        rooms.Play();
        rooms.Exchange(frame);
        std::ranges::move(frame.actions, std::back_inserter(heard));
    }
    rooms.Play();
    return heard;
}

TEST(RaidRooms, FightByThemselvesAndTellThePlayer) {
    const PreparedBattle battle = TwoRooms();
    RaidRooms rooms(battle), same(battle);
    EXPECT_EQ(rooms.RoomCount(), 2);
    constexpr int32_t minute = 60 * 30;
    const auto heard = Play(rooms, minute);
    Play(same, minute);
    EXPECT_EQ(rooms.Digest(1), same.Digest(1));

    // Robots do damage, of which all rooms hear.
    const auto damage = std::ranges::count_if(heard, [](const D2D_PlayerActionsVO& action) {
        return action.cmds.args.size() > 3 &&
               action.cmds.args[1] == static_cast<int32_t>(SyncMeaasgeType::Player_Damage) &&
               action.cmds.args[3] == 1;
    });
    EXPECT_GT(damage, 0);
    for (const D2D_PlayerActionsVO& action : heard) EXPECT_GT(RaidRobotLevel(action.session_id), 0);
}

TEST(RaidRooms, HearWhatThePlayersRoomSaysAndNothingElse) {
    const PreparedBattle battle = TwoRooms();
    const auto digest_after = [&](std::vector<int32_t> command) {
        RaidRooms rooms(battle);
        D2D_SyncFrameAction frame{.frame_index = 1};
        if (!command.empty())
            frame.actions = {{.session_id = battle.session_id, .cmds = {.args = std::move(command)}}};
        const auto said = frame.actions;
        rooms.Exchange(frame);
        EXPECT_EQ(frame.actions.size(), said.size());
        Play(rooms, 5, 2);
        return rooms.Digest(1);
    };
    constexpr int32_t sync = static_cast<int32_t>(FrameSyncActionType::sync_message);
    constexpr int32_t result = static_cast<int32_t>(SyncMeaasgeType::Room_Result), lost = 0;
    const uint64_t calm = digest_after({});
    EXPECT_EQ(digest_after({static_cast<int32_t>(FrameSyncActionType::quit_game)}), calm);
    EXPECT_NE(digest_after({sync, result, 1, 0, lost}), calm);
}

TEST(RaidRooms, CantBeginWithoutTheirFiles) {
    PreparedBattle battle = TwoRooms();
    battle.raid_files.clear();
    EXPECT_ANY_THROW(RaidRooms{battle});
}

// Perhaps he watches, or has just come back.
TEST(RaidSleepers, GetHeroesAfterAMoment) {
    TestRaid raid({.players = 2});
    raid.Play(second);
    raid.Room(0).Do([] {
        RaidSleepers sleepers;
        const auto does_anything = [&](int32_t at) { return !sleepers.PlaceHeroes(at * second).empty(); };
        sleepers.SetPlayers({1});
        EXPECT_FALSE(does_anything(40));
        EXPECT_TRUE(does_anything(45));
        sleepers.SetPlayers({});
        sleepers.SetPlayers({1});
        EXPECT_FALSE(does_anything(50));
        for (const int32_t pad : {0, 1, 2})
            InGameShopManager::MakeHeroGoBattle(
                1, {.skin_id = 600100, .star = 1, .level = 1, .ditai_index = pad});
        EXPECT_FALSE(does_anything(80)) << "he may read what they do";
        EXPECT_TRUE(does_anything(90));
        PlayerInGameManager::GetPlayer(1)->population = 0;
        EXPECT_FALSE(does_anything(95)) << "there is no room for more";
    });
}

}  // namespace
}  // namespace game
