#include "ui/team_preparation/pages/preset_page.h"

#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

namespace game {

void PresetPage::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::UPDATE_PREPARE_FORWAR, Callback<void()>([this] { UpdateInfo(); }));
    UpdateInfo();
}

PreparePresetsInfo& PresetPage::Presets() const {
    return prepareForWarEditUI->presetsInfo;
}

}  // namespace game
