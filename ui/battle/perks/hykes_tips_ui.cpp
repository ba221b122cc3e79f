#include "ui/battle/perks/hykes_tips_ui.h"

#include <algorithm>
#include <string>

#include "app/text/text_of.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/battle/perks/perk_icon.h"
#include "ui/battle/perks/perk_progress.h"

namespace game {

FIELDS(HykesTipsUI, btn_close, icon, name_text, desc_text, level_text);

void HykesTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&HykesTipsUI::Close>(this));
}

void HykesTipsUI::Open(int32_t hykes_id, int32_t buff_id) {
    const HykesDataVO* perk = HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id);
    if (!perk) return;
    Object().SetActive(true);
    ShowPerkIcon(icon, hykes_id);
    name_text->SetValue(TextOf(perk->name));
    desc_text->SetValue(TextOf(perk->desc));
    const auto reached = std::find(perk->buff_id.begin(), perk->buff_id.end(), buff_id);
    const auto level = reached == perk->buff_id.end() ? 0 : reached - perk->buff_id.begin() + 1;
    const std::string levels = PerkProgress::Levels(*perk, static_cast<int32_t>(level));
    level_text->SetValue(levels.empty() ? "" : "(" + levels + ")");
}

}  // namespace game
