/*
 * Plays battles, keeps the line-up found in them, and checks what the next battle would be given
 * to restore it. The boss line-up is written in one battle and read in another, while the story's
 * is read and rewritten at each frame of the same one. Both come back as commands, so the tests
 * compare them with the very commands expected to place the heroes again. Session id and saved
 * line-ups are shared state and are set before any battle begins.
 */
#include "app/battles/kept_line_ups.h"

#include <gtest/gtest.h>
#include <limits>
#include <vector>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "base/storage/save_queue.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "engine/io/preferences.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

using Commands = std::vector<D2D_CommondVO>;

// Between two battles heroes may have been given another skin.
TEST(KeptLineUps, KnowHeroesByWhoTheyAre) {
    constexpr int32_t archer = 602800, other_look = 602801;
    // A line-up left by an earlier run would otherwise be read as this one's.
    engine::Preferences::Shared().DeleteAll();
    Store<UserCurrentDBVO>().session_id = 1;
    S2C_RoomPlayerState player = TestBattle::SampleRoomPlayer();
    player.gve_hero_list[archer].id = archer;
    {
        TestBattle battle({.mode = GameMode::pve, .room_player = player});
        battle.Command(1, 1, command::shangzhen_by_skin(archer, 1));
        battle.Play(10);
        battle.Do([] { KeepBossLineUp(); });
    }
    // The entry stays under the key of the hero and only its id changes, so the answer must name
    // 602801 although 602800 was placed.
    player.gve_hero_list[archer].id = other_look;
    TestBattle battle({.mode = GameMode::pve, .room_player = player});
    battle.Play(2);
    EXPECT_EQ(battle.Do([] { return BossLineUp(); }),
              Commands{command::pve_shangzhen_from_backpack({other_look, 1})});
}

// Heroes of the story come back with the first commands of the next battle. Whoever leaves it before that, or
// at any time later, finds them again.
TEST(KeptLineUps, StayWheneverTheNextBattleIsLeft) {
    Store<UserCurrentDBVO>().session_id = 1;
    BattleReadyManager::Instance().SaveStoryBattleHeros(
        {.heros = {{.hero_config_id = 600100, .hero_star = 1, .ditai_index = 1}}, .battle_level = 1}, 1);
    const Commands kept{command::story_put_save_hero_to_battle(600100, 1, 1, {})};
    TestBattle battle({.mode = GameMode::story});
    // No frame comes up to this value, so until it is replaced the heroes count as not yet back.
    int32_t called_at = std::numeric_limits<int32_t>::max();
    const auto leave = [&] {
        // The order matters: before the heroes are back the field is empty, and keeping it then
        // would write that empty line-up over the saved one.
        if (AreHeroesBack(called_at)) KeepStoryLineUp(1);
        return StoryLineUp(1);
    };
    battle.Play(40);
    ASSERT_EQ(battle.Do(leave), kept) << "nobody was called yet";
    called_at = battle.Frame();
    // Three frames late on purpose, which leaves a gap in which the heroes are called but not yet
    // placed.
    for (const D2D_CommondVO& command : kept) battle.Command(called_at + 3, 1, command);
    for (int frame = 0; frame < 40; ++frame) {
        battle.Play(1);
        ASSERT_EQ(battle.Do(leave), kept) << frame;
    }
    // Shows that the loop has also covered frames in which the line-up was really written anew.
    EXPECT_TRUE(battle.Do([&] { return AreHeroesBack(called_at); }));
    EXPECT_TRUE(tolvi::SaveQueue::Instance().Finish());
}

}  // namespace
}  // namespace game
