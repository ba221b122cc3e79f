#include "battle/loop/battle_game_event_manager.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/draws.h"
#include "battle/modes/game_mechanics.h"
#include "config/managers/lookup.h"

namespace game {

void BattleGameEventManager::Init(GameMode game_mode) {
    game_mode_ = game_mode;
    current_wave_ = 0;
    triggers_.clear();
    for (const GameEventTriggerVO& trigger : BattleConfigManager::Instance().GameEventTriggers()) {
        triggers_[trigger.wave] = &trigger;
    }
}

void BattleGameEventManager::SetWave(int32_t wave, bool is_test) {
    if (wave == current_wave_) return;
    if (!is_test) current_wave_ = wave;
    const auto found = triggers_.find(wave);
    if (found == triggers_.end()) return;
    const GameEventTriggerVO& trigger = *found->second;
    const int32_t* event_id = DrawOne(trigger.event_ids);
    if (!event_id) return;
    const auto place = static_cast<int32_t>(event_id - trigger.event_ids.data());
    StartEvent(*event_id, ItemAt(trigger.event_counts, place));
}

void BattleGameEventManager::StartEvent(int32_t event_id, int32_t event_count) const {
    const GameEventParamVO* event = BattleConfigManager::Instance().GetEventParam(event_id);
    if (!event) return;
    const int32_t first = ItemAt(event->args, 0).ToInt();
    const int32_t second = ItemAt(event->args, 1).ToInt();
    const MechanicsPlace place{event->door_index, ItemAt(event->range, 0), ItemAt(event->range, 1),
                               game_mode_};
    switch (static_cast<GameEventType>(event->event_type)) {
        case GameEventType::Ice:
            return GameMechanicsFreezeHeroManager::Instance().SetRandomHero(first, second, event_count,
                                                                            event->enemy_id);
        case GameEventType::Door:
            return GameMechanicsTransferDoorManager::Instance().InstantiateDoor(second, first, place);
        case GameEventType::Enemy:
        case GameEventType::Enemy5:
        case GameEventType::Enemy7:
            return GameMechanicsInstantiateEnemyManager::Instance().InstantiateEnemy(event->enemy_id, place);
        case GameEventType::Healing:
            return GameMechanicsCureTrapManager::Instance().Instantiate(second, first, place);
        case GameEventType::Burrow:
            return GameMechanicsTransferDoorManager::Instance().InstantiateBurrow(10000000, first, place);
        default:
            return;
    }
}

}  // namespace game

INSTANCE(game::BattleGameEventManager)
