#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/stores/people/home_db_manager.h"
#include "engine/math/vector.h"
#include "net/messages/honours_records.h"

namespace game {

enum class HOME_SHOW_TYPE : int32_t { NONE, HERO, ACHIEVEMENT, TITLE, BADGE, WING };

// How a thing looks on a shelf.
struct ShelfLook {
    int32_t skin = 0;      // of a hero, who stands there himself
    int32_t ornament = 0;  // is seen as it's worn
    std::string icon;      // the address of all else
    engine::Color color;
    std::string name;
    std::string note;
    std::string gives;     // as long as it stands there
    bool is_best = false;  // of its kind: it shines
};

// A page of the list from which the owner chooses.
struct ShelfPage {
    int32_t id;
    std::string_view name;  // text key
};

// A kind of things that players show in their homes. A new kind is a row of `kinds`, and a tab of HomeShowUI.
struct ShelfKind {
    HOME_SHOW_TYPE type;
    int32_t wire_type;                 // C2S_HomeSetShow::type
    std::string_view add_text;         // key of the title of the owner's list
    std::span<const ShelfPage> pages;  // the first one opens for an empty place; none: all on one
    int32_t (*page_of)(int32_t id);
    // All things that the player has, in the order of the list. `honours` is the server's answer about what
    // he has achieved.
    std::vector<HomeShowVO> (*candidates)(const S2C_HonorInfos& honours);
    ShelfLook (*look)(const HomeShowVO& thing);

    static const ShelfKind& Of(HOME_SHOW_TYPE type);
};

}  // namespace game
