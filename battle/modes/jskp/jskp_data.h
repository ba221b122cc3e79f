#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "battle/modes/coop_data.h"
#include "battle/modes/crystal.h"

namespace game {

struct JSKPPhaseVO;

// What morale does to the defenders: they are stronger while it's low, and weaker while it's high.
enum class MonsterMood : uint8_t { Low, Usual, High };

// The other side of a siege: the player's monsters take one city after the other from the heroes, as long as
// their morale lasts. Each city that falls lifts it.
class JSKPGameDataInBattleManager : public CoopData,
                                    public tolvi::WorldSingleton<JSKPGameDataInBattleManager> {
  public:
    void Init(const BattleStart& start);
    void Gameover(bool is_blue_win) override;
    void SetEnemyLimit() override {}
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    // The city under attack. It begins with the last one and ends with 0.
    int32_t phase_index() const { return phase_index_; }
    int32_t max_phase() const { return max_phase_; }
    int32_t GetCurrentHP() const { return city_.left; }
    int32_t GetAllHP() const { return city_.total; }
    int32_t current_morale() const { return current_morale_; }
    int32_t total_morale() const { return total_morale_; }
    MonsterMood Mood() const;
    // Monsters that have passed this x strike the city.
    int32_t CityLine() const { return city_line_; }

  private:
    int32_t BlackStoreWave() const override;
    void Tell(bool is_win, QuitType quit) const override;
    void OnWaveStart(int32_t, int32_t) override {}
    void OnFrameUpdateCustom(int32_t time_index) override;
    void OnGameOverTimeReached() override;
    void PlayerUnderAttack(bool, int32_t attacked_hp) { city_.TakeDamage(attacked_hp); }

    const JSKPPhaseVO* Phase() const;
    void Attack(int32_t phase_index);
    void TakeCity();
    void AddMorale(int32_t session_id);
    int32_t MoraleLevel() const;
    void CheckMoraleLevel();

    Crystal city_;  // the one under attack
    tolvi::Cell<int32_t> phase_index_ = 0, max_phase_ = 0;
    int32_t city_line_ = 0;
    tolvi::Cell<int32_t> current_morale_ = 0, total_morale_ = 0;
    int32_t next_reduce_time_index_ = -1;  // the frame in which morale sinks again
    int32_t current_morale_level_ = -1;    // that whose trigger works
    int32_t morale_trigger_caster_id_ = 0;
};

}  // namespace game
