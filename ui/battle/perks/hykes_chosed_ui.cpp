#include "ui/battle/perks/hykes_chosed_ui.h"

#include "app/text/text_of.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/battle/perks/perk_icon.h"

namespace game {

FIELDS(HykesChosedUI, btn_close, icon, name_text, desc_text);

void HykesChosedUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&HykesChosedUI::Close>(this));
}

void HykesChosedUI::OnStep() {
    show_time_ -= engine::Runtime::Current().Clock().delta;
    if (show_time_ <= 0) Close();
}

void HykesChosedUI::Open(int32_t hykes_id) {
    const HykesDataVO* perk = HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id);
    if (!perk) return;
    show_time_ = 5;
    Object().SetActive(true);
    ShowPerkIcon(icon, hykes_id);
    name_text->SetValue(TextOf(perk->name));
    desc_text->SetValue(TextOf(perk->desc));
}

}  // namespace game
