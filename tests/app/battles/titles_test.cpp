#include "battle/players/player_in_game_manager.h"
#include "net/messages/companion.h"
#include "net/messages/honours.h"
#include "tests/battle/test_battle.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/battles/battle_counts.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// What a player wears counts in his battles, from the trophy that brings it on.
struct TitlesTest : Together {
    // The players as their clients hear of them.
    std::vector<S2C_RoomPlayerState> BeginTogether() {
        Meet();
        Begin();
        std::vector<S2C_RoomPlayerState> all;
        for (const auto& one : ben.ToldPacked<S2C_ReadyFinishData>(answer::READY_FINISH).players)
            all.push_back(one.player);
        return all;
    }
};

TEST_F(TitlesTest, WhoHasWonTenBattlesBeginsWithMoreSouls) {
    constexpr int32_t victories = 1, title = 401103, kind = 11;
    players.Change(anna.id, battle_counts,
                   [](BattleCounts& counts, Player&) { counts.others.total_win_count = 10; });
    anna.Ask(ask::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, {.honor_id = victories, .level = 1});
    anna.Ask(ask::USE_ORNAMENT, {.id = title, .type = kind});
    const std::vector<S2C_RoomPlayerState> met = BeginTogether();
    ASSERT_GE(met.size(), 2u);
    ASSERT_EQ(met[0].ornament_map.At(kind).id, title);

    const struct {
        GameMode mode;
        int32_t level, more;
    } cases[] = {{GameMode::gve, 3, 5},
                 {GameMode::endless, 1, 5},
                 {GameMode::raid, 1, 5},
                 {GameMode::mgve, 1, 0},
                 {GameMode::pvp_1v1, 1, 0}};
    for (const auto& [mode, level, more] : cases) {
        const TestBattle battle(
            {.mode = mode, .battle_level = level, .players = 2, .unlike = {{1, met[0]}, {2, met[1]}}});
        const auto souls = [&](int32_t player) {
            return battle.Do([&] { return PlayerInGameManager::GetPlayer(player)->soul().ToInt(); });
        };
        EXPECT_EQ(souls(1), souls(2) + more) << static_cast<int32_t>(mode);
    }
}

}  // namespace
}  // namespace game
