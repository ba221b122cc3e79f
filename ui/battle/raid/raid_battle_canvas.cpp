#include "ui/battle/raid/raid_battle_canvas.h"

#include "battle/raid/raid_events.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/raid/raid_battle_tips_ui.h"

namespace game {

FIELDS(RaidBattleSceneCanvasUI, Hidden(lose_effect_gob), raidBattleTipsUI, raidBattleConfirmUI);

void RaidBattleSceneCanvasUI::OnCreate() {
    SingletonOnHierarchy::OnCreate();
    Listen(EVENT_DEFINE::RAID_PHASE_THREE_LOSE_EFFECT,
           engine::Bind<&RaidBattleSceneCanvasUI::ShowLoseEffect>(this));
}

}  // namespace game
