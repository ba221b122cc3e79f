#include "ui/settings/option_row.h"

#include "app/services/sound_play_manager.h"
#include "base/string_data.h"
#include "config/constants/sound_define.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(OptionRow, name_text, volume_slider, option_toggle);

void OptionRow::OnShow() {
    constexpr float lowest = 0.1f;
    BasicUIScreen::OnShow();
    Listen(option_toggle, Bind<&OptionRow::Change>(this));
    volume_slider->SetRange(lowest, 1);  // which may move it
    Listen(volume_slider, Bind<&OptionRow::ChangeVolume>(this));
}

void OptionRow::SetData(Option option, std::string_view name, std::optional<Volume> volume) {
    option_ = option;
    volume_ = volume;
    const SettingManager& settings = SettingManager::Instance();
    name_text->SetValue(tolvi::StringData::Instance().GetString(name));
    option_toggle->SetOnSilently(settings.Is(option));
    volume_slider.SetActive(volume.has_value());
    if (!volume) return;
    volume_slider->SetValueSilently(settings.Get(*volume));
    volume_slider->SetInteractable(settings.Is(option));
}

void OptionRow::Change(bool on) {
    SettingManager::Instance().Change(option_, on ? 1 : 0);
    volume_slider->SetInteractable(on);
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_xuanxiangyinxiao);
}

}  // namespace game
