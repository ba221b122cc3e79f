#pragma once

#include <cstdint>
#include <string>

namespace game {

// An ornament to choose from, whether the player has it or not.
struct PlayWithAdornVO {
    int32_t id = 0, type = 0;
    std::string name, icon;
    int64_t time = 0;  // ms, until which he has it
    bool isuseing = false, ishave = false;
    int32_t get_avenue = 0;  // where it's to be had
    std::string effect;
    int64_t maxtime = 0;
    std::string item_icon;
    int32_t effect_type = 0, buff_type = 0;
    std::string buff_desc;
    bool is_new = false;
};

}  // namespace game
