#include "ui/world_boss/pve_new_max_damage_ui.h"

#include "app/text/number_texts.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(PveNewMaxDamageUI, txt_damage, btn_close);
FIELDS(PveBattleSceneCanvasUI, pveNewMaxDamageUI);

void PveNewMaxDamageUI::Open(const engine::BigInt& damage) {
    Object().SetActive(true);
    txt_damage->SetValue(NumberTexts::GetSimpleValue(damage));
}

}  // namespace game
