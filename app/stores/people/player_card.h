#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/ordered_map.h"
#include "net/messages/profile_records.h"
#include "net/messages/shared_records.h"

namespace game {

// The ornaments that a player wears, by their kind.
using Ornaments = tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament>;
struct OrnamentKind {
    static constexpr int32_t card = 1;
    static constexpr int32_t name_color = 2;
    static constexpr int32_t frame = 5;  // of the picture
    static constexpr int32_t bubble = 8;
    static constexpr int32_t title = 11;
};

// The id of the ornament that is worn of this kind; 0 for none, and for one whose time is over.
int32_t Worn(const Ornaments& ornaments, int32_t kind);

// The data about a player that lists show. Fields that a record doesn't have keep these values.
struct PlayerCard {
    static constexpr int32_t nobody = -1;
    static constexpr int32_t unknown = -1;

    int32_t session_id = nobody;
    int32_t level = 0;
    int32_t gender = unknown;
    int32_t vip = 0;
    int32_t server_id = 0;
    int32_t online = unknown;  // 0 offline, 1 in the game, 2 in a battle
    std::string name, guild_name, guild_icon, location;
    S2C_ImageInfo image{.image_type = 1, .imageurl = "empty"};
    Ornaments ornaments;
    std::optional<S2C_PVPArenaRankLevelInfo> rank;
    bool suspended = false;
};

// Makes a card of any record about a player: a friend, a visitor, a member of a guild, a seat in a room.
// Their fields have the same names nearly everywhere.
//
//     icon_item->SetData(CardOf(visitor));
template <class Record>
PlayerCard CardOf(const Record& record) {
    PlayerCard card;
    // Some records have most of the data in a nested one.
    if constexpr (requires { record.pannel; }) {
        card = CardOf(record.pannel);
    } else if constexpr (requires { record.simple_pannel; }) {
        card = CardOf(record.simple_pannel);
    } else if constexpr (requires { record.target_name; }) {
        card.session_id = record.target_session_id;
        card.name = record.target_name;
    } else if constexpr (requires { record.invite_name; }) {
        card.session_id = record.invate_session_id;
        card.name = record.invite_name;
        card.image = record.invite_image;
    } else {
        card.name = record.name;
    }
    if constexpr (requires { record.session_id; }) card.session_id = record.session_id;
    if constexpr (requires { record.level; }) card.level = record.level;
    if constexpr (requires { record.gender; }) card.gender = record.gender;
    if constexpr (requires { record.peerage_info; }) card.vip = record.peerage_info.peerage_level;
    if constexpr (requires { record.server_id; }) card.server_id = record.server_id;
    if constexpr (requires { record.online; }) card.online = record.online;
    if constexpr (requires { record.pannel, record.state; }) card.online = record.state;
    if constexpr (requires { record.guild_name; }) card.guild_name = record.guild_name;
    if constexpr (requires { record.guild_icon; }) card.guild_icon = record.guild_icon;
    if constexpr (requires { record.location; }) card.location = record.location;
    if constexpr (requires { card.image = record.image; }) card.image = record.image;
    if constexpr (requires { record.ornament_map; }) card.ornaments = record.ornament_map;
    if constexpr (requires { card.rank = record.rank_level_info; }) {
        card.rank = record.rank_level_info;
    } else if constexpr (requires { record.rank_level_info; }) {
        card.rank = S2C_PVPArenaRankLevelInfo{.rank_level_info = record.rank_level_info};
    }
    if constexpr (requires { record.suspended; }) card.suspended = record.suspended;
    return card;
}

// The card of the player himself.
PlayerCard OwnCard();

}  // namespace game
