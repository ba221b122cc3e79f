#include "ui/gve/gve_final_damage_award_ui.h"

#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"

namespace game {

FIELDS(GVEFinalDamageAwardUI, first_button, usual_button, reward_list, btn_close);

void GVEFinalDamageAwardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GVEFinalDamageAwardUI::OnClose>(this));
}

void GVEFinalDamageAwardUI::Open(int32_t gve_level) {
    gve_level_ = gve_level;
    Object().SetActive(true);
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&GVEFinalDamageAwardUI::Refresh>(this);
    tabs->SetTabs({{.button = first_button}, {.button = usual_button}});
    tabs->Select(0);
}

void GVEFinalDamageAwardUI::Refresh(int index) {
    FillLater(
        reward_list,
        [this, rows = LevelRewards::FinalDamage(gve_level_, index == 0)] { reward_list->SetData(rows); },
        Then::ToStart);
}

}  // namespace game
