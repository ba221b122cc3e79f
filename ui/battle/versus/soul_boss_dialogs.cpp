#include "ui/battle/versus/soul_boss_dialogs.h"

#include <optional>

#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/units/speech_bubble.h"

namespace game {

void SoulBossDialogs::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::PVP_SOUL_CREATE_DIALLOG, engine::Bind<&SoulBossDialogs::CreateSoulBossDialog>(this));
}

void SoulBossDialogs::Exit() {
    StagePart::Exit();
    soul_boss_dialog_.clear();
}

void SoulBossDialogs::CreateSoulBossDialog(int32_t smid, engine::FixedVec3, engine::Fixed height) {
    const SoulBossDialogItemCom dialog{.height = BattleField::Instance().ToWorld(height)};
    if (!soul_boss_dialog_.insert_or_assign(smid, dialog).second) return;
    Listen(EVENT_DEFINE::PVP_SHOW_SOUL_MESSAGE(smid),
           engine::Callback<void(std::string)>([this, smid](const std::string& text) {
               soul_boss_dialog_[smid].text = text;
               soul_boss_dialog_[smid].seconds = 0;
           }));
}

void SoulBossDialogs::Draw(const StageFrame& frame) {
    for (auto& [smid, dialog] : soul_boss_dialog_) {
        if (dialog.text.empty()) continue;
        const std::optional<engine::Vec3> foot = BattleUnits::Instance().GetSoldierGraphPos(smid);
        if (!foot) {  // it has fallen
            dialog.text.clear();
            continue;
        }
        dialog.seconds += frame.seconds;
        const auto head = frame.ToScreen(*foot + engine::Vec3(0, dialog.height, 0));
        if (head && !DrawSpeech(frame, *head, dialog.text, dialog.seconds)) dialog.text.clear();
    }
}

}  // namespace game

INSTANCE(game::SoulBossDialogs)
