/*
 * Checks the treasure map, a way across a grid of 4 by 4 cells on which each player has to lay one
 * tile. Draw makes a map from a seed, so a failing case can be repeated with the same numbers. The
 * tests look at the drawn way itself, then play it through Submit, which takes tiles strictly in
 * the order of the way.
 */
#include "battle/raid/level_4/treasure_map.h"

#include <cstdlib>
#include <gmock/gmock.h>
#include <numeric>

namespace game {
namespace {

std::vector<int32_t> Players(int32_t count) {
    std::vector<int32_t> players(static_cast<size_t>(count));
    std::iota(players.begin(), players.end(), 1);
    return players;
}
TreasureMap Draw(int32_t players, uint32_t seed, bool may_lack_decoys = false) {
    engine::SeededRandom random(seed);
    return CreateTreasureMap(Players(players), may_lack_decoys, random);
}
// With four cells to a side, only rows and columns 0 and 3 are divisible by 3.
bool IsAtBorder(int32_t cell) {
    const int32_t row = cell / TreasureMap::side, column = cell % TreasureMap::side;
    return row % 3 == 0 || column % 3 == 0;
}

TEST(TreasureMap, HasACellForEachPlayerAndCanBeSolved) {
    for (int32_t players = 1; players <= 12; ++players) {
        for (uint32_t seed = 0; seed < 20; ++seed) {
            TreasureMap map = Draw(players, seed);
            // The first and the last cell of the way belong to nobody; the players fill those
            // between.
            ASSERT_EQ(map.route.size(), static_cast<size_t>(players) + 2);
            EXPECT_TRUE(IsAtBorder(map.route.front()) && IsAtBorder(map.route.back()));
            for (size_t i = 1; i < map.route.size(); ++i) {
                const int32_t a = map.route[i - 1], b = map.route[i];
                EXPECT_EQ(std::abs(a / 4 - b / 4) + std::abs(a % 4 - b % 4), 1);
                // The loop starts at 1, yet the first cell is covered too: if it came again later,
                // that later cell would count two.
                EXPECT_EQ(std::ranges::count(map.route, b), 1) << "no cell is crossed twice";
            }
            for (const TreasureMap::PlayerFragmentPair& player : map.player_pairs) {
                EXPECT_FALSE(map.IsSolved());
                // A refused decoy doesn't use up the player's turn, since the right tile is taken
                // from the same player next.
                EXPECT_FALSE(map.Submit(player.session_id, map.NextCell(), player.decoy));
                EXPECT_TRUE(map.Submit(player.session_id, map.NextCell(), player.correct));
            }
            EXPECT_TRUE(map.IsSolved());
        }
    }
}

TEST(TreasureMap, IsTheSameInEveryRoom) {
    EXPECT_EQ(Draw(4, 7).route, Draw(4, 7).route);
    EXPECT_NE(Draw(4, 7).route, Draw(4, 8).route);
}

TEST(TreasureMap, TakesTilesInTheirOrderAndOneFromEachPlayer) {
    TreasureMap map = Draw(3, 5);
    const auto tile = [&](size_t place) { return map.player_pairs[place].correct; };
    const std::vector<int32_t> route = map.route;
    EXPECT_FALSE(map.Submit(2, route[2], tile(1))) << "another cell comes first";
    EXPECT_FALSE(map.Submit(1, route[0], tile(0)));
    // The cells are numbered 0 to 15, so all three lie off the grid, on either side of it.
    for (const int32_t cell : {-1, 16, 256}) EXPECT_FALSE(map.Submit(1, cell, tile(0)));
    EXPECT_FALSE(map.Submit(1, route[1], -1));
    EXPECT_TRUE(map.Submit(3, route[1], tile(0))) << "whoever it belongs to";
    // Cell and tile share one number: a tile is below 16, so dividing by 16 gives the cell and the
    // remainder the tile.
    EXPECT_EQ(map.submitted_fragments.at(3), route[1] * 16 + tile(0));
    EXPECT_FALSE(map.Submit(3, route[2], tile(1))) << "he has placed one";
    EXPECT_TRUE(map.Submit(1, route[2], tile(1)));
    EXPECT_TRUE(map.Submit(2, route[3], tile(2)));
    EXPECT_EQ(map.NextCell(), -1);
}

TEST(TreasureMap, TilesTellWhereTheWayComesFromAndGoes) {
    const std::vector<int32_t> right = {0, 1, 2}, around_a_corner = {2, 6, 7};
    // A tile is 4 * way in + way out. Straight to the right is 4 * 3 + 3 = 15; from 2 down to 6
    // and then right to 7 is 4 * 1 + 3 = 7.
    EXPECT_EQ(PackTreasureFragment(GetTreasureFragmentAtStep(right, 1)), 15);
    EXPECT_EQ(PackTreasureFragment(GetTreasureFragmentAtStep(around_a_corner, 1)), 7);
    int32_t without_decoy = 0;
    for (uint32_t seed = 0; seed < 100; ++seed) {
        for (const auto& player : Draw(4, seed, true).player_pairs) {
            if (player.decoy == -1) {
                ++without_decoy;
                continue;
            }
            EXPECT_EQ(player.decoy / 4, player.correct / 4) << "it comes in like the right one";
            EXPECT_NE(player.decoy, player.correct);
        }
    }
    // 100 maps of 4 players make 400 tiles, of which about half lack a decoy. The seeds are fixed,
    // so the count is the same in each run.
    EXPECT_NEAR(without_decoy, 200, 50);
}

TEST(TreasureMap, IsMissingWhereThereIsNoRoom) {
    // 15 players would need 17 cells, and the grid has 16.
    TreasureMap map = Draw(15, 1);
    EXPECT_TRUE(map.route.empty());
    EXPECT_FALSE(map.IsSolved());
    EXPECT_FALSE(map.Submit(1, 0, 0));
}

}  // namespace
}  // namespace game
