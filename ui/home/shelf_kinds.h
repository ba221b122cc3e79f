#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/stores/people/home_db_manager.h"
#include "engine/math/vector.h"
#include "net/messages/honours.h"

namespace game {

enum class HOME_SHOW_TYPE : int32_t { NONE, HERO, ACHIEVEMENT, TITLE, BADGE, WING };

// What something looks like that stands on a shelf, or could stand there.
struct ShelfLook {
    int32_t skin = 0;      // of a hero, who stands there himself
    int32_t ornament = 0;  // is seen as it's worn
    std::string icon;      // the address of all else
    engine::Color color;
    std::string name;
    std::string note;
    bool is_best = false;  // of its kind: it shines
};

// A part of what can be chosen.
struct ShelfPage {
    int32_t id;
    std::string_view name;  // text key
};

// One kind of things that players show in their homes. Another kind is a row of `kinds`, and a tab of
// HomeShowUI.
struct ShelfKind {
    HOME_SHOW_TYPE type;
    int32_t wire_type;                 // C2S_HomeSetShow::type
    std::string_view add_text;         // what an empty place says to its owner, by its key
    std::span<const ShelfPage> pages;  // the first one opens for an empty place; none: all on one
    int32_t (*page_of)(int32_t id);
    // All that the player has, in the order in which he sees it. What he has achieved is told by the server.
    std::vector<HomeShowVO> (*candidates)(const S2C_HonorInfos& honours);
    ShelfLook (*look)(const HomeShowVO& thing);

    static const ShelfKind& Of(HOME_SHOW_TYPE type);
};

}  // namespace game
