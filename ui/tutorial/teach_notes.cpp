/*
 * Shows the extra parts of a step, which can be up side by side until Clear hides them all.
 */
#include "ui/tutorial/teach_notes.h"

#include "app/text/text_of.h"
#include "app/tutorials/step_words.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/area.h"

namespace game {

FIELDS(TeachNotes, marks, Hidden(teach_image), Hidden(teach_clickany_obj),
       Hidden(In(teach_notic_gob, notic_text)));

void TeachNotes::ShowImage(const ShowImageVO& image) {
    constexpr int32_t picture = 0;
    // Only type 0 is a picture; any other type shows teach_clickany_obj and leaves the rest of the
    // record unread.
    if (image.type != picture) return teach_clickany_obj.SetActive(true);
    // Without a named picture or a widget for it, nothing changes on the screen.
    if (!IsNamed(image.image_url) || !teach_image) return;
    engine::ShowAsset(teach_image, image.image_url);
    engine::Area::Of(teach_image->Object())
        ->SetPosition({static_cast<float>(image.pos_x), static_cast<float>(image.pos_y)});
    teach_image.SetActive(true);
}

void TeachNotes::NoticShow(const NoticVO& notice) {
    notic_text->SetValue(TextOf(notice.des));
    teach_notic_gob.SetActive(true);
}

void TeachNotes::Clear() {
    marks->Clear();
    teach_image.SetActive(false);
    teach_clickany_obj.SetActive(false);
    teach_notic_gob.SetActive(false);
}

}  // namespace game
