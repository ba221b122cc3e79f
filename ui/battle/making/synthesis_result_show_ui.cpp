#include "ui/battle/making/synthesis_result_show_ui.h"

#include <string>

#include "engine/templates/fields.h"

namespace game {

FIELDS(SynthesisResultShowUI, face, equip_name, effect_text, obj_is_success, obj_is_fail, obj_is_made,
       In(points_gob, points_text), btn_close);

void SynthesisResultShowUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&SynthesisResultShowUI::Close>(this));
}

void SynthesisResultShowUI::Open(const EquipmentLook& made, Making how) {
    if (!made.IsKnown()) return;
    Object().SetActive(true);
    face->Show(made);
    equip_name->SetValue(made.name);
    equip_name->SetColor(made.Color());
    effect_text->SetValue(made.Effect());
    points_gob.SetActive(made.points > 0);
    points_text->SetValue(std::to_string(made.points));
    obj_is_success.SetActive(how == Making::Better);
    obj_is_fail.SetActive(how == Making::Alike);
    obj_is_made.SetActive(how == Making::ByRecipe);
}

}  // namespace game
