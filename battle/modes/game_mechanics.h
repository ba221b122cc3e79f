#pragma once

#include <cstdint>
#include <string>

#include "base/singleton.h"
#include "config/constants/game_mode.h"

namespace game {

// What an event of a wave may bring. Places on a path are drawn between `min` and `max`.
struct MechanicsPlace {
    int32_t door_index = 0;
    int32_t min = 0;
    int32_t max = 0;
    GameMode game_mode = GameMode::no_in_game;
};

class GameMechanicsFreezeHeroManager : public tolvi::WorldSingleton<GameMechanicsFreezeHeroManager> {
  public:
    // For so many frames, or until somebody has broken the ice.
    void SetRandomHero(int32_t freeze_time, int32_t freeze_hp, int32_t count,
                       const std::string& enemy_config_id);
};
class GameMechanicsTransferDoorManager : public tolvi::WorldSingleton<GameMechanicsTransferDoorManager> {
  public:
    void InstantiateDoor(int32_t duration_time, int32_t freeze_hp, const MechanicsPlace& place);
    void InstantiateBurrow(int32_t duration_time, int32_t freeze_hp, const MechanicsPlace& place);
};
class GameMechanicsInstantiateEnemyManager
    : public tolvi::WorldSingleton<GameMechanicsInstantiateEnemyManager> {
  public:
    void InstantiateEnemy(const std::string& enemy_id, const MechanicsPlace& place);
};
class GameMechanicsCureTrapManager : public tolvi::WorldSingleton<GameMechanicsCureTrapManager> {
  public:
    void Instantiate(int32_t duration_time, int32_t freeze_hp, const MechanicsPlace& place);
};

}  // namespace game
