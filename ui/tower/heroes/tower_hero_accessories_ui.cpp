#include "ui/tower/heroes/tower_hero_accessories_ui.h"

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "base/string_data.h"
#include "config/constants/system_config_id.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(TowerHeroAccessoriesSlotItem, Hidden(choose_gob), colour, icon, add_gob, name_text, stars,
       In(lock_gob, unlock_text), btn_click);
FIELDS(TowerHeroAccessoriesBuffItem, buff_desc);
FIELDS(TowerHeroAccessoriesUI, items, buff_template);

using tolvi::StringData;

namespace {

const TowerHeroAccessoryInfo* Worn(int32_t hero, int32_t site) {
    const auto* wears = TowerDBManager::Instance().towerInfo.GetHeroAccessoryWearInfo(hero);
    return wears ? wears->site_wear_infos.Find(site) : nullptr;
}

}  // namespace

// ---- a place

void TowerHeroAccessoriesSlotItem::OnShow() {
    TowerScreen::OnShow();
    Listen(btn_click, Bind<&TowerHeroAccessoriesSlotItem::OnClick>(this));
}

void TowerHeroAccessoriesSlotItem::SetData(int32_t hero, int32_t site) {
    const StringData& texts = StringData::Instance();
    const SystemVO* row =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::HERO_ACCESSORIES);
    const int32_t needed = ItemAt(FieldOf(row, &SystemVO::param), site);
    const bool is_open = needed == 0 || game::Store<CampaignProgress>().GveIsOpenLevel(needed);
    const LevelInfo* level = is_open ? nullptr : LevelCampaignConfigManager::Instance().GetLevelInfo(needed);
    lock_gob.SetActive(!is_open);
    unlock_text->SetValue(
        level ? engine::Concat(texts.GetString(level->chapters_name), texts.GetString(level->name)) : "");

    const TowerHeroAccessoryInfo* worn = is_open ? Worn(hero, site) : nullptr;
    const HeroAccessoriesVO* item =
        worn ? CardConfigManager::Instance().GetAccessoriesVO(worn->config_id) : nullptr;
    add_gob.SetActive(is_open && !item);
    icon.SetActive(item != nullptr);
    if (item) SetAddressableRawImage(icon, item->icon, {"ring", engine::look::gold});
    colour->SetColor(item ? QualityColors::GetEquipmentColorByLevel(item->colour) : engine::look::line);
    name_text->SetValue(item ? texts.GetString(item->name) : "");
    for (size_t i = 0; i < stars.size(); ++i)
        stars[i].SetActive(item && static_cast<int32_t>(i) < worn->star);
    Mark(false);
}

void TowerHeroAccessoriesSlotItem::OnClick() {
    if (lock_gob.Active() || add_gob.Active()) return;
    if (const engine::Callback<void()> then = tapped) then();
}

// ---- the page

void TowerHeroAccessoriesBuffItem::SetData(const std::string& desc) {
    buff_desc->SetValue(StringData::Instance().GetString(desc));
}

void TowerHeroAccessoriesUI::OnShow() {
    TowerScreen::OnShow();
    for (size_t site = 0; site < items.size(); ++site) {
        if (items[site])
            items[site]->tapped =
                engine::Callback<void()>([this, site] { ChooseItem(static_cast<int32_t>(site)); });
    }
}

void TowerHeroAccessoriesUI::Open(int32_t hero) {
    hero_ = hero;
    Object().SetActive(true);
    UpdateAccessories();
}

void TowerHeroAccessoriesUI::UpdateAccessories() {
    for (size_t site = 0; site < items.size(); ++site)
        items[site]->SetData(hero_, static_cast<int32_t>(site));
    ChooseItem(choose_site_);
}

void TowerHeroAccessoriesUI::ChooseItem(int32_t site) {
    choose_site_ = site;
    const TowerHeroAccessoryInfo* worn = Worn(hero_, site);
    const HeroAccessoriesLevelVO* level =
        worn ? CardConfigManager::Instance().GetHeroAccessoriesLevel(worn->config_id, worn->star) : nullptr;
    buffs_.Show(buff_template, FieldOf(level, &HeroAccessoriesLevelVO::trigger_desc),
                &TowerHeroAccessoriesBuffItem::SetData);
    for (size_t i = 0; i < items.size(); ++i) items[i]->Mark(static_cast<int32_t>(i) == site);
    EVENT_DEFINE::CHOOSE_ACCESSORIES_SITE_ITEM.Raise();
}

}  // namespace game
