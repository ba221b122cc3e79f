#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "battle/players/player_in_game_manager.h"
#include "net/messages/tower_records.h"

namespace game {

// What the table of a tower says.
struct TowerTable {
    int32_t (*population)(int32_t tower_level);
    int32_t (*relic_trigger)(int32_t relic);  // -1 none
};

// A player who climbs a tower, in one of the two modes that have them: the heroes, health and relics of the
// climb come from the server, and the population is that of the floor.
class TowerPlayerInGameVO : public PlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_TowerBattlePlayerInfo& info,
                   const TowerTable& table);

    int32_t hp = 0;
    std::vector<int32_t> buffs;
    std::map<int32_t, int32_t> collections;                         // relics by id, and how many
    tolvi::OrderedMap<int32_t, S2C_TowerBattleHeroInfo> hero_dict;  // by base hero

    // Starts what the relics do.
    void CollectionsAddTrigger(const TowerTable& table);

    // Another card in the place of one that is not on the field.
    void ChangeCardPool(int32_t remove_skin_id, int32_t new_skin_id);

    int32_t FullPopulationLevelLimit() override { return full_population_level_limit_; }
    void SetPopulationData() override;
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

  private:
    int32_t full_population_level_limit_ = 0;
};

class TowerPlayerInGameManager : public PlayerInGameManager {
  public:
    TowerPlayerInGameManager();

    void InitData(int32_t battle_level, GameMode game_mode,
                  const std::vector<S2C_TowerBattlePlayerInfo>& players);
    void CollectionsAddTrigger();

  protected:
    explicit TowerPlayerInGameManager(const TowerTable& table);

  private:
    const TowerTable& table_;
};

// The same with a table of its own.
class StonePlayerInGameManager : public TowerPlayerInGameManager {
  public:
    StonePlayerInGameManager();
};

}  // namespace game
