#include "battle/units/unit_records.h"

#include "config/records/enemies.h"

namespace game {

namespace {

bool IsNearlyZero(engine::FixedVec3 direction) {
    return Dot(direction, direction) < engine::Fixed::Of("0.00001");
}

}  // namespace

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
    if (!IsNearlyZero(forward)) Forward = forward;
}

void UnitTransform::SetValue(engine::FixedVec3 position, engine::FixedVec3 forward, engine::FixedVec3 scale) {
    SetValue(position, forward);
    Scale = scale;
}

}  // namespace game
