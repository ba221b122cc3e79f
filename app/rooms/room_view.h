#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/people/player_card.h"
#include "net/messages/battle_records.h"
#include "net/messages/shared_records.h"

namespace game {

// Somebody in a room.
struct RoomMemberView {
    PlayerCard card;  // a level of 0 isn't told
    int32_t guild_id = 0;
    bool is_ready = false;
    bool is_new = false;  // to the game
    bool is_allow_speed_up = false;
    S2C_SkillInfo skill{.id = -1};
    S2C_BattlePet pet;
    std::vector<int32_t> vip_types;
};

// A room, whatever the record of its mode looks like: what screens show of it and rules ask. Made by ViewOf.
struct RoomView {
    int32_t room_id = 0;  // 0: none
    int32_t level = 0;
    int32_t leader = 0;  // session id
    std::string room_name;
    std::string pwd;  // told to the leader
    bool has_password = false;
    bool is_60fps = false;
    bool is_new_room = false;        // for players who are new
    bool is_match = false;           // looks for opponents
    int32_t key_goods_id = 0;        // the key that it was opened with; below 1: none
    bool select_apply_flag = false;  // who wants to come in has to ask
    int32_t mainland_level = 0;
    // What its leader has chosen to make the battle shorter.
    bool has_short_interval = false, has_fast_enemies = false;
    std::vector<RoomMemberView> members;
    std::vector<int32_t> sites;  // who sits where; 0: nobody

    const RoomMemberView* Find(int32_t player) const {
        const auto member = std::ranges::find_if(
            members, [&](const auto& member) { return member.card.session_id == player; });
        return player == 0 || member == members.end() ? nullptr : &*member;
    }
    // Null for an empty seat.
    const RoomMemberView* At(size_t seat) const { return seat < sites.size() ? Find(sites[seat]) : nullptr; }
    bool IsAllReady() const { return std::ranges::all_of(members, &RoomMemberView::is_ready); }
    // How many of them are of this guild.
    int32_t GetGuildAddonPlayerCount(int32_t guild) const {
        return static_cast<int32_t>(std::ranges::count(members, guild, &RoomMemberView::guild_id));
    }
};

template <class Record>
RoomMemberView ViewOfMember(const Record& record) {
    RoomMemberView member{.card = CardOf(record)};
    member.is_ready = record.is_ready;
    member.pet = record.pet;
    member.vip_types = record.vip_types;
    if constexpr (requires { record.guild_id; }) member.guild_id = record.guild_id;
    if constexpr (requires { record.is_new; }) member.is_new = record.is_new;
    if constexpr (requires { record.is_allow_speed_up; }) member.is_allow_speed_up = record.is_allow_speed_up;
    if constexpr (requires { record.skill_info; }) member.skill = record.skill_info;
    return member;
}

// Of the room records of all modes, whose fields have nearly the same names.
template <class Record>
RoomView ViewOf(const Record& record) {
    RoomView view{.room_id = record.room_id};
    if constexpr (requires { record.leader_id; }) {
        view.leader = record.leader_id;
    } else {
        view.leader = record.room_leader_session_id;
    }
    if constexpr (requires { record.level; }) view.level = record.level;
    if constexpr (requires { record.difficulty; }) view.level = record.difficulty;
    if constexpr (requires { record.battle_id; }) view.level = record.battle_id;
    if constexpr (requires { record.room_name; }) view.room_name = record.room_name;
    if constexpr (requires { record.pwd; }) {
        view.pwd = record.pwd;
        view.has_password = record.has_password;
    }
    if constexpr (requires { record.is_60fps; }) view.is_60fps = record.is_60fps;
    if constexpr (requires { record.is_new_room; }) view.is_new_room = record.is_new_room;
    if constexpr (requires { record.is_match; }) view.is_match = record.is_match;
    if constexpr (requires { record.index_to_key_info; }) {
        constexpr int32_t first_key = 1;
        const auto* key = record.index_to_key_info.Find(first_key);
        if (key) view.key_goods_id = key->goods_id;
        view.select_apply_flag = record.select_apply_flag;
        view.mainland_level = record.mainland_level;
    }
    if constexpr (requires { record.select_speed_up_arr; }) {
        const std::vector<int32_t>& chosen = record.select_speed_up_arr;
        view.has_short_interval = !chosen.empty() && chosen[0] == 1;
        view.has_fast_enemies = chosen.size() > 1 && chosen[1] == 1;
    }
    const auto take = [&view](const auto& members) {
        for (const auto& member : members) view.members.push_back(ViewOfMember(member));
    };
    if constexpr (requires { record.players; }) {
        take(record.players);
    } else {
        take(record.player_state_list);
    }
    if constexpr (requires { record.sites; }) {
        view.sites = record.sites;
    } else {
        for (const RoomMemberView& member : view.members) view.sites.push_back(member.card.session_id);
    }
    return view;
}

}  // namespace game
