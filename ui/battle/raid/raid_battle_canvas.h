#pragma once

#include <utility>

#include "app/handlers/listener.h"
#include "base/singleton_component.h"
#include "engine/templates/fields.h"
#include "ui/battle/raid/raid_share_ui.h"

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
    void OnStep() override;

    // Shows what each player has done. Kept from the last event, as the battle forgets it when it ends.
    void ShowShares() {
        if (!damage_.empty()) raidShareUI->Open(damage_);
    }
    void HearShares(RaidShareUI::Damage damage) { damage_ = std::move(damage); }

    engine::Widget<engine::SceneObject> lose_effect_gob;  // the field darkens, until the settlement goes on
    engine::Widget<RaidShareUI> raidShareUI;
    engine::Widget<RaidBattleTipsUI> raidBattleTipsUI;
    engine::Widget<RaidBattleConfirmUI> raidBattleConfirmUI;

  private:
    void ShowLoseEffect() { lose_effect_gob.SetActive(true); }

    RaidShareUI::Damage damage_;
    double heard_at_ = 0;  // seconds of the runtime
};

}  // namespace game
