#pragma once

#include <cstdint>

namespace game {

// Pages about a hero that downloaded scripts draw, as soon as there are any: his accessories in place of ours,
// and his equipment.
struct ScriptPages {
    static bool Draw(int32_t page);
    // The one of this page, if it's theirs. All others go.
    static void Show(int32_t page, int32_t skin);
    static void Close() { Show(-1, 0); }
};

}  // namespace game
