#include "battle/modes/ready_battle.h"

#include "battle/loop/battle_user_db_manager.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_battle.h"

namespace game {
namespace {

class ReadyBattle : public ::testing::Test {
  protected:
    ReadyBattle() { LoadSampleTables(); }
    ~ReadyBattle() override { BattleSyncFrameManager::Instance().Stop(); }

    // The places of the hero shop, of which there are so many by what the server says.
    static int32_t PlacesOf(int32_t told) {
        BeginBattle({.game_mode = GameMode::gve, .battle_level = 1});
        ReadyRoomBattle({.battle_level = 1,
                         .battle_spped = 1,
                         .players = {{TestBattle::SampleRoomPlayer()}},
                         .gacha_num = told},
                        0);
        return BattleUserDBManager::Instance().userDB.hero_shop_num;
    }

    const engine::WorldScope world{std::make_shared<engine::World>()};
};

// In a client others have come before it, in a replay none.
TEST_F(ReadyBattle, NothingIsLeftOfTheOneBefore) {
    ASSERT_EQ(PlacesOf(7), 7);
    BattleUserDBManager::Instance().userDB.room_index = 2;
    BeginBattle({.game_mode = GameMode::tower, .battle_level = 1});
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.hero_shop_num, BattleUserDB().hero_shop_num);
    EXPECT_EQ(BattleUserDBManager::Instance().userDB.room_index, BattleUserDB().room_index);
}

TEST_F(ReadyBattle, AServerCannotTakeAllMemory) {
    EXPECT_LE(PlacesOf(2147483647), 20);
    EXPECT_EQ(PlacesOf(-1), 0);
}

}  // namespace
}  // namespace game
