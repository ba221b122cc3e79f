#pragma once

#include <cstdint>

namespace game {

// Pages about a hero that scripts draw if they are installed: his accessories, in place of our page, and his
// equipment.
struct ScriptPages {
    static bool Draw(int32_t page);
    // Shows the scripts' page, if this one is theirs, and closes all others.
    static void Show(int32_t page, int32_t skin);
    static void Close() { Show(-1, 0); }
};

}  // namespace game
