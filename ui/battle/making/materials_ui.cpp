#include "ui/battle/making/materials_ui.h"

#include <algorithm>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/own_player.h"

namespace game {

void EquipSynthesisItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(synthesisUI));
    EquipmentCell::ListFields(list);
    list.Add(NAMED_FIELDS(Hidden(click_gob), Hidden(hero_icon)));
}

void EquipSynthesisItem::SetData(const SynthesisEquipInfo& info) {
    SetItem(info.item, info.hero_smid);
    const bool is_locked = synthesisUI->IsLocked(info.item) || synthesisUI->IsTooMuch(info.item);
    face->Mark({.chosen = synthesisUI->IsSynthesisChoose(info.item), .locked = is_locked});
    click_gob.SetActive(synthesisUI->MayLock(info.item));
    if (click_gob.Active()) click_gob->SetSprite({.name = is_locked ? "padlock" : "padlock-open"});
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(info.hero_smid);
    const bool is_worn = hero && hero->heroSkinData;
    hero_icon.SetActive(is_worn);
    if (is_worn) SetAddressableRawImage(hero_icon, hero->heroSkinData->icon);
}

void MaterialsUI::ChooseItem(const Equipment& item) {
    clicked_ = item;
    if (!IsLocked(item) && std::erase(chosen_, item) == 0) chosen_.push_back(item);
    EVENT_DEFINE::EQUIP_SYNTHESIS_CLICK_ITEM.Raise();
    TellChoice();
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
