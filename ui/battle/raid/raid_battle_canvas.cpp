#include "ui/battle/raid/raid_battle_canvas.h"

#include <algorithm>

#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "engine/scene/runtime.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/raid/raid_battle_tips_ui.h"

namespace game {

FIELDS(RaidBattleSceneCanvasUI, Hidden(lose_effect_gob), raidShareUI, raidBattleTipsUI, raidBattleConfirmUI);

void RaidBattleSceneCanvasUI::OnCreate() {
    SingletonOnHierarchy::OnCreate();
    Listen(EVENT_DEFINE::RAID_PHASE_THREE_LOSE_EFFECT,
           engine::Bind<&RaidBattleSceneCanvasUI::ShowLoseEffect>(this));
}

void RaidBattleSceneCanvasUI::OnStep() {
    constexpr double second = 1;  // so often rooms tell each other
    const double now = engine::Runtime::Current().Clock().total;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (!battle.is_raid() || now < heard_at_ + second) return;
    heard_at_ = now;
    RaidShareUI::Damage damage;
    const auto rooms = static_cast<int32_t>(battle.room_states.size());
    for (int32_t room = 0; room < rooms; ++room)
        damage.push_back(RaidSyncMeaasgeManager::Instance().GetPlayerTotalDamageSTA(room));
    const bool is_told = std::ranges::any_of(damage, [](const auto& room) { return !room.empty(); });
    if (is_told) HearShares(std::move(damage));
}

}  // namespace game
