/*
 * Fills a box with the portrait, name and text of a figure, and hands the lines to SpokenLines,
 * which types them as OnStep passes it the time of each frame.
 */
#include "ui/tutorial/talk_box.h"

#include "app/text/text_of.h"
#include "app/tutorials/speaker_picture.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/area.h"

namespace game {

FIELDS(TalkBox, img_left, img_right, In(name_gob, name_text), desc_text);

void TalkBox::Say(const TipsVO& talk) {
    const bool is_left = talk.img_dir == 0;
    // img_id only counts on the left; on the right the picture depends on spine_id alone. An empty
    // result hides both images.
    const std::string portrait = SpeakerPicture(is_left ? talk.img_id : "", talk.spine_id);
    img_left.SetActive(is_left && !portrait.empty());
    img_right.SetActive(!is_left && !portrait.empty());
    engine::ShowAsset(is_left ? img_left : img_right, portrait);
    name_gob.SetActive(IsNamed(talk.name));
    name_text->SetValue(TextOf(talk.name));
    Object().SetActive(true);
    lines_.Begin(desc_text, talk.des);
}

void TalkBox::OnStep() {
    BasicUIScreen::OnStep();
    lines_.Pass(static_cast<float>(engine::Runtime::Current().Clock().delta));
}

void TalkBox::MakeLow() {
    engine::Area::Of(Object())->SetSize({624, 124});
}

}  // namespace game
