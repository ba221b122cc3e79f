#include "ui/profile/faces_ui.h"

namespace game {

FIELDS(FacesUI, open_button, count_text, today_text, none_text, item_template);

void LikeListUI::ListFields(engine::FieldList& list) {
    FacesUI::ListFields(list);
    list.Add(NAMED_FIELDS(btn_like));
}

}  // namespace game
