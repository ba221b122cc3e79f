#pragma once

#include "app/handlers/listener.h"
#include "base/singleton_component.h"
#include "engine/templates/fields.h"

namespace game {

class MainConfirmUI;
class RaidBattleTipsUI;
using RaidBattleConfirmUI = MainConfirmUI;

// Lies over the hud of a raid: questions to the player, and what he sees of the raid's end when the hud has
// gone.
class RaidBattleSceneCanvasUI : public tolvi::SingletonOnHierarchy<RaidBattleSceneCanvasUI, engine::View>,
                                Listener {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    engine::Widget<engine::SceneObject> lose_effect_gob;  // the field darkens, until the settlement goes on
    engine::Widget<RaidBattleTipsUI> raidBattleTipsUI;
    engine::Widget<RaidBattleConfirmUI> raidBattleConfirmUI;

  private:
    void ShowLoseEffect() { lose_effect_gob.SetActive(true); }
};

}  // namespace game
