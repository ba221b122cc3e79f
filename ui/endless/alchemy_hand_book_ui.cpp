#include "ui/endless/alchemy_hand_book_ui.h"

#include <algorithm>
#include <string>

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"
#include "ui/endless/endless_events.h"

namespace game {

FIELDS(AlchemyHandBookItem, handBookUI, face);
FIELDS(AlchemyLevelItem, face, active_level_text, current_value, exp_progress);
FIELDS(AlchemyLevelInfo, desc_text, item_list);
FIELDS(AlchemyHandBookUI, close_button, level_button, level, unlock_num, max_value, gridAdapter,
       In(current_info_obj, alchemyHandBookItem, icon_name, value_num, get_num, current_desc),
       alchemyLevelInfo);

namespace {

constexpr std::string_view unknown = "???";

const tolvi::Rows<AlchemyLevelConfigVo>& LevelsOfAlchemy() {
    return EndlessLevelCampaignConfigManager::Instance().GetAlchemyLevelInfos();
}

std::string TextWith(std::string_view key, int32_t number) {
    return TextOf(key, {engine::Concat(number)});
}

}  // namespace

// ---- an item

void AlchemyHandBookItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&AlchemyHandBookItem::OnSelectClick>(this);
}

void AlchemyHandBookItem::SetData(const AlchemyGridItemModel& item) {
    item_ = item;
    face->Show(item.is_lock ? EquipmentLook() : EquipmentLook::OfAlchemy(item.id));
    face->Mark({.chosen = !item.is_lock && handBookUI->IsChosen(item.id),
                .locked = item.is_lock,
                .faded = item.get_count < 1});
}

void AlchemyHandBookItem::OnSelectClick() {
    if (item_.is_lock) return UIUtils::ShowTip("SYSTEM_TIPS_915");
    EVENT_DEFINE::ALCHEMY_SELECT_ID.Raise(item_.id);
}

// ---- a level

std::vector<AlchemyLevelRow> AlchemyLevelRow::All(int32_t exp) {
    std::vector<AlchemyLevelRow> rows;
    int32_t last_exp = 0;
    for (const AlchemyLevelConfigVo& level : LevelsOfAlchemy()) {
        const int32_t gained = std::max(0, exp - last_exp), needed = level.exp - last_exp;
        const float reached = gained < needed ? static_cast<float>(gained) / static_cast<float>(needed) : 1;
        rows.push_back({.level = level.level, .value = level.value, .id = level.id, .reached = reached});
        last_exp = level.exp;
    }
    if (!rows.empty()) rows.erase(rows.begin());
    return rows;
}

void AlchemyLevelItem::SetData(const AlchemyLevelRow& row) {
    face->Show(EquipmentLook::OfAlchemy(row.id));
    active_level_text->SetValue(TextWith("LEVEL_SHORT", row.level));
    current_value->SetValue(TextWith("ALCHEMY_MOST", row.value));
    exp_progress->SetValue(row.reached);
}

void AlchemyLevelInfo::SetData(int32_t exp) {
    desc_text->SetValue(TextOf("SYSTEM_TIPS_912"));
    FillLater(item_list, [this, exp] { item_list->SetItems(AlchemyLevelRow::All(exp)); });
}

// ---- all of them

void AlchemyHandBookUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&AlchemyHandBookUI::Close>(this));
    Listen(level_button, Bind<&AlchemyHandBookUI::OnLevelClick>(this));
    Listen(EVENT_DEFINE::ENDLESS_UPDATA, Bind<&AlchemyHandBookUI::SetData>(this));
    Listen(EVENT_DEFINE::ALCHEMY_SELECT_ID, Bind<&AlchemyHandBookUI::SetCurrentInfo>(this));
    shows_levels_ = false;
    gridAdapter->SetNormalizedPosition(1);
    SetData();
}

void AlchemyHandBookUI::Open() {
    Object().SetActive(true);
    Server::Send(C2S_MESSAGE_TYPE::GET_ALCHEMY_INFO);
}

void AlchemyHandBookUI::SetData() {
    constexpr int32_t of_single_heroes = 2;
    const EndlessLevelCampaignConfigManager& table = EndlessLevelCampaignConfigManager::Instance();
    const S2C_EGVEAlchemyInfo& own = Store<CampaignProgress>().endlessInfo;
    const AlchemyLevelConfigVo* reached =
        FirstWhere(LevelsOfAlchemy(), &AlchemyLevelConfigVo::level, own.alchemy_level);
    alchemy_list_.clear();
    int32_t unlocked = 0;
    for (const AlchemyEquipConfigVo* item : table.GetAlchemyInfoList()) {
        if (item->type == of_single_heroes) continue;
        const bool is_lock = !reached || reached->value < item->value;
        const int32_t* count = own.alchemy_map.Find(item->id);
        alchemy_list_.push_back({.id = item->id, .get_count = count ? *count : 0, .is_lock = is_lock});
        if (!is_lock) ++unlocked;
    }
    level->SetValue(TextWith("LEVEL_SHORT", own.alchemy_level));
    unlock_num->SetValue(reached ? TextWith("ALCHEMY_UNLOCKED", unlocked) : "");
    max_value->SetValue(reached ? TextWith("ALCHEMY_MOST", reached->value) : "");
    select_id_ = alchemy_list_.empty() ? 0 : alchemy_list_.front().id;
    ShowCurrent();
}

// Of what is locked there is nothing to tell. Only scripts ask for that.
void AlchemyHandBookUI::SetCurrentInfo(int32_t id) {
    const auto is_locked = [id](const AlchemyGridItemModel& entry) {
        return entry.id == id && entry.is_lock;
    };
    if (std::ranges::any_of(alchemy_list_, is_locked)) return;
    select_id_ = id;
    shows_levels_ = false;
    ShowCurrent();
}

// Of an item that the player has never had, only its worth is shown.
void AlchemyHandBookUI::ShowCurrent() {
    FillLater(gridAdapter, [this] { gridAdapter->SetItems(alchemy_list_); });
    const auto item = std::find_if(alchemy_list_.begin(), alchemy_list_.end(),
                                   [&](const auto& entry) { return entry.id == select_id_; });
    const bool is_shown = item != alchemy_list_.end() && !item->is_lock;
    ShowLevels(shows_levels_ || !is_shown);
    current_info_obj.SetActive(!alchemyLevelInfo.Active());
    if (!is_shown) return;
    const EquipmentLook look = EquipmentLook::OfAlchemy(item->id);
    const bool is_known = item->get_count > 0;
    alchemyHandBookItem->Show(look);
    alchemyHandBookItem->Mark({.faded = !is_known});
    icon_name->SetValue(is_known ? look.name : std::string(unknown));
    icon_name->SetColor(look.Color());
    value_num->SetValue(TextWith("ALCHEMY_WORTH", look.value));
    get_num->SetValue(TextWith("ALCHEMY_OWNED", item->get_count));
    current_desc->SetValue(is_known ? look.Description() : std::string(unknown));
}

void AlchemyHandBookUI::OnLevelClick() {
    shows_levels_ = !shows_levels_;
    ShowCurrent();
}

void AlchemyHandBookUI::ShowLevels(bool is_shown) {
    alchemyLevelInfo.SetActive(is_shown);
    level_button->SetStyle(is_shown ? Button::Style::Chosen : Button::Style::Plain);
    if (is_shown) alchemyLevelInfo->SetData(Store<CampaignProgress>().endlessInfo.alchemy_exp);
}

}  // namespace game
