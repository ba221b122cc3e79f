/*
 * Sorts enemy kinds into bosses and others, copies an enemy's row into the record that units
 * share, and writes a unit's place, facing and size.
 */
#include "battle/units/unit_records.h"

#include "config/records/enemies.h"

namespace game {

namespace {

bool IsNearlyZero(engine::FixedVec3 direction) {
    // Compares the squared length, which spares a root: 0.003 gives 0.000009 and counts as zero,
    // 0.004 gives 0.000016 and does not.
    return Dot(direction, direction) < engine::Fixed::Of("0.00001");
}

}  // namespace

// Expects the bare kind, as enemy_type() gives it: with the clone bit, WAVE_BOSS is 131076 and
// matches no case. NORMAL_BOSS, GOLD_BOSS and SOUL_BOSS are among those that answer false.
bool EnemyType::IsBoss(int32_t type) {
    switch (type) {
        case WAVE_BOSS:
        case FINAL_BOSS_1:
        case FINAL_BOSS_2:
        case EQUIT_CHARGING_BOSS:
        case EQUIT_BOSS:
        case SMELT_EQUIP_BOSS:
        case ALCHEMY_EQUIP_BOSS:
            return true;
        default:
            return false;
    }
}

EnemyConfigData::EnemyConfigData(const EnemyVO& enemy)
    : config_id(enemy.id),
      hp(enemy.hp),
      life_time(enemy.life_time),
      armor(enemy.armor),
      coin(enemy.coin),
      move_speed(enemy.move_speed),
      size(enemy.size),
      move_type(enemy.move_type),
      control_protect_time(enemy.control_protect_time),
      resist_c_time(enemy.resist_c_time),
      drop_args(enemy.drop_args),
      prefab(enemy.prefab),
      immunity_damage_style(enemy.immunity_damage_style),
      level(enemy.level) {}

void UnitTransform::SetValue(engine::FixedVec3 position, engine::FixedVec3 forward) {
    Position = position;
    // A unit that stands still thus keeps its last facing.
    if (!IsNearlyZero(forward)) Forward = forward;
}

void UnitTransform::SetValue(engine::FixedVec3 position, engine::FixedVec3 forward, engine::FixedVec3 scale) {
    SetValue(position, forward);
    Scale = scale;
}

}  // namespace game
