#include "engine/render/damage.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr int damage_cell_size = 16;

enum Cell : uint8_t { Intact, Damaged, Listed };

}  // namespace

void Damage::Begin(int width, int height) {
    columns_ = (width + damage_cell_size - 1) / damage_cell_size;
    rows_ = (height + damage_cell_size - 1) / damage_cell_size;
    cells_.assign(static_cast<size_t>(columns_) * rows_, Intact);
    any_ = false;
}

Damage::Cells Damage::CellsOf(const Rect& area) const {
    const auto down = [](float position, int count) {
        return std::clamp(static_cast<int>(std::floor(position / damage_cell_size)), 0, count);
    };
    const auto up = [](float position, int count) {
        return std::clamp(static_cast<int>(std::ceil(position / damage_cell_size)), 0, count);
    };
    return {down(area.x, columns_), down(area.y, rows_), up(area.Max().x, columns_), up(area.Max().y, rows_)};
}

void Damage::Add(const Rect& area) {
    const Cells cells = CellsOf(area);
    for (int y = cells.y0; y < cells.y1; ++y) {
        for (int x = cells.x0; x < cells.x1; ++x) At(x, y) = Damaged;
    }
    any_ = any_ || (cells.x0 < cells.x1 && cells.y0 < cells.y1);
}

void Damage::AddEverything() {
    std::fill(cells_.begin(), cells_.end(), Damaged);
    any_ = true;
}

bool Damage::Touches(const Rect& area) const {
    const Cells cells = CellsOf(area);
    for (int y = cells.y0; y < cells.y1; ++y) {
        for (int x = cells.x0; x < cells.x1; ++x) {
            if (At(x, y) != Intact) return true;
        }
    }
    return false;
}

const std::vector<Rect>& Damage::Areas() {
    areas_.clear();
    // The largest rectangle that begins in a square: as far right as it goes, then as far up.
    for (int y = 0; y < rows_; ++y) {
        for (int x = 0; x < columns_; ++x) {
            if (At(x, y) != Damaged) continue;
            int right = x;
            while (right < columns_ && At(right, y) == Damaged) ++right;
            int top = y;
            const auto full = [&](int row) {
                return std::all_of(&At(x, row), &At(x, row) + (right - x),
                                   [](uint8_t cell) { return cell == Damaged; });
            };
            while (top < rows_ && full(top)) {
                std::fill_n(&At(x, top), right - x, Listed);
                ++top;
            }
            areas_.push_back({static_cast<float>(x * damage_cell_size),
                              static_cast<float>(y * damage_cell_size),
                              static_cast<float>((right - x) * damage_cell_size),
                              static_cast<float>((top - y) * damage_cell_size)});
            x = right - 1;
        }
    }
    return areas_;
}

}  // namespace engine
