#include "ui/battle/jskp/door_items.h"

#include <utility>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/jskp/jskp_waves.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/base/target_follower.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/jskp/enemy_cards.h"

namespace game {

FIELDS(JSKPMakeEmenyDoorItem, Hidden(door_effect), Hidden(In(icon_parent, icon)));

std::optional<engine::Vec3> GateOfLane(int32_t lane) {
    constexpr int32_t own_seat = 0;  // nobody else is there
    const int32_t level = BattleUserDBManager::Instance().userDB.battle_level;
    const std::vector<int32_t>& doors = JSKPBattleConfigManager::Instance().GetDoors(level, lane);
    const auto gate = BattleField::Instance().FindGate(own_seat, ItemAt(doors, 0));
    return gate ? std::optional(gate->place) : std::nullopt;
}

engine::Vec3 SignOfGate(engine::Vec3 gate) {
    constexpr float above = 3.4f;  // metres: higher than the gate
    return gate + engine::Vec3(0, above, 0);
}

void JSKPMakeEmenyDoorItem::SetLane(int32_t lane) {
    lane_ = lane;
    const std::optional<engine::Vec3> gate = GateOfLane(lane);
    if (!gate) return;
    for (const Widget<SceneObject>& sign : {icon_parent, door_effect})
        TargetFollower::On(sign)->Follow(SignOfGate(*gate));
}

void JSKPMakeEmenyDoorItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::JSKP_SHOW_DOOR_EFFECT,
           Callback<void(bool)>([this](bool is_wanted) { door_effect.SetActive(is_wanted); }));
}

void JSKPMakeEmenyDoorItem::OnStep() {
    BasicUIScreen::OnStep();
    const auto lanes = JSKPMakeEnemyManager::Instance().waiting_enemies.Get();
    const std::string& waiting = ItemAt(*lanes, lane_);
    if (std::exchange(waiting_, waiting) == waiting) return;
    const EnemyVO* enemy = waiting.empty() ? nullptr : BattleConfigManager::Instance().FindEnemy(waiting);
    icon_parent.SetActive(enemy);
    if (!enemy) return;
    const EnemyPrefabVO* look = EnemyConfigManager::Instance().GetEnemyPrefabVO(enemy->prefab);
    engine::ShowAsset(icon, FieldOf(look, &EnemyPrefabVO::enemy_icon));
}

}  // namespace game
