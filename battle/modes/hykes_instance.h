#pragma once

#include <cstdint>

#include "battle/combat/heroes/basic_hero.h"
#include "engine/core/ref.h"

namespace game {

struct HykesDataVO;

// Follows a perk whose strength depends on the board: on how many enemies there are, or on which heroes stand
// there. What has changed counts from the next tick on. Battles leave that to the perks' triggers: one of
// these would take an id that other clients don't.
class HykesInGameInstance {
  public:
    // As the types of perks say.
    enum class Kind : int32_t {
        AddForever = 1,
        HeroColor,
        WindOfRecovery,
        HeroStar,
        HeroEquip,
        HeroEveryFetter,
        HeroFetterCount,
        Enemy,
        HeroStyle
    };

    // Takes an id: what the perk does comes from it.
    HykesInGameInstance(Kind kind, int32_t session_id, int32_t hykes_id);
    ~HykesInGameInstance();
    HykesInGameInstance(const HykesInGameInstance&) = delete;
    HykesInGameInstance& operator=(const HykesInGameInstance&) = delete;

    void CheckUpdate();
    int32_t hykes_id() const { return hykes_id_; }
    int32_t GetBuffId() const { return buff_id_; }  // -1: none

  private:
    void HeroChanged(engine::Ref<BasicHero>) { need_update_ = true; }
    void UpdateEnemyCount(int32_t blue, int32_t red);
    void UpdateHykesBuff();
    // The buff of the highest threshold that so many reach; -1 without one.
    int32_t BuffFor(int32_t count) const;
    int32_t BuffOfStyles() const;

    const Kind kind_;
    const int32_t session_id_, hykes_id_, hykes_caster_id_;
    const HykesDataVO* const perk_;  // null: the table has none
    int32_t buff_id_ = -1;
    int32_t enemy_count_ = 0;  // on the player's side
    bool need_update_ = false;
};

}  // namespace game
