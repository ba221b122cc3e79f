#include "battle/loop/battle_start.h"

#include "config/managers/battles/map_data_config_manager.h"

namespace game {

BattleMap::BattleMap(const MapDataConfigVO& file) {
    if (file.di_tai) pads = file.di_tai->diTaiConfigVOs;
    if (file.level_door) door_group = file.level_door->door_group;
    if (file.pet_pos) pet_pos = file.pet_pos->pet_pos;
    const CustomMapPointsData points(file);
    paths = MapPaths(points.path_array, points.path_array_query);
}

}  // namespace game
