#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "config/constants/resources.h"

namespace game {

// What an item is. The kinds of items are the hundred-thousands of their ids: 600001 is a hero.
enum class ITEM_TYPE : int32_t {
    resource = 0,
    prop = 1,
    equip = 2,
    rune = 3,
    ornament = 4,
    skin = 5,
    hero = 6,
    map_skin_small = 7,  // how a map_skin shows among other rewards
    chip = 8,
    pet = 9,
    relics = 10,
    use = 11,
    map_skin = 12,
    pet_equip = 13,
    emoji = 14,
    pet_equip_pool = 15,
    equip_formula = 16,
    pet_ornament = 18,
    hero_accessories = 19,
    hero_equip = 20,
    element_card = 21,
    stone_jade = 22,
    magic_formation = 23,
    wing = 24,
};

// Places in UserCurrentDBVO::resources.
enum class UserResourcesType : int32_t {
    yin_liang = Resource::silver,
    gou_yu = Resource::jade,
    player_exp = Resource::experience,
    brick = Resource::brick,
    red_ingot = Resource::red_ingot,
};

// Anything that players get, own or pay: so much of a resource, or so many of an item.
struct ItemAnyInfo {
    ItemAnyInfo() = default;
    ItemAnyInfo(int32_t item_id, ITEM_TYPE item_type, int64_t item_count, std::vector<int64_t> data = {})
        : item_id(item_id), item_type(item_type), item_count(item_count), data(std::move(data)) {}

    static ItemAnyInfo OfResource(int32_t type, int64_t count) { return {type, ITEM_TYPE::resource, count}; }
    static ItemAnyInfo OfItem(int32_t id, int64_t count, std::vector<int64_t> data = {}) {
        return {id, static_cast<ITEM_TYPE>(id / 100000), count, std::move(data)};
    }

    int32_t item_id = 0;  // of a resource: its type
    ITEM_TYPE item_type = ITEM_TYPE::resource;
    int64_t item_count = 0;
    std::vector<int64_t> data;     // as whoever made it and whoever shows it have agreed
    std::string title_name;        // stands with it
    bool is_first_damage = false;  // a reward for the first one to beat a boss

    bool operator==(const ItemAnyInfo&) const = default;
};

struct ItemAnyInfo_offline {
    bool is_extra = false;
    ItemAnyInfo iteminfo;
};
struct ItemAnyInfo_geted {
    bool is_geted = false;
    ItemAnyInfo iteminfo;
};

}  // namespace game
