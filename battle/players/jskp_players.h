#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/players/room_players.h"

namespace game {

struct JSKPPhaseVO;

// Monsters that a player may send, all of one kind: "wolf_2" are wolves of the highest colour.
struct EnemyCard {
    int32_t smid = 0;
    std::string enemy_id;

    bool operator==(const EnemyCard&) const = default;
};

// One who leads monsters against cities. The heroes who defend them are on the bench at first. Only gold
// counts: it comes with the time and with each city that falls, and pays for monsters and for better ones.
class JSKPPlayerInGameVO : public HandPlayerInGameVO {
  public:
    static constexpr int32_t most_enemy_cards = 10;

    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player,
                   const std::vector<std::string>& monsters);

    std::vector<std::string> monsters;                // that may come, without their colour
    tolvi::ConcurrentList<EnemyCard> enemy_backpack;  // in the order in which they came

    int32_t FullPopulationLevelLimit() override;
    bool HasEnoughRes() override { return true; }
    bool HeroBackpackIsFull() const override { return false; }
    bool AddToHeroBackpack(int32_t skin_id) override;
    void UpdateSoul() override;
    void UpdateTriggertDisplatch() override;
    Refusal PopLevelUp() override;
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    // In every frame. A full hand waits until a card has gone.
    void AddEnemyCard();
    void DestroyCityAddGold(int32_t city_phase);
    void UpdateMaxGold(int32_t phase_index);

  private:
    const JSKPPhaseVO* Phase(int32_t phase_index) const;

    int32_t make_enemy_current_time_index_ = -1;  // the frame of the next card; -1 never
    int32_t next_enemy_smid_ = 1;
};

class JSKPPlayerInGameManager : public RoomPlayerInGameManager {
  public:
    JSKPPlayerInGameManager();

    void InitData(int32_t battle_level, GameMode game_mode,
                  const std::vector<S2C_ReadyFinishPlayerState>& players, std::vector<std::string> monsters);

  private:
    std::vector<std::string> monsters_;
};

}  // namespace game
