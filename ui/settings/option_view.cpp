#include "ui/settings/option_view.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "config/constants/sound_define.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/settings/option_window.h"

namespace game {

FIELDS(OptionView, row_button, name_text, note_text, In(choices_gob, choice_buttons), volume_slider,
       volume_text, on_switch, state_text, more_icon, window);

namespace look = engine::look;

namespace {

SettingManager& Settings() {
    return SettingManager::Instance();
}

std::string_view StateOf(const OptionRow& row) {
    const int32_t value = Settings().Get(row.option);
    if (row.choices.empty()) return value > 0 ? "OPTION_ON" : "OPTION_OFF";
    const auto choice = std::ranges::find(row.choices, value, &OptionChoice::value);
    return choice == row.choices.end() ? "" : choice->text;
}

}  // namespace

void OptionSwitch::Paint(const engine::Sheet& sheet) {
    const auto [x, y, width, height] = sheet.area;
    const engine::Color fill = is_on_ ? look::good : look::field;
    sheet.list.Box(sheet.area, {fill, fill, height / 2, is_on_ ? look::good : look::line, sheet.Line(1)});
    const float edge = std::round(sheet.Size(3)), side = height - 2 * edge;
    const engine::Rect knob = {is_on_ ? x + width - edge - side : x + edge, y + edge, side, side};
    sheet.list.Box(knob, {is_on_ ? look::text : look::note, look::note, side / 2});
}

void OptionView::OnShow() {
    BasicUIScreen::OnShow();
    Listen(row_button, Bind<&OptionView::Press>(this));
    for (size_t i = 0; i < choice_buttons.size(); ++i) Listen(choice_buttons[i], [this, i] { ChooseNth(i); });
    Listen(volume_slider, Bind<&OptionView::ChangeVolume>(this));
}

// ---- what is seen

bool OptionView::IsFixed() const {
    return row_->is_fixed_in_battle && window->Place() == OptionPlace::Battle;
}

void OptionView::SetData(const OptionRow* row) {
    row_ = row;
    Object().SetName(std::string(row->name));
    name_text->SetValue(TextOf(row->name));
    note_text.SetActive(!row->note.empty());
    note_text->SetValue(row->note.empty() ? "" : TextOf(row->note));

    const bool is_changed_here = !row->open && !IsFixed();
    choices_gob.SetActive(is_changed_here && !row->choices.empty());
    on_switch.SetActive(is_changed_here && row->choices.empty());
    if (is_changed_here) {
        ShowChoices(Settings().Get(row->option));
        on_switch->SetOn(Settings().Is(row->option));
    }
    ShowVolume();
    state_text.SetActive(!is_changed_here);
    if (!is_changed_here) state_text->SetValue(row->open ? row->state() : TextOf(StateOf(*row)));
    more_icon.SetActive(row->open != nullptr);
}

void OptionView::ShowChoices(int32_t value) {
    for (size_t i = 0; i < choice_buttons.size(); ++i) {
        const Widget<Button>& button = choice_buttons[i];
        button.SetActive(i < row_->choices.size());
        if (i >= row_->choices.size()) continue;
        button->SetLabel(TextOf(row_->choices[i].text));
        button->SetStyle(row_->choices[i].value == value ? Button::Style::Chosen : Button::Style::Row);
    }
}

void OptionView::ShowVolume() {
    volume_slider.SetActive(row_->volume.has_value());
    volume_text.SetActive(row_->volume.has_value());
    if (!row_->volume) return;
    const float volume = Settings().Get(*row_->volume);
    volume_slider->SetValueSilently(volume);
    volume_slider->SetPale(!Settings().Is(row_->option));
    volume_text->SetValue(std::to_string(std::lround(volume * 100)));
}

// ---- what the player does

void OptionView::Press() {
    if (row_->open) return row_->open();
    if (IsFixed()) return UIUtils::ShowTip("OPTION_ONLY_IN_HALL");
    if (row_->choices.empty()) Choose(Settings().Is(row_->option) ? 0 : 1);
}

void OptionView::ChooseNth(size_t choice) {
    if (choice < row_->choices.size()) Choose(row_->choices[choice].value);
}

void OptionView::Choose(int32_t value) {
    if (value == Settings().Get(row_->option)) return;
    const bool asks = !row_->question.empty();
    if (!asks || window->Place() == OptionPlace::Battle)
        SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_xuanxiangyinxiao);
    if (asks && value > 0) return window->Ask(*row_);
    Settings().Change(row_->option, value);
}

// A sound that is on never gets quite silent: for that the player switches it off. The volumes of voices can
// be 0.
void OptionView::ChangeVolume(float value) {
    constexpr float lowest = 0.1f;
    const bool is_voice = *row_->volume == Volume::mic_volume || *row_->volume == Volume::speaker_volume;
    Settings().Change(*row_->volume, is_voice ? value : std::max(value, lowest));
    ShowVolume();
}

}  // namespace game
