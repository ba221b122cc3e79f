#include "ui/tower/heroes/tower_coupon_ui.h"

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lookup.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerRecruitCouponGetItem, type_icons, name_text, desc_text, btn_choose);
FIELDS(TowerRecruitCouponGetUI, coupon_template);
FIELDS(TowerRecruitCouponUseItem, slot_item, hero_item);
FIELDS(TowerRecruitCouponUseUI, place_template);

namespace {

const TowerDescriptionsVO* KindOf(int32_t hero_type) {
    constexpr int32_t heroes = 3;
    return TowerConfigManager::Instance().GetDescriptionsVO(heroes, hero_type);
}

}  // namespace

// ---- a coupon, or a place

void TowerRecruitCouponGetItem::OnShow() {
    TowerScreen::OnShow();
    Listen(btn_choose, Bind<&TowerRecruitCouponGetItem::ChooseBtnClick>(this));
}

void TowerRecruitCouponGetItem::Show(const std::string& name, const std::string& desc,
                                     const std::vector<int32_t>& hero_types) {
    name_text->SetValue(TextOf(name));
    desc_text->SetValue(TextOf(desc));
    for (size_t i = 0; i < type_icons.size(); ++i) {
        const TowerDescriptionsVO* kind = i < hero_types.size() ? KindOf(hero_types[i]) : nullptr;
        type_icons[i].SetActive(kind != nullptr);
        if (kind) ShowSign(type_icons[i], kind->icon, QualityColors::GetHeroColorByIndex(hero_types[i]));
    }
}

void TowerRecruitCouponGetItem::SetData(int32_t coupon) {
    const TowerChooseHeroVO* row = TowerConfigManager::Instance().GetChooseHero(coupon);
    std::vector<int32_t> hero_types;
    for (const std::vector<int32_t>& type : FieldOf(row, &TowerChooseHeroVO::type))
        hero_types.push_back(ItemAt(type, 0));
    Show(FieldOf(row, &TowerChooseHeroVO::name), FieldOf(row, &TowerChooseHeroVO::desc), hero_types);
    use_callback_ = engine::Callback<void()>(
        [coupon] { EVENT_DEFINE::TOWER_PREPARE_CHOOSE_RECRUIT_COUPON.Raise(coupon); });
}

void TowerRecruitCouponGetItem::SetRecruitData(int32_t hero_type, const engine::Callback<void()>& use) {
    const TowerDescriptionsVO* kind = KindOf(hero_type);
    Show(FieldOf(kind, &TowerDescriptionsVO::name), FieldOf(kind, &TowerDescriptionsVO::desc), {hero_type});
    use_callback_ = use;
}

void TowerRecruitCouponGetItem::ChooseBtnClick() {
    if (const engine::Callback<void()> use = use_callback_) use();
}

void TowerRecruitCouponGetUI::Open(const std::vector<int32_t>& coupons) {
    Object().SetActive(true);
    items_.Show(coupon_template, coupons, &TowerRecruitCouponGetItem::SetData);
}

// ---- the one that is used

void TowerRecruitCouponUseItem::SetData(const Place& place) {
    const bool is_taken = place.hero != 0;
    slot_item.SetActive(!is_taken);
    hero_item.SetActive(is_taken);
    if (is_taken) {
        const TowerOwnedHeroInfo owned = Climb().GetOwnedHeroInfo(place.hero);
        hero_item->ShowSkin(place.hero);
        hero_item->SetGrowth({.level = owned.level, .quality = owned.quality});
    } else {
        slot_item->SetRecruitData(place.hero_type, engine::Callback<void()>([place] {
                                      EVENT_DEFINE::TOWER_USE_RECRUIT_HERO.Raise(place.index,
                                                                                 place.hero_type);
                                  }));
    }
}

void TowerRecruitCouponUseUI::OnShow() {
    TowerScreen::OnShow();
    Listen(EVENT_DEFINE::TOWER_USE_RECRUIT_HERO, Bind<&TowerRecruitCouponUseUI::UseRecruit>(this));
    Listen(EVENT_DEFINE::TOWER_RECRUIT_HERO, Bind<&TowerRecruitCouponUseUI::ChooseHero>(this));
}

void TowerRecruitCouponUseUI::Open(int32_t, const std::vector<std::vector<int32_t>>& hero_types) {
    hero_types_ = hero_types;
    recruit_heros_.Clear();
    current_index_ = -1;
    Object().SetActive(true);
    Draw();
}

void TowerRecruitCouponUseUI::Draw() {
    std::vector<TowerRecruitCouponUseItem::Place> places;
    for (const std::vector<int32_t>& type : hero_types_) {
        for (int32_t i = 0; i < ItemAt(type, 1); ++i) {
            const auto index = static_cast<int32_t>(places.size());
            const int32_t* hero = recruit_heros_.Find(index);
            places.push_back({index, ItemAt(type, 0), hero ? *hero : 0});
        }
    }
    items_.Show(place_template, places, &TowerRecruitCouponUseItem::SetData);
}

void TowerRecruitCouponUseUI::UseRecruit(int32_t index, int32_t) {
    current_index_ = index;
}

void TowerRecruitCouponUseUI::ChooseHero(int32_t, int32_t hero) {
    if (current_index_ < 0) return;
    recruit_heros_[current_index_] = hero;
    Draw();
}

}  // namespace game
