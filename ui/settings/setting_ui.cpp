#include "ui/settings/setting_ui.h"

#include "engine/templates/fields.h"

namespace game {

FIELDS(SettingUI, close_button, options);

void SettingUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&SettingUI::Close>(this));
}

void SettingUI::Open() {
    Object().SetActive(true);
    options[0]->SetData(Option::is_has_sound, "OPTION_SOUND", Volume::volume_sound);
    options[1]->SetData(Option::is_has_bg_sound, "OPTION_MUSIC", Volume::volume_bg_sound);
    options[2]->SetData(Option::is_alliance_message, "OPTION_TALK");
    options[3]->SetData(Option::is_card_auto_level_up, "OPTION_AUTO_MERGE");
}

}  // namespace game
