#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/math/random.h"

namespace game {

// Arguments of the phase that is about it: frames, and how many players it takes.
namespace treasure {
enum Argument : int32_t {
    FIRST_VOTE,
    NEXT_VOTE,
    VOTE_LENGTH,
    PAUSE_AFTER_REFUSAL,
    HUNT_LENGTH,
    FEWEST_PLAYERS,
};
}

// How the way of a treasure map goes through a cell: the steps by which it comes in and leaves. 0 is up, 1
// down, 2 left, 3 right.
struct TreasureTile {
    int32_t entry_dir = 0;
    int32_t exit_dir = 0;

    bool operator==(const TreasureTile&) const = default;
};
int32_t PackTreasureFragment(const TreasureTile& tile);

// A riddle that all players of a raid solve together: a way across 16 cells, numbered by rows. It begins and
// ends at the border, and each cell between is a player's, who has to find out which of his tiles is right.
struct TreasureMap {
    static constexpr int32_t side = 4, cells = side * side;

    struct PlayerFragmentPair {
        int32_t session_id = 0;
        int32_t correct = -1, decoy = -1;  // packed; -1 without
    };
    std::vector<int32_t> route;                      // with both ends; empty where there's no map
    std::vector<PlayerFragmentPair> player_pairs;    // in the order of their cells
    std::map<int32_t, int32_t> submitted_fragments;  // by session id: cell * 16 + tile

    // The cell whose turn it is; -1 when all are filled.
    int32_t NextCell() const;
    bool IsSolved() const;
    // Places a tile: cells are filled in their order, with the right one, and by each player once. Whose it
    // is doesn't matter. False when it changes nothing.
    bool Submit(int32_t session_id, int32_t cell, int32_t packed_fragment);
};

// The tile of a cell between the ends, by its place on the way.
TreasureTile GetTreasureFragmentAtStep(const std::vector<int32_t>& route, int32_t step);

// For these players, by rising session ids. Every room draws the same one: all depends on the order of draws.
TreasureMap CreateTreasureMap(const std::vector<int32_t>& session_ids, bool may_lack_decoys,
                              engine::SeededRandom& random);

}  // namespace game
