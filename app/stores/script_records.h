#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/shared_records.h"

// Records that no message of the schema carries: the downloaded scripts make them for screens and stores.
namespace game {

struct HOT_LineHeroInfo {
    int32_t position = 0;
    std::vector<int32_t> equip_ids;
    std::vector<int32_t> equip_alchemy_ids;
};

struct S2C_YLQYRankPlayerRoomInfo {
    int32_t session_id = 0;
    std::string name;
    S2C_ImageInfo image;
    std::string cover;
    tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> ornament_map;
    int32_t server_id = 0;
    int32_t gender = 0;
    int32_t level = 0;
    int64_t damage = 0;
    S2C_PeerageInfo peerage_info;
};

}  // namespace game
