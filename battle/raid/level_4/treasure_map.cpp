/*
 * Draws a route across the map and checks the tiles that are placed on it. The route has one step
 * more than there are players, so that each gets one cell between the ends, with its right tile
 * and perhaps a decoy. Only route and placed tiles are stored for progress; the cell whose turn it
 * is follows from their number. One generator serves all draws, so adding or moving one changes
 * those after it.
 */
#include "battle/raid/level_4/treasure_map.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

namespace {

using engine::SeededRandom;

constexpr int32_t side = TreasureMap::side;
constexpr int32_t nothing = -1;

constexpr struct { int32_t row, column; } TREASURE_DIR_DELTA[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
constexpr int32_t TREASURE_OPPOSITE[] = {1, 0, 3, 2};
constexpr auto directions = static_cast<int32_t>(std::size(TREASURE_DIR_DELTA));

int32_t Distance(int32_t a, int32_t b) {
    return std::abs(a / side - b / side) + std::abs(a % side - b % side);
}

int32_t CellBeside(int32_t cell, int32_t direction) {
    const int32_t row = cell / side + TREASURE_DIR_DELTA[direction].row;
    const int32_t column = cell % side + TREASURE_DIR_DELTA[direction].column;
    // Row and column are tested apart: cell 3 has no right neighbour, though row * side + column
    // would give 4.
    return row >= 0 && row < side && column >= 0 && column < side ? row * side + column : nothing;
}

// Of neighbours; 0 for others.
int32_t DirectionOf(int32_t from, int32_t to) {
    for (int32_t direction = 0; direction < directions; ++direction) {
        if (CellBeside(from, direction) == to) return direction;
    }
    // 0 also means up, so callers can't tell a miss from it and have to pass neighbours.
    return 0;
}

std::vector<int32_t> GetTreasureBorderCells() {
    std::vector<int32_t> border;
    for (int32_t cell = 0; cell < TreasureMap::cells; ++cell) {
        const int32_t row = cell / side, column = cell % side;
        if (row == 0 || row == side - 1 || column == 0 || column == side - 1) border.push_back(cell);
    }
    return border;
}

void ShuffleTreasureList(std::vector<int32_t>& list, SeededRandom& random) {
    for (auto left = static_cast<int32_t>(list.size()); left > 1; --left) {
        // The upper bound is never drawn. std::shuffle couldn't replace this, as the standard
        // leaves its way of drawing to the library.
        const int32_t drawn = random.Range(0, left);
        std::swap(list[static_cast<size_t>(left - 1)], list[static_cast<size_t>(drawn)]);
    }
}

// What lies twice as far away comes first twice as often.
std::vector<int32_t> WeightedShuffleBydistance(std::vector<int32_t> pool, int32_t start,
                                               SeededRandom& random) {
    std::vector<int32_t> result;
    while (!pool.empty()) {
        int32_t total = 0;
        for (const int32_t cell : pool) total += Distance(start, cell);
        int32_t left = random.Range(0, total);
        // Each cell owns as many numbers as its distance: with 2 and 4 the total is 6, so 0 and 1
        // draw the first and 2 to 5 the second. This needs distances above 0, which DrawRoute
        // ensures.
        const auto drawn =
            std::ranges::find_if(pool, [&](int32_t cell) { return (left -= Distance(start, cell)) < 0; });
        result.push_back(*drawn);
        pool.erase(drawn);
    }
    return result;
}

// All ways between two cells that have so many steps and cross no cell twice.
class RouteSearch {
  public:
    RouteSearch(int32_t start, int32_t end, int32_t steps) : end_(end) { FindAllRoutes(start, steps); }

    const std::vector<std::vector<int32_t>>& Routes() const { return all_valid_routes_; }

  private:
    void FindAllRoutes(int32_t current, int32_t remaining) {
        path_.push_back(current);
        if (remaining == 0) {
            if (current == end_) all_valid_routes_.push_back(path_);
        } else {
            for (int32_t direction = 0; direction < directions; ++direction) {
                const int32_t next = CellBeside(current, direction);
                // One step is used up by going to next, so with 3 remaining a cell at distance 3
                // is too far. A path that meets the end early dies out, as it can't enter it
                // again.
                if (next == nothing || Has(path_, next) || Distance(next, end_) >= remaining) continue;
                FindAllRoutes(next, remaining - 1);
            }
        }
        path_.pop_back();
    }

    const int32_t end_;
    std::vector<int32_t> path_;
    std::vector<std::vector<int32_t>> all_valid_routes_;
};

// From a border cell to another one; empty where there are too many steps.
std::vector<int32_t> DrawRoute(int32_t steps, SeededRandom& random) {
    std::vector<int32_t> border = GetTreasureBorderCells();
    ShuffleTreasureList(border, random);
    for (const int32_t start : border) {
        std::vector<int32_t> ends;
        std::ranges::copy_if(border, std::back_inserter(ends), [&](int32_t cell) {
            const int32_t distance = Distance(start, cell);
            // Each step changes row plus column by one, so 4 steps can end at distance 2 or 4 but
            // not 3. The minimum of 2 rules out the start and its neighbours.
            return distance >= 2 && distance <= steps && distance % 2 == steps % 2;
        });
        for (const int32_t end : WeightedShuffleBydistance(std::move(ends), start, random)) {
            const RouteSearch search(start, end, steps);
            const auto count = static_cast<int32_t>(search.Routes().size());
            if (count > 0) return search.Routes()[static_cast<size_t>(random.Range(0, count))];
        }
    }
    return {};
}

// Comes in like the right one, and leaves elsewhere.
TreasureTile GetTreasureDecoyFragment(const TreasureTile& correct, SeededRandom& random) {
    std::vector<int32_t> exits;
    for (int32_t direction = 0; direction < directions; ++direction) {
        // Going straight back is ruled out too. In by right (3) and out by down (1) leaves up and
        // right to draw from.
        if (direction != correct.exit_dir && direction != TREASURE_OPPOSITE[correct.entry_dir])
            exits.push_back(direction);
    }
    const int32_t drawn = random.Range(0, static_cast<int32_t>(exits.size()));
    return {correct.entry_dir, exits[static_cast<size_t>(drawn)]};
}

}  // namespace

int32_t PackTreasureFragment(const TreasureTile& tile) {
    // From 0 to 15: in by right and out by down is 3 * 4 + 1 = 13.
    return tile.entry_dir * directions + tile.exit_dir;
}

TreasureTile GetTreasureFragmentAtStep(const std::vector<int32_t>& route, int32_t step) {
    const int32_t cell = ItemAt(route, step);
    return {DirectionOf(ItemAt(route, step - 1), cell), DirectionOf(cell, ItemAt(route, step + 1))};
}

int32_t TreasureMap::NextCell() const {
    const size_t step = submitted_fragments.size() + 1;
    // The last cell is an end and takes no tile: a route of 4 cells is full after 2. Adding to
    // step, not subtracting from the unsigned size, keeps an empty route from wrapping around.
    return step + 1 < route.size() ? route[step] : nothing;
}

bool TreasureMap::IsSolved() const {
    return !route.empty() && NextCell() == nothing;
}

bool TreasureMap::Submit(int32_t session_id, int32_t cell, int32_t packed_fragment) {
    const auto step = static_cast<int32_t>(submitted_fragments.size()) + 1;
    // NextCell is also -1 once all are filled, so without the first test a cell of -1 would match.
    if (cell == nothing || cell != NextCell() || submitted_fragments.contains(session_id) ||
        packed_fragment != PackTreasureFragment(GetTreasureFragmentAtStep(route, step))) {
        return false;
    }
    // Tiles stay below 16, so both parts can be split again: cell 5 with tile 13 is 93.
    submitted_fragments[session_id] = cell * cells + packed_fragment;
    return true;
}

TreasureMap CreateTreasureMap(const std::vector<int32_t>& session_ids, bool may_lack_decoys,
                              SeededRandom& random) {
    TreasureMap map{.route = DrawRoute(static_cast<int32_t>(session_ids.size()) + 1, random)};
    if (map.route.empty()) {
        engine::LogWarning("no treasure map has room for ", session_ids.size(), " players");
        return map;
    }
    int32_t step = 0;
    for (const int32_t session_id : session_ids) {
        const TreasureTile correct = GetTreasureFragmentAtStep(map.route, ++step);
        // Drawn only if the flag is set, so rooms that differ in it would draw different tiles
        // from here on.
        const bool lacks_decoy = may_lack_decoys && random.Range(0, 2) == 1;
        map.player_pairs.push_back(
            {.session_id = session_id,
             .correct = PackTreasureFragment(correct),
             .decoy =
                 lacks_decoy ? nothing : PackTreasureFragment(GetTreasureDecoyFragment(correct, random))});
    }
    return map;
}

}  // namespace game
