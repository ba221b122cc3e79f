#include "ui/battle/units/load_ecs_prefab.h"

#include <utility>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/mode_family.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/scene/component.h"
#include "engine/scene/kept_component.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

namespace {

class UnitPreparer final : public engine::Component {
  public:
    void Start(std::set<std::string> keys, std::shared_ptr<engine::Operation> operation) {
        StartRoutine(Run(std::move(keys), std::move(operation)));
    }

  private:
    engine::Routine Run(std::set<std::string> keys, std::shared_ptr<engine::Operation> operation) {
        constexpr int in_a_frame = 6;
        int made = 0;
        for (const std::string& key : keys) {
            if (made++ % in_a_frame == 0) co_await engine::NextFrame();
            UnitFigures::Instance().Find(key);
            operation->SetProgress(static_cast<float>(made) / static_cast<float>(keys.size()));
        }
        co_await engine::NextFrame();
        operation->Succeed();
    }
};

}  // namespace

std::set<std::string> UnitsOfBattle() {
    const BattleConfigManager& battle = BattleConfigManager::Instance();
    std::set<std::string> keys;
    for (const auto& [id, enemy] : battle.GetAllEnemys()) keys.insert(enemy.prefab);
    // There the player may call those of other levels, too.
    if (IsTraining(battle.game_mode())) {
        for (const PrefabVO& unit : EcsPrefabConfigManager::Instance().GetAllPrefabs()) keys.insert(unit.key);
    }
    for (const SummonActorVO* summon : EnemyConfigManager::Instance().GetAllECSSummonSoliderConfig()) {
        keys.insert(summon->prefab);
    }
    return keys;
}

std::shared_ptr<engine::Operation> LoadEcsPrefab(std::set<std::string> keys) {
    auto operation = std::make_shared<engine::Operation>();
    engine::KeptComponent<UnitPreparer>().Start(std::move(keys), operation);
    return operation;
}

}  // namespace game
