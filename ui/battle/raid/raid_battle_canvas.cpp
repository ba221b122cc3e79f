#include "ui/battle/raid/raid_battle_canvas.h"

#include "battle/raid/raid_events.h"

namespace game {

FIELDS(RaidBattleSceneCanvasUI, Hidden(lose_effect_gob));

void RaidBattleSceneCanvasUI::OnCreate() {
    SingletonOnHierarchy::OnCreate();
    Listen(EVENT_DEFINE::RAID_PHASE_THREE_LOSE_EFFECT,
           engine::Bind<&RaidBattleSceneCanvasUI::ShowLoseEffect>(this));
}

}  // namespace game
