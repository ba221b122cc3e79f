#include "engine/render/draw_order.h"

#include <algorithm>

namespace engine {

namespace {

constexpr int order_cell_size = 64;

}  // namespace

void DrawOrder::Begin(int width, int height) {
    columns_ = (width + order_cell_size - 1) / order_cell_size;
    rows_ = (height + order_cell_size - 1) / order_cell_size;
    cells_.resize(static_cast<size_t>(columns_) * rows_);
    for (auto& cell : cells_) cell.clear();
}

DrawOrder::Cells DrawOrder::CellsOf(const Rect& area) const {
    const auto cell = [](float position, int count) {
        return std::clamp(static_cast<int>(position) / order_cell_size, 0, count - 1);
    };
    return {cell(area.x, columns_), cell(area.y, rows_), cell(area.Max().x, columns_),
            cell(area.Max().y, rows_)};
}

int DrawOrder::LatestBelow(const Rect& area) const {
    int latest = 0;
    const Cells touched = CellsOf(area);
    for (int y = touched.y0; y <= touched.y1; ++y) {
        for (int x = touched.x0; x <= touched.x1; ++x) {
            for (const Item& item : cells_[static_cast<size_t>(y) * columns_ + x]) {
                if (item.batch > latest && item.area.Overlaps(area)) latest = item.batch;
            }
        }
    }
    return latest;
}

void DrawOrder::Put(const Rect& area, int batch) {
    const Cells touched = CellsOf(area);
    for (int y = touched.y0; y <= touched.y1; ++y) {
        for (int x = touched.x0; x <= touched.x1; ++x) {
            cells_[static_cast<size_t>(y) * columns_ + x].push_back({area, batch});
        }
    }
}

}  // namespace engine
