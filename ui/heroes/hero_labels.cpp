#include "ui/heroes/hero_labels.h"

#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(HeroSkinNameItem, skin_name_text);
FIELDS(HeroResonanceLevelItem, level_text);
FIELDS(HeroLabelItem, name_text);
FIELDS(DotItem, bg_obj, fg_obj);

void HeroSkinNameItem::SetSkinName(const std::string& skin_name) {
    if (!Attached()) return;  // this layout has no such label
    const bool has_name = !skin_name.empty() && skin_name != DEFINE::EMPTY;
    Object().SetActive(has_name);
    if (has_name) skin_name_text->SetValue(TextOf(skin_name));
}

void HeroResonanceLevelItem::SetResonanceLevel(int32_t level) {
    level_text->SetValue(engine::Concat(level + 1));
}

void HeroLabelItem::SetData(const std::string& key) {
    name_text->SetValue(TextOf(key));
}

void DotItem::SetData(int32_t index, int32_t select_index) {
    current_indx = index;
    fg_obj.SetActive(index == select_index);
}

}  // namespace game
