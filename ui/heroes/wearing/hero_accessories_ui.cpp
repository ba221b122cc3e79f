#include "ui/heroes/wearing/hero_accessories_ui.h"

#include "app/stores/belongings/accessories.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(HeroAccessoriesSlotItem, Hidden(choose_gob), colour, icon, add_gob, name_text, stars,
       In(lock_gob, unlock_text), btn_click);
FIELDS(HeroAccessoriesBuffItem, buff_desc);
FIELDS(HeroAccessoriesUI, items, buff_template);

namespace {

int32_t LevelThatOpens(int32_t site) {
    return ItemAt(SettingList(SYSTEMCONFIG_ID::HERO_ACCESSORIES), site);
}

const HeroAccessoriesLevelVO* LevelOf(const ShownAccessory& piece) {
    return CardConfigManager::Instance().GetHeroAccessoriesLevel(piece.config_id, piece.star);
}

}  // namespace

// ---- a place

void HeroAccessoriesSlotItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_click, Bind<&HeroAccessoriesSlotItem::OnClick>(this));
}

bool HeroAccessoriesSlotItem::IsOpen(int32_t site) {
    const int32_t needed = LevelThatOpens(site);
    return needed == 0 || Store<CampaignProgress>().GveIsOpenLevel(needed);
}

void HeroAccessoriesSlotItem::SetData(int32_t site, bool is_open, const std::optional<ShownAccessory>& worn) {
    const LevelInfo* level =
        is_open ? nullptr : LevelCampaignConfigManager::Instance().GetLevelInfo(LevelThatOpens(site));
    lock_gob.SetActive(!is_open);
    unlock_text->SetValue(level ? engine::Concat(TextOf(level->chapters_name), TextOf(level->name)) : "");

    const HeroAccessoriesVO* item =
        is_open && worn ? CardConfigManager::Instance().GetAccessoriesVO(worn->config_id) : nullptr;
    add_gob.SetActive(is_open && !item);
    icon.SetActive(item != nullptr);
    if (item) SetAddressableRawImage(icon, item->icon);
    colour->SetColor(item ? QualityColors::GetEquipmentColorByLevel(item->colour) : engine::look::line);
    name_text->SetValue(item ? TextOf(item->name) : "");
    for (size_t i = 0; i < stars.size(); ++i)
        stars[i].SetActive(item && static_cast<int32_t>(i) < worn->star);
    Mark(false);
}

void HeroAccessoriesSlotItem::OnClick() {
    if (lock_gob.Active()) return;
    if (const Callback<void()> then = tapped) then();
}

void HeroAccessoriesBuffItem::SetData(const std::string& desc) {
    buff_desc->SetValue(TextOf(desc));
}

// ---- all of them

void HeroAccessoriesUI::OnShow() {
    BasicUIScreen::OnShow();
    for (size_t site = 0; site < items.size(); ++site) {
        if (items[site])
            items[site]->tapped = Callback<void()>([this, site] { Press(static_cast<int32_t>(site)); });
    }
}

void HeroAccessoriesUI::Open(int32_t hero) {
    hero_ = hero;
    Object().SetActive(true);
    UpdateAccessories();
}

void HeroAccessoriesUI::UpdateAccessories() {
    for (int32_t site = 0; site < sites; ++site)
        items[static_cast<size_t>(site)]->SetData(site, IsOpen(site), Worn(hero_, site));
    ChooseItem(choose_site_);
}

void HeroAccessoriesUI::ChooseItem(int32_t site) {
    choose_site_ = site;
    const std::optional<ShownAccessory> worn = Worn(hero_, site);
    buffs_.Show(buff_template,
                FieldOf(worn ? LevelOf(*worn) : nullptr, &HeroAccessoriesLevelVO::trigger_desc),
                &HeroAccessoriesBuffItem::SetData);
    for (size_t i = 0; i < items.size(); ++i) items[i]->Mark(CanChoose() && static_cast<int32_t>(i) == site);
    EVENT_DEFINE::CHOOSE_ACCESSORIES_SITE_ITEM.Raise();
}

int32_t HeroAccessoriesUI::WornUid(int32_t hero, int32_t site) {
    const HeroAccessoryWearInfo* worn = Store<Accessories>().GetHeroAccessoryWearInfo(hero);
    const int32_t* uid = worn ? worn->site_wear_infos.Find(site) : nullptr;
    return uid ? *uid : 0;
}

std::optional<ShownAccessory> HeroAccessoriesUI::Worn(int32_t hero, int32_t site) const {
    const auto* piece = Store<Accessories>().GetHeroAccessoryInfoById(WornUid(hero, site));
    if (!piece) return {};
    return ShownAccessory{piece->config_id, piece->star};
}

bool HeroAccessoriesUI::IsHeroAccessoryUpGrade(int32_t uid) {
    const Accessories& owned = Store<Accessories>();
    const HeroAccessoryInfo* piece = owned.GetHeroAccessoryInfoById(uid);
    const int32_t* copies = piece ? owned.heroAccessory.free_config_num.Find(piece->config_id) : nullptr;
    const int32_t needed =
        copies ? FieldOf(LevelOf({piece->config_id, piece->star}), &HeroAccessoriesLevelVO::cost_num) : 0;
    return needed > 0 && *copies >= needed;
}

bool HeroAccessoriesUI::IsShowRedDot(int32_t skin_id) {
    bool has_something = false;
    for (int32_t site = 0; site < sites; ++site) {
        const int32_t worn = WornUid(skin_id, site);
        if (!HeroAccessoriesSlotItem::IsOpen(site)) continue;
        has_something |= worn == 0 || IsHeroAccessoryUpGrade(worn);
    }
    return has_something;
}

}  // namespace game
