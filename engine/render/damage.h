#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/vector.h"

namespace engine {

// Which parts of the screen have to be drawn again.
class Damage {
  public:
    void Begin(int width, int height);
    void Add(const Rect& area);
    void AddEverything();

    bool Empty() const { return !any_; }
    bool Touches(const Rect& area) const;
    // Whole pixels, and none twice.
    const std::vector<Rect>& Areas();

  private:
    struct Cells {
        int x0, y0, x1, y1;  // exclusive
    };

    Cells CellsOf(const Rect& area) const;
    uint8_t& At(int x, int y) { return cells_[static_cast<size_t>(y) * columns_ + x]; }
    uint8_t At(int x, int y) const { return cells_[static_cast<size_t>(y) * columns_ + x]; }

    std::vector<uint8_t> cells_;  // the screen in small squares
    int columns_ = 0;
    int rows_ = 0;
    bool any_ = false;
    std::vector<Rect> areas_;
};

}  // namespace engine
