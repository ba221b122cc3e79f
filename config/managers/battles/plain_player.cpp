/*
 * Builds the records of players and robots that a battle starts from, and works out what follows
 * from them. PlainPlayer sets the common defaults, PlainRobot starts from those and adds grown
 * heroes, and PlainDuellist carries a finished room record over into the form for duels. The
 * functions keep no state, so each result depends on the arguments alone.
 */
#include "config/managers/battles/plain_player.h"

#include <algorithm>
#include <utility>

#include "config/managers/lookup.h"

namespace game {

S2C_RoomPlayerState PlainPlayer(int32_t session_id, std::string name, S2C_ImageInfo image, int32_t level) {
    constexpr int32_t usual_skin = 1200001;  // of the map
    // The fields not named here keep their defaults. The robot level of -1 is what PlainRobot
    // replaces with a real one.
    return {.session_id = session_id,
            .name = std::move(name),
            .image = std::move(image),
            .level = level,
            .guild_name = "empty",
            .guild_icon = "empty",
            .skill_info = {.id = -1},
            .is_ready = true,
            .is_blue_team = true,
            .robot_level = -1,
            .map_skin = {.id = usual_skin},
            .wealth_warehouse_level = -1};
}

S2C_PVPReadyFinishPlayerState PlainDuellist(const S2C_RoomPlayerState& player) {
    S2C_RecommondBattleArrays team;
    // Without heroes the list of line-ups stays empty, instead of holding one line-up with nobody
    // in it.
    if (!player.lineup_hero_info_map.Empty())
        team.recommond_battle_arrays = {{.hero_ids = player.lineup_hero_info_map.Keys()}};
    return {.session_id = player.session_id,
            .name = player.name,
            .image = player.image,
            .level = player.level,
            .is_blue_team = player.is_blue_team,
            .is_leader = player.is_leader,
            .ban_pool_card_list = player.ban_pool_card_list,
            .ornament_map = player.ornament_map,
            .pet = player.pet,
            .robot_level = player.robot_level,
            .map_skin = player.map_skin,
            .peerage_info = player.peerage_info,
            .gve_hero_list = player.gve_hero_list,
            .total_quality = player.total_quality,
            .room_id = player.room_id,
            .recommond_arrays = std::move(team),
            .wealth_warehouse_level = player.wealth_warehouse_level};
}

S2C_RoomPlayerState PlainRobot(int32_t session_id, std::string name, int32_t robot_level,
                               const GveBotConfigVO* plan, const std::vector<int32_t>& basic_cards,
                               int32_t battle_level) {
    S2C_RoomPlayerState robot = PlainPlayer(session_id, std::move(name), {}, 0);
    robot.robot_level = robot_level;
    // One record serves all heroes: the plan sets its level and quality first, then `add` changes
    // just the id and stores a copy. Without a plan it keeps its default growth.
    S2C_BattleHeroInfo grown;
    const auto add = [&](int32_t hero) {
        grown.id = hero;
        robot.gve_hero_list[hero] = grown;
    };
    if (plan) {
        for (int32_t i = 0; i < std::ssize(plan->map_level); ++i) {
            // Leaves at the first step above the battle's level, so map_level has to ascend. With
            // steps 1, 5, 10 and battle level 7, the values at index 1 stay; below the first step
            // nothing is set.
            if (plan->map_level[static_cast<size_t>(i)] > battle_level) break;
            grown.level = ItemAt(plan->hero_level, i);
            grown.quality = ItemAt(plan->hero_quality, i);
        }
        for (const GveBotHeroConfigVO& row : plan->gve_bot_hero_config) {
            add(row.hero_config_id);
        }
    }
    // Comes after the plan, so these cards get the same growth. A hero who is in both lists still
    // has one entry, as the map is keyed by hero.
    for (const int32_t hero : basic_cards) add(hero);
    return robot;
}

int32_t NextRobotLevel(int32_t last_level, bool is_won) {
    constexpr int32_t slowest = 1, quickest = 5;
    // One step up after a win and down after a loss: 3 becomes 4 or 2, while 5 stays 5 after a win
    // and 1 stays 1 after a loss.
    return std::clamp(last_level + (is_won ? 1 : -1), slowest, quickest);
}

std::vector<int32_t> SeasonHeroesOf(const std::vector<S2C_ReadyFinishPlayerState>& players) {
    std::vector<int32_t> heroes;
    for (const S2C_ReadyFinishPlayerState& one : players) {
        for (const int32_t hero : one.player.gve_hero_list.Keys()) {
            // Keeps the order in which heroes are first met, which a set ordered by id would not.
            if (!Has(heroes, hero)) heroes.push_back(hero);
        }
    }
    return heroes;
}

}  // namespace game
