#include "ui/battle/making/materials_ui.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(EquipSynthesisItem, synthesisUI, face, Hidden(hero_icon));

void EquipSynthesisItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&EquipSynthesisItem::Choose>(this);
    if (synthesisUI->LetsPull()) DragItem::On(face)->OnDrop = Bind<&EquipSynthesisItem::Drop>(this);
}

void EquipSynthesisItem::SetData(const SynthesisEquipInfo& info) {
    face.SetActive(static_cast<bool>(info.item));
    const bool is_another = std::exchange(info_, info).item != info.item;
    if (!info.item) return;
    if (is_another) face->Show(EquipmentLook::Of(*info.item));
    face->Mark(
        {.chosen = synthesisUI->IsSynthesisChoose(info.item), .locked = synthesisUI->IsLocked(info.item)});
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(info.hero_smid);
    const bool is_worn = hero && hero->heroSkinData;
    hero_icon.SetActive(is_worn);
    if (is_worn) SetAddressableRawImage(hero_icon, hero->heroSkinData->icon);
}

void EquipSynthesisItem::Choose() {
    synthesisUI->ChooseItem(info_.item);
}

void EquipSynthesisItem::Drop(engine::Vec2 point) {
    synthesisUI->Drop(info_, point);
}

void MaterialsUI::ChooseItem(const Equipment& item) {
    if (IsLocked(item)) return UIUtils::ShowTip("EQUIPMENT_LOCKED");
    if (std::erase(chosen_, item) == 0) chosen_.push_back(item);
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

bool MaterialsUI::IsSynthesisChoose(const Equipment& item) const {
    return std::find(chosen_.begin(), chosen_.end(), item) != chosen_.end();
}

void MaterialsUI::ForgetAllBut(const std::vector<SynthesisEquipInfo>& there) {
    std::erase_if(chosen_, [&](const Equipment& item) {
        return std::none_of(there.begin(), there.end(),
                            [&](const SynthesisEquipInfo& info) { return info.item == item; });
    });
}

}  // namespace game
