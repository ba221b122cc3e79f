#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "battle/players/player_in_game_manager.h"
#include "net/messages/tower.h"

namespace game {

// What the table of a tower says.
struct TowerRules {
    std::map<int32_t, int32_t> population;     // by the player's level in the tower
    std::map<int32_t, int32_t> relic_trigger;  // by relic
};

// A player who climbs a tower, in one of the two modes that have them: the heroes, health and relics of the
// climb come from the server, and the population is that of the floor.
class TowerPlayerInGameVO : public PlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_TowerBattlePlayerInfo& info,
                   const TowerRules& rules);

    int32_t hp = 0;
    std::vector<int32_t> buffs;
    std::map<int32_t, int32_t> collections;                         // relics by id, and how many
    tolvi::OrderedMap<int32_t, S2C_TowerBattleHeroInfo> hero_dict;  // by base hero

    // Starts what the relics do.
    void CollectionsAddTrigger(const TowerRules& rules);

    int32_t FullPopulationLevelLimit() override { return full_population_level_limit_; }
    void SetPopulationData() override;
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

  private:
    int32_t full_population_level_limit_ = 0;
};

// One manager for each of the two modes, which read different tables.
class TowerPlayerInGameManager : public PlayerInGameManager {
  public:
    TowerPlayerInGameManager();

    void InitData(int32_t battle_level, GameMode game_mode,
                  const std::vector<S2C_TowerBattlePlayerInfo>& players, TowerRules tower);
    void CollectionsAddTrigger();

  private:
    TowerRules tower_;
};
class StonePlayerInGameManager : public TowerPlayerInGameManager {};

}  // namespace game
