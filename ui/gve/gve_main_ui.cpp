#include "ui/gve/gve_main_ui.h"

#include <algorithm>

#include "app/rooms/joining.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "base/string_data.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/rewards/buy_energy_ui.h"

namespace game {

using engine::Concat;

FIELDS(GveLevelItem, level_button, level_name, level_note, passed_gob, locked_gob);
FIELDS(GveMainUI, close_button, energy_text, buy_power_button, In(levels_gob, level_template), level_title,
       level_chapter, seats_text, cost_text, roomListUI, creatRoomButton, quickButton,
       creatRoomUI);

namespace {

std::string TextOf(std::string_view key) {
    return tolvi::StringData::Instance().GetString(key);
}
const LevelInfo* InfoOf(int32_t level) {
    return LevelCampaignConfigManager::Instance().GetLevelInfo(level);
}

// Those that are played in rooms, chapter by chapter.
std::vector<const LevelInfo*> Levels() {
    std::vector<const LevelInfo*> levels;
    for (const auto& [id, chapter] : Store<CampaignProgress>().GetChapters(false)) {
        for (const LevelOpenData& level : chapter.levelWeekList) {
            if (const LevelInfo* info = InfoOf(level.levelID)) levels.push_back(info);
        }
    }
    return levels;
}

}  // namespace

// ---- levels

void GveLevelItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(level_button, [this] { choose_(level_); });
}

void GveLevelItem::SetData(const LevelInfo& level, bool is_chosen,
                           const Callback<void(int32_t level)>& choose) {
    level_ = level.level;
    choose_ = choose;
    const CampaignProgress& progress = Store<CampaignProgress>();
    const bool is_open = progress.GveIsOpenLevel(level.level);
    level_button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    level_name->SetValue(TextOf(level.name));
    level_note->SetValue(TextOf(level.chapters_name));
    passed_gob.SetActive(is_open && progress.GveIsPassLevel(level.level));
    locked_gob.SetActive(!is_open);
}

void GveMainUI::Open() {
    Object().SetActive(true);
    ShowLevels();
    SetEnergy();
}

void GveMainUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(creatRoomButton, Bind<&GveMainUI::CreateRoom>(this));
    Listen(quickButton, Bind<&GveMainUI::QuickJoin>(this));
    Listen(buy_power_button, [] { BuyEnergyUI::Offer(true); });
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&GveMainUI::ShowLevels>(this));
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&GveMainUI::SetEnergy>(this));
}

void GveMainUI::OnHide() {
    CancelCalls();
    creatRoomUI->Close();
    BasicUIScreen::OnHide();
}

void GveMainUI::SetEnergy() {
    energy_text->SetValue(
        Concat(Store<CampaignProgress>().gveLevelInfo.energy, '/', Store<EnergyAndLimits>().GetMaxEnergy()));
}

// At first the one that he chose last; without one the hardest that is open.
void GveMainUI::ShowLevels() {
    const CampaignProgress& progress = Store<CampaignProgress>();
    const std::vector<const LevelInfo*> levels = Levels();
    const auto is_listed = [&](int32_t level) {
        return std::ranges::find(levels, level, &LevelInfo::level) != levels.end();
    };
    if (!is_listed(level_)) level_ = Store<CampaignProgress>().currentSelectLevel();
    if (!is_listed(level_) || !progress.GveIsOpenLevel(level_)) {
        level_ = levels.empty() ? 0 : levels.front()->level;
        for (const LevelInfo* level : levels) {
            if (progress.GveIsOpenLevel(level->level)) level_ = level->level;
        }
    }
    levels_.Show(level_template, levels, [this](GveLevelItem& item, const LevelInfo* level) {
        item.SetData(*level, level->level == level_, Bind<&GveMainUI::Choose>(this));
    });
    Choose(level_);
}

void GveMainUI::Choose(int32_t level) {
    const bool is_new = level != level_;
    level_ = level;
    if (is_new) {
        return ShowLevels();
    }
    const LevelInfo* info = InfoOf(level);
    roomListUI.SetActive(true);
    roomListUI->InitData(level, FieldOf(info, &LevelInfo::chapter), true);
    level_title->SetValue(TextOf(FieldOf(info, &LevelInfo::name)));
    level_chapter->SetValue(TextOf(FieldOf(info, &LevelInfo::chapters_name)));
    const int32_t seats = FieldOf(info, &LevelInfo::room_player_num);
    seats_text->SetValue(tolvi::StringData::Instance().GetString(seats > 1 ? "GVE_SEATS" : "GVE_ALONE",
                                                                 {std::to_string(seats)}));
    const int32_t energy = FieldOf(info, &LevelInfo::energy);
    cost_text->SetValue(energy > 0
                            ? tolvi::StringData::Instance().GetString("GVE_COST", {std::to_string(energy)})
                            : std::string());
}

void GveMainUI::CreateRoom() {
    if (!IsRefused(GameMode::gve, level_, RoomWay::Create)) creatRoomUI->Open(level_);
}

void GveMainUI::QuickJoin() {
    if (IsRefused(GameMode::gve, level_, RoomWay::Quick)) return;
    CampaignProgress& progress = Store<CampaignProgress>();
    progress.currentSelectLevel() = level_;
    progress.currentSelectChapter = FieldOf(InfoOf(level_), &LevelInfo::chapter);
    Server::Send(C2S_MESSAGE_TYPE::QUICK_JOIN_ROOM,
                 {.player_skill_id = Store<PetCollection>().gve_player_skill_id,
                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index,
                  .level = level_});
    LockUntilAnswer(quickButton, {S2C_MESSAGE_TYPE::ROOM_INFO, S2C_MESSAGE_TYPE::ROOM_INFO_ERROR});
}

}  // namespace game
