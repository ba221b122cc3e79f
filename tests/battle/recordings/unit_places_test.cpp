/*
 * Checks that UnitPlaces replaces the ids in a command with places and finds the ids again, so
 * that a recorded command does not depend on the numbers a battle hands out.
 */
#include "battle/recordings/unit_places.h"

#include <gmock/gmock.h>

#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "tests/battle/combat/hero_on_pad.h"

namespace game {
namespace {

using ::testing::ElementsAre;

// A recording that has seen other tables still names the same hero, and the same item.
TEST(UnitPlaces, StandForIdsOfThePlayersOwn) {
    constexpr int32_t load = 13, nobody = -1, of_nobody = 4711;
    const HeroOnPad battle(600100);
    battle.Do([&] {
        PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        for (const int32_t kind : {101, 201})
            player.equipment_backpack.Add(InGameShopManager::CreatEqipment(kind));
        const int32_t second = player.equipment_backpack[1]->smid;

        D2D_PlayerActionsVO action{.session_id = 1};
        action.cmds = command::equipment_load(battle.smid, second, nobody);
        const std::vector<int32_t> played = action.cmds.args;
        UnitPlaces::FromIds(action);
        // Places count down from -2, since -1 already means nobody: the hero becomes -2, and the
        // item at index 1 becomes -3.
        EXPECT_THAT(action.cmds.args, ElementsAre(load, -2, -3, nobody));
        UnitPlaces::IntoIds(action);
        EXPECT_EQ(action.cmds.args, played);

        // Neither an unknown id nor -4, a place beyond the two items, may be changed on the way
        // there and back.
        action.cmds = command::equipment_load(of_nobody, -4, nobody);
        const std::vector<int32_t> refused = action.cmds.args;
        UnitPlaces::FromIds(action);
        UnitPlaces::IntoIds(action);
        EXPECT_EQ(action.cmds.args, refused);
    });
}

}  // namespace
}  // namespace game
