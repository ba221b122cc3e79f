#include "ui/tower/run/tower_tips.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/constants/battle_define.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(TowerChapterChangeUI, num_text, name_text, desc_text, close_button);
FIELDS(TowerItemChangeUI, In(Hidden(show_gob), icon, desc_text));
FIELDS(TowerCollectRewardUI, bg_button, icon, name_text, desc_text, story_text, close_button);

using engine::Concat;

// ---- a level

TowerLevelUp::TowerLevelUp(int32_t level_before) {
    const TowerConfigManager& table = TowerConfigManager::Instance();
    const int32_t level = TowerDBManager::Instance().towerInfo.level;
    // The first level is for heroes with one star.
    const bool has_all_stars = level_before > BATTLE_DEFINE::HERO_MAX_STAR;
    what = TextOf(has_all_stars ? "TOWER_LEVEL_UP_FULL" : "TOWER_LEVEL_UP");
    population = Concat('+', FieldOf(table.GetBattleExpVO(level), &TowerBattleExp::population) -
                                 FieldOf(table.GetBattleExpVO(level_before), &TowerBattleExp::population));
}

TowerFind::TowerFind(const TowerItemInfo& info) {
    if (info.type == TowerItemType::collect) {
        if (const auto* relic = TowerConfigManager::Instance().GetCollectConfig(info.id)) {
            name = TextOf(relic->collection_name);
            icon = relic->collection_icon;
        }
    } else if (info.type == TowerItemType::equip) {
        if (const auto* piece = ShopConfigManager::Instance().TryGetEquipmentVOByID(info.id)) {
            name = TextOf(piece->name);
            icon = piece->icon;
        }
    }
}

// ---- the chapter

void TowerChapterChangeUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerChapterChangeUI::Close>(this));
}

void TowerChapterChangeUI::Open(int32_t chapter) {
    constexpr float seconds = 2;
    num_text->SetValue(TextOf(Concat("TOWER_CHAPTER_NUM_", chapter)));
    name_text->SetValue(TextOf(Concat("TOWER_CHAPTER_NAME_", chapter)));
    desc_text->SetValue(TextOf(Concat("TOWER_CHAPTER_DESC_", chapter)));
    Object().SetActive(true);
    CallLater(seconds, Bind<&TowerChapterChangeUI::Close>(this));
}

// ---- what has changed

void TowerItemChangeUI::OnShow() {
    TowerScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>();
    Listen(EVENT_DEFINE::TOWER_ITEM_CHANGE_TIP, Bind<&TowerItemChangeUI::ChangeTip>(this));
}

// Drops the changes that weren't shown yet.
void TowerItemChangeUI::OnHide() {
    items_.clear();
    is_move_ = false;
    show_gob.SetActive(false);
    CancelCalls();
    TowerScreen::OnHide();
}

void TowerItemChangeUI::ChangeTip(const TowerItemInfo& info) {
    items_.push_back(info);
    if (!is_move_) DoMoveing();
}

void TowerItemChangeUI::DoMoveing() {
    constexpr float usual_width = 240, around_text = 80;
    // In the order of TowerResourceType.
    static constexpr const char* icons[] = {"two-coins", "spectre", "hearts", "upgrade"};
    const TowerItemInfo info = items_.front();
    items_.pop_front();
    is_move_ = true;

    desc_text->SetValue("");
    icon->SetSprite({});
    if (info.type == TowerItemType::resource) {
        const auto place = static_cast<size_t>(info.id - 1);
        icon->SetSprite({.name = place < std::size(icons) ? icons[place] : ""});
        icon->SetTint(engine::look::gold);
        desc_text->SetValue(info.count >= 1 ? Concat('+', info.count) : Concat(info.count));
        desc_text->SetColor(info.count >= 1 ? engine::Hex(0x00ff00) : engine::Hex(0xff0000));
    } else if (const TowerFind found(info); !found.name.empty()) {
        ShowSign(icon, found.icon);
        desc_text->SetValue(TextOf("TOWER_GETITEM_01", {found.name}));
        desc_text->SetColor(engine::look::text);
    }
    show_gob.SetActive(true);
    engine::Area& area = *engine::Area::Of(*show_gob);
    area.SetSize({std::max(usual_width, desc_text->PreferredWidth() + around_text), area.Size().y});
    constexpr float seconds = 1.5f;
    CallLater(seconds, Bind<&TowerItemChangeUI::CompleteDoRoll>(this));
}

void TowerItemChangeUI::CompleteDoRoll() {
    if (!items_.empty()) return DoMoveing();
    is_move_ = false;
    show_gob.SetActive(false);
}

// ---- a relic

void TowerCollectRewardUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerCollectRewardUI::Close>(this));
    Listen(bg_button, Bind<&TowerCollectRewardUI::Close>(this));
}

void TowerCollectRewardUI::Open(const TowerItemInfo& info) {
    const TowerCollectionsVO* relic = TowerConfigManager::Instance().GetCollectConfig(info.id);
    if (!relic) return;
    ShowSign(icon, relic->collection_icon);
    name_text->SetValue(TextOf(relic->collection_name));
    desc_text->SetValue(TextOf(relic->collection_desc));
    story_text->SetValue(TextOf(relic->collection_story_desc));
    Object().SetActive(true);
}

}  // namespace game
