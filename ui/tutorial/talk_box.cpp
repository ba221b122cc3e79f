#include "ui/tutorial/talk_box.h"

#include "app/tutorials/speaker_picture.h"
#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"

namespace game {

using engine::Concat;

FIELDS(TalkBox, img_left, img_right, In(name_gob, name_text), desc_text, progress_text, progress_lights);

void StepLights::Show(int step, int count) {
    step_ = step;
    count_ = count;
    Repaint();
}

void StepLights::Paint(const engine::Sheet& sheet) {
    const float size = sheet.Size(10), distance = sheet.Size(19);
    for (int light = 0; light < count_; ++light) {
        const engine::Rect place = {distance * static_cast<float>(light), sheet.area.Center().y - size / 2,
                                    size, size};
        sheet.list.Box(place, light < step_ ? engine::look::gold : engine::Hex(0x3a5880), size / 2);
    }
}

void TalkBox::Say(const TipsVO& talk) {
    const bool is_left = talk.img_dir == 0;
    const std::string portrait = SpeakerPicture(talk.img_id, talk.spine_id);
    img_left.SetActive(is_left && !portrait.empty());
    img_right.SetActive(!is_left && !portrait.empty());
    engine::ShowAsset(is_left ? img_left : img_right, portrait);
    name_gob.SetActive(IsNamed(talk.name));
    name_text->SetValue(tolvi::StringData::Instance().GetString(talk.name));
    Object().SetActive(true);
    lines_.Begin(desc_text, talk.des);
}

void TalkBox::OnStep() {
    BasicUIScreen::OnStep();
    lines_.Pass(static_cast<float>(engine::Runtime::Current().Clock().delta));
}

void TalkBox::ShowProgress(int step, int count) {
    const bool is_shown = count > 1;
    progress_text.SetActive(is_shown && !is_low_);
    progress_lights.SetActive(is_shown);
    progress_text->SetValue(tolvi::StringData::Instance().GetString(
        "TUTORIAL_PROGRESS", {std::to_string(step), std::to_string(count)}));
    progress_lights->Show(step, count);
}

void TalkBox::MakeLow() {
    constexpr engine::Vec2 size = {624, 124};
    constexpr float right = 12, below = 10, width = 166, height = 24;  // of the lights
    is_low_ = true;
    engine::Area::Of(Object())->SetSize(size);
    engine::Area::Of(progress_lights->Object())
        ->SetLayout(engine::AreaLayout::At(size.x - right - width, size.y - below - height, width, height));
}

}  // namespace game
