#include "ui/heroes/hero_face.h"

#include <algorithm>
#include <string>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(HeroFace, is_card, shows_skin_name, Hidden(choose_gob), color_box, hero_icon, shade, attribute_icon,
       hero_name, hero_level, hero_quality_item, skin_name_item, Hidden(lock_icon), Hidden(ban_icon),
       hero_item_button);

void HeroFace::OnShow() {
    BasicUIScreen::OnShow();
    Listen(hero_item_button, Bind<&HeroFace::OnClickAction>(this));
    Listen(EVENT_DEFINE::UPDATE_HERO_SHOW_ICON, Bind<&HeroFace::UpdateData>(this));
}

void HeroFace::Show(int32_t hero) {
    Show(hero, Store<HeroCollection>().WornSkin(hero));
}
void HeroFace::ShowSkin(int32_t skin) {
    Show(0, skin);
}
void HeroFace::Show(int32_t hero, int32_t skin) {
    hero_ = hero;
    skin_id_ = skin;
    growth_.reset();
    Draw();
    Mark({});
}

void HeroFace::Draw() {
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const HeroDataVO* hero = config.GetHeroData(skin_id_);
    const SkinDataVO* skin = config.GetSkinData(skin_id_);
    const bool is_known = hero && skin;
    hero_icon.SetActive(is_known);
    hero_name->SetValue(is_known ? TextOf(skin->name) : "");
    skin_name_item->SetSkinName(is_known && shows_skin_name ? skin->skin_name : "");
    color_box->SetLight(QualityFrame::Light::Above);
    ShowAttribute(attribute_icon, is_known ? hero : nullptr);
    if (!is_known) return DrawGrowth({});
    hero_name->SetColor(QualityColors::GetHeroColorByIndex(hero->colour));
    SetAddressableRawImage(hero_icon, is_card ? skin->card_icon : skin->icon);

    const HeroCollection& heroes = Store<HeroCollection>();
    const int32_t id = hero_ != 0 ? hero_ : skin_id_;
    const bool is_there = heroes.gve_card_package.Has(HeroUtils::GetHeroConfigId(id));
    const ShownGrowth own = is_there ? ShownGrowth{heroes.GetGveHeroCardLevel(id),
                                                   heroes.GetHeroCardQuality(id), heroes.HeroResonance(id)}
                                     : ShownGrowth();
    DrawGrowth(growth_.value_or(own));
}

void HeroFace::ShowAttribute(const Widget<Picture>& icon, const HeroDataVO* hero) {
    static constexpr const char* attributes[] = {"fist", "run", "brain", "round-star"};
    const auto attribute = static_cast<size_t>(FieldOf(hero, &HeroDataVO::main_attribute));
    icon->SetSprite({.name = hero ? attributes[std::min(attribute, std::size(attributes) - 1)] : ""});
}

void HeroFace::Mark(const HeroMarks& marks) {
    const HeroDataVO* hero = skin_id_ != -1 ? HeroConfigManager::Instance().GetHeroData(skin_id_) : nullptr;
    const auto colour = static_cast<size_t>(FieldOf(hero, &HeroDataVO::colour));
    const engine::Color& frame =
        hero && colour < engine::look::quality.size() ? engine::look::quality[colour] : engine::look::line;
    // What is missing doesn't outshine what the player has.
    color_box->SetColor(frame.WithAlpha(marks.owned ? 1 : 0.4f));
    choose_gob.SetActive(marks.chosen);
    shade->SetDark(!marks.owned || marks.banned);
    lock_icon.SetActive(!marks.owned);
    ban_icon.SetActive(marks.banned && marks.owned);
}

void HeroFace::SetGrowth(const ShownGrowth& growth) {
    growth_ = growth;
    DrawGrowth(growth);
}

void HeroFace::DrawGrowth(const ShownGrowth& growth) {
    const bool has_level = growth.level >= 0;
    hero_level.SetActive(has_level);
    if (has_level) {
        hero_level->SetValue(TextOf("LEVEL_SHORT", {std::to_string(growth.level + 1)}));
        hero_level->SetColor(growth.is_lent ? engine::look::good : engine::look::text);
    }
    hero_quality_item.SetActive(has_level);
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin_id_);
    hero_quality_item->SetQuality(growth.quality, FieldOf(hero, &HeroDataVO::colour));
}

void HeroFace::UpdateData(int32_t changed) {
    if (changed != 0 && changed != skin_id_ && changed != hero_) return;
    if (hero_ != 0) skin_id_ = Store<HeroCollection>().WornSkin(hero_);
    Draw();
}

}  // namespace game
