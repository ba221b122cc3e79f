#include "ui/heroes/skins/skin_item.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(SkinItem, In(obj_skin, Hidden(obj_choose), colour, icon_skin, lock_icon, obj_is_used, skin_type_icon,
                    skin_name_item, btn_choose));

void HeroSkinBasicListAdapter::OnStart() {
    ListOf::OnStart();
    if (!List()) return;
    List()->padding.left = List()->padding.right = (engine::Area::Of(List()->Object())->Size().x - width) / 2;
    List()->snaps = true;
    List()->snapped.Add([](int index) { EVENT_DEFINE::UPDATE_CHOOSE_SKIN.Raise(index); });
}

void SkinItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&SkinItem::BtnChooseClick>(this));
    Listen(EVENT_DEFINE::UPDATE_HERO_SHOW_ICON, Callback<void(int32_t)>([this](int32_t) { UpdateData(); }));
    Listen(EVENT_DEFINE::UPDATE_MIDDLE_SKIN, Bind<&SkinItem::UpdateMiddle>(this));
    Listen(EVENT_DEFINE::CHANGE_HERO_UPDATE_SKIN, Bind<&SkinItem::UpdateChangeHero>(this));
}

void SkinItem::SetData(const Shown& shown) {
    shown_ = shown;
    obj_skin.SetActive(shown.skin_id >= 0);
    if (shown.skin_id < 0) return;
    SetChangeHero(shown.skin_id);
    UpdateData();
    obj_choose.SetActive(shown.is_chosen);
}

void SkinItem::SetChangeHero(int32_t skin) {
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    const int32_t quality = HeroUtils::ColourOf(skin);
    colour->SetLight(QualityFrame::Light::Above);
    colour->SetColor(QualityColors::GetHeroColorByIndex(quality));
    icon_skin.SetActive(look != nullptr);
    if (look) SetAddressableRawImage(icon_skin, look->icon, {"visored-helm", engine::look::note});
    skin_name_item->SetSkinName(FieldOf(look, &SkinDataVO::skin_name));
    const std::string& type = FieldOf(look, &SkinDataVO::skin_type);
    const bool has_type = !type.empty() && type != "empty";
    skin_type_icon.SetActive(has_type);
    if (has_type) SetAddressableRawImage(skin_type_icon, type);
}

void SkinItem::UpdateData() {
    constexpr float dark = 0.4f;
    const HeroCollection& heroes = Store<HeroCollection>();
    const bool is_there = heroes.HasSkin(shown_.skin_id) || heroes.GetExpericeHeroCardNum(shown_.skin_id) > 0;
    obj_is_used.SetActive(heroes.SkinIsUsed(shown_.skin_id));
    lock_icon.SetActive(!is_there);
    if (icon_skin) engine::Area::Of(icon_skin->Object())->SetOpacity(is_there ? 1 : dark);
}

// Shows another form of the skin; the item still stands for the skin itself.
void SkinItem::UpdateChangeHero(int32_t form) {
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(shown_.skin_id);
    if (Has(FieldOf(look, &SkinDataVO::change_heros), form)) SetChangeHero(form);
}

void SkinItem::BtnChooseClick() {
    EVENT_DEFINE::UPDATE_CHOOSE_SKIN.Raise(shown_.index);
}

}  // namespace game
