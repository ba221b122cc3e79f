#pragma once

#include "app/handlers/listener.h"
#include "base/singleton_component.h"
#include "engine/templates/fields.h"

namespace game {

class RaidBattleSceneCanvasUI : public tolvi::SingletonOnHierarchy<RaidBattleSceneCanvasUI, engine::View>,
                                Listener {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    engine::Widget<engine::SceneObject> lose_effect_gob;  // the field darkens, until the settlement goes on

  private:
    void ShowLoseEffect() { lose_effect_gob.SetActive(true); }
};

}  // namespace game
