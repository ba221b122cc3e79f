#include "battle/loop/battle_user_db_manager.h"
#include "tests/app/road/battles/battle_road_test.h"

namespace game {
namespace {

// Client and server draw the same event from the number of a battle.
TEST_F(BattleRoadTest, EventsOfRankedDuelsChangeTheField) {
    const struct {
        int32_t event;
        GameMode mode;
        int32_t level;
    } cases[] = {{4, GameMode::angle_and_demon, 20}, {6, GameMode::pvp_1v1_rank, 22}};
    Start();
    ASSERT_EQ(Play(), "");
    for (const auto& duel : cases) {
        SCOPED_TRACE(duel.event);
        ASSERT_TRUE(Settle());
        SetSeed(7 + duel.event);
        ASSERT_TRUE(Fight("pvp_rank"));
        const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
        EXPECT_EQ(battle.current_game_mode, duel.mode);
        EXPECT_EQ(battle.battle_level, duel.level);
        EXPECT_TRUE(ComeBack());
    }
}

}  // namespace
}  // namespace game
