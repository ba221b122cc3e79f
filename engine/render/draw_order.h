#pragma once

#include <vector>

#include "engine/math/vector.h"

namespace engine {

// Finds how far back something can be drawn without ending up below what it has to cover. Batches are
// numbered in the order in which they are drawn.
class DrawOrder {
  public:
    void Begin(int width, int height);

    // The latest batch that holds something below this area.
    int LatestBelow(const Rect& area) const;
    void Put(const Rect& area, int batch);

  private:
    struct Item {
        Rect area;
        int batch;
    };
    struct Cells {
        int x0, y0, x1, y1;  // inclusive
    };

    Cells CellsOf(const Rect& area) const;

    // The screen in squares, each with what touches it.
    std::vector<std::vector<Item>> cells_;
    int columns_ = 0;
    int rows_ = 0;
};

}  // namespace engine
