#include "ui/battle/formations/operation_magic_formation_item.h"

#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(OperationMagicFormationItem, face, name_text);

void OperationMagicFormationItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&OperationMagicFormationItem::ShowTips>(this);
}

void OperationMagicFormationItem::SetData(const MagicFormation& formation) {
    const bool is_there = formation && formation->magic_formation_vo;
    Object().SetActive(is_there);
    if (!is_there) return;
    look_ = EquipmentLook::OfFormation(*formation->magic_formation_vo, formation->level);
    if (!formation->HasEffect()) look_.text = TextOf("FORMATION_FULL_IDLE");
    face->Show(look_);
    name_text->SetValue(look_.name);
}

void OperationMagicFormationItem::ShowTips() {
    if (const BattleHud* hud = BattleHud::Current()) hud->Explain(look_.name, look_.text, look_.icon, face);
}

}  // namespace game
