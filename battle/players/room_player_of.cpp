#include "battle/players/room_player_of.h"

#include "config/managers/heroes/hero_utils.h"

namespace game {

namespace {

constexpr int32_t no_wealth = -1;  // level of the warehouse

// What at least two of them say.
template <class Player>
S2C_RoomPlayerState SharedFieldsOf(const Player& player) {
    S2C_RoomPlayerState state;
    state.session_id = player.session_id;
    state.name = player.name;
    state.image = player.image;
    state.level = player.level;
    state.ornament_map = player.ornament_map;
    state.room_id = player.room_id;
    state.pet = player.pet;
    state.gve_hero_list = player.gve_hero_list;
    if constexpr (requires { player.guild_id; }) {
        state.guild_name = player.guild_name;
        state.guild_icon = player.guild_icon;
        state.guild_id = player.guild_id;
    }
    if constexpr (requires { player.robot_level; }) {
        state.is_blue_team = player.is_blue_team;
        state.is_leader = player.is_leader;
        state.ban_pool_card_list = player.ban_pool_card_list;
        state.robot_level = player.robot_level;
        state.map_skin = player.map_skin;
        state.total_quality = player.total_quality;
    }
    return state;
}

}  // namespace

S2C_RoomPlayerState RoomPlayerOf(const S2C_WinOrDieRoomPlayerState& player) {
    constexpr int32_t usual_skin = 1200001;  // of the map
    S2C_RoomPlayerState state = SharedFieldsOf(player);
    state.is_blue_team = true;
    state.map_skin = {.id = usual_skin};
    state.peerage_info = player.peerage_info;
    state.wealth_warehouse_level = no_wealth;
    return state;
}

S2C_RoomPlayerState RoomPlayerOf(const S2C_ZombieRoomPlayerState& player) {
    S2C_RoomPlayerState state = SharedFieldsOf(player);
    state.skill_info = player.skill_info;
    state.lineup_hero_info_map = player.lineup_hero_info_map;
    state.equips = player.equips;
    state.equip_combine_list = player.equip_combine_list;
    state.endless_talent_skill_map = player.endless_talent_skill_map;
    state.hero_soul_unblock = player.hero_soul_unblock;
    state.hero_soul_map = player.hero_soul_map;
    state.triggers = player.triggers;
    state.wealth_warehouse_level = no_wealth;
    return state;
}

S2C_RoomPlayerState RoomPlayerOf(const S2C_PVPReadyFinishPlayerState& player) {
    S2C_RoomPlayerState state = SharedFieldsOf(player);
    state.rank_level_info = player.rank_level_info;
    state.peerage_info = player.peerage_info;
    state.wealth_warehouse_level = player.wealth_warehouse_level;
    const S2C_RecommondBattleArrays& line_ups = player.recommond_arrays;
    const auto chosen = static_cast<size_t>(line_ups.selected_id);
    const D2D_LineHeroInfo without_pad{.position = -1};  // teams for duels have no places
    if (chosen < line_ups.recommond_battle_arrays.size()) {
        for (const int32_t hero : line_ups.recommond_battle_arrays[chosen].hero_ids) {
            state.lineup_hero_info_map[HeroUtils::GetHeroOriginalId(hero)] = without_pad;
        }
    }
    return state;
}

}  // namespace game
