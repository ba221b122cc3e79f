#include "ui/heroes/detail/hero_change_ui.h"

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/hero_figure.h"

namespace game {

FIELDS(HeroChangeUI, hero_preview_parent, shade_gob,
       In(text_gob, In(tag_gob, colour_text), hero_name, quality_item, title_text, wing_icon), btn_change,
       Hidden(video_shoot_button), page_point);

void HeroChangeUI::OnShow() {
    BasicUIScreen::OnShow();
    skin_ = 0;
    Listen(btn_change, Bind<&HeroChangeUI::BtnClickChange>(this));
    Listen(video_shoot_button, Bind<&HeroChangeUI::Strike>(this));
    for (const auto& changed : {EVENT_DEFINE::UPDATE_WING_STATE, EVENT_DEFINE::REFRESH_USER_WING_PACKAGE})
        Listen(changed, Bind<&HeroChangeUI::ShowWing>(this));
}

void HeroChangeUI::OnStep() {
    if (!hero_preview_parent || !video_shoot_button) return;
    const HeroFigure& hero = HeroFigure::On(*hero_preview_parent);
    video_shoot_button.SetActive(hero.HasShot());
    video_shoot_button->SetInteractable(hero.CanStrike());
}

void HeroChangeUI::Strike() {
    HeroFigure::On(*hero_preview_parent).Strike();
}

std::vector<int32_t> HeroChangeUI::Forms() const {
    std::vector<int32_t> forms =
        FieldOf(HeroConfigManager::Instance().GetSkinData(skin_), &SkinDataVO::change_heros);
    if (forms.empty()) forms = {skin_};
    return forms;
}

void HeroChangeUI::SetHero(int32_t skin, const Callback<void(int32_t form)>& callback) {
    change_callback_ = callback;
    // For the same skin the form stays, and the hero doesn't speak again: this is called each time that
    // something about him changes.
    if (std::exchange(skin_, skin) == skin) return UpdatePreview();
    current_index_ = 0;
    UpdateModel();
    if (greets) Speak();
}

void HeroChangeUI::BtnClickChange() {
    constexpr int32_t changes = 290;
    current_index_ = (current_index_ + 1) % Forms().size();
    UpdateModel();
    Speak();
    PlayAnimation();
    SoundPlayManager::Instance().PlayFunctionSound(changes);
}

void HeroChangeUI::UpdateModel() {
    const std::vector<int32_t> forms = Forms();
    btn_change.SetActive(forms.size() > 1);
    page_points_.Show(page_point, forms, [&](DotItem& point, int32_t, int index) {
        point.SetData(index, static_cast<int32_t>(current_index_));
    });
    current_hero_id = forms[current_index_];
    UpdatePreview();
    if (const auto then = change_callback_) then(int32_t{current_hero_id});
}

void HeroChangeUI::Speak() const {
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(current_hero_id);
    if (look && look->hero_sound > 0) SoundPlayManager::Instance().PlayHeroSound(look->hero_sound);
}

void HeroChangeUI::ShowWing() {
    const Accessories& owned = Store<Accessories>();
    const Wing* wing = owned.GetWing(owned.GetHeroWing(HeroUtils::GetHeroOriginalId(current_hero_id)));
    const Plumage* plumage = wing ? owned.GetPlumage(wing->plumageId) : nullptr;
    const WingPlumageShowVO* look = plumage ? WingConfigManager::Instance().GetPlumageShowVO(
                                                  plumage->configId, plumage->quality, plumage->level)
                                            : nullptr;
    wing_icon.SetActive(look != nullptr);
    if (look) SetAddressableRawImage(wing_icon, look->icon, {"feathered-wing", engine::look::gold});
}

void HeroChangeUI::UpdatePreview() {
    const int32_t skin = current_hero_id;
    ShowWing();
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    if (!hero || !look) return;
    if (hero_preview_parent) HeroFigure::On(*hero_preview_parent).Show(skin);
    hero_name->SetValue(TextOf(look->name));
    colour_text->SetValue(tolvi::StringData::Instance().GetStringOffset("HANDBOOK_COLOUR", hero->colour + 1));
    colour_text->SetColor(QualityColors::GetHeroColorByIndex(hero->colour));
    const HeroCollection& heroes = Store<HeroCollection>();
    title_text->SetValue(heroes.HasGveHero(skin) ? LevelAndSkin(heroes.GetGveHeroCardLevel(skin) + 1, *look)
                                                 : TextOf("HANDBOOK_MISSING", {SkinNameOf(*look)}));
    quality_item->SetQuality(heroes.GetHeroCardQuality(skin), hero->colour);
}

}  // namespace game
