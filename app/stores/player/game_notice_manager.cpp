#include "app/stores/player/game_notice_manager.h"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <utility>

#include "app/stores/player/notice_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "base/storage/download_manager.h"
#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "config/constants/define.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace game {

namespace {

using tolvi::DownLoadManager;
using tolvi::JsonManager;

// Addresses without a host are below the one that serves the content.
std::string WholeUrl(const std::string& url) {
    return url.find("://") == std::string::npos ? DEFINE::ContentUrl(url) : url;
}

bool IsFor(const GameNoteMenuCustomConfigVO& entry, int32_t channel) {
    constexpr int32_t all = -1;
    if (entry.channels.empty() || entry.channels == "empty") return true;
    std::istringstream parts(entry.channels);
    for (std::string part; std::getline(parts, part, ',');) {
        int32_t id = 0;
        if (engine::ParseNumber(part, id) && (id == channel || id == all)) return true;
    }
    return false;
}

}  // namespace

std::vector<int32_t>& GameNoticeManager::Opened() const {
    std::string key = engine::Concat("gamenotice_data", Store<UserCurrentDBVO>().user_id);
    if (key != opened_key_) {
        opened_key_ = std::move(key);
        const std::string saved = tolvi::SaveQueue::Instance().ReadEncryptionDB(opened_key_).value_or("[]");
        opened_ =
            JsonManager::ReadVO<std::vector<int32_t>>("read notices", saved).value_or(std::vector<int32_t>());
    }
    return opened_;
}

void GameNoticeManager::InitData() {
    engine::LogInfo("GameNoticeManager InitData");
    ++login_;
    is_menu_awaited_ = is_menu_missing_ = false;
    all_note_menu_list.clear();
    all_note_list_.clear();
}

void GameNoticeManager::LoadDownloadMenu() {
    if (!all_note_menu_list.empty() || !DEFINE::IsGameNote())
        return EVENT_DEFINE::GAMENOTICE_DOWNLOAD_MENU_FINISH.Raise();
    if (std::exchange(is_menu_awaited_, true)) return;
    DownLoadManager::Instance().DownloadFiles(
        DEFINE::GAMENOTE_CONFIG_URL(), DownLoadManager::Cache::Skip,
        [this, login = login_](const std::string&, const tolvi::DownloadedData& data) {
            if (login == login_) TakeMenu(DownLoadManager::DataAsText(data));
        });
}

void GameNoticeManager::TakeMenu(const std::string& text) {
    is_menu_awaited_ = false;
    const auto menu = JsonManager::ReadVO<std::vector<GameNoteMenuCustomConfigVO>>("menu of notices", text);
    is_menu_missing_ = !menu;
    if (menu) {
        all_note_menu_list.clear();
        const int64_t now = Server::Now();
        std::copy_if(menu->begin(), menu->end(), std::back_inserter(all_note_menu_list),
                     [&](const GameNoteMenuCustomConfigVO& entry) {
                         return entry.start_time <= now && now <= entry.end_time &&
                                IsFor(entry, DEFINE::channel_id);
                     });
    }
    EVENT_DEFINE::GAMENOTICE_DOWNLOAD_MENU_FINISH.Raise();
}

void GameNoticeManager::DownloadGameNotice(int32_t id, const std::string& url) {
    if (url.empty()) return TakeNotice(id, "");
    DownLoadManager::Instance().DownloadFiles(
        WholeUrl(url), DownLoadManager::Cache::Skip,
        [this, id, login = login_](const std::string&, const tolvi::DownloadedData& data) {
            if (login == login_) TakeNotice(id, DownLoadManager::DataAsText(data));
        });
}

void GameNoticeManager::TakeNotice(int32_t id, const std::string& text) {
    if (const auto notice = JsonManager::ReadVO<GameNoteCustomConfigVO>("notice", text)) AddNotice(*notice);
    EVENT_DEFINE::GAMENOTICE_DOWNLOAD_INFO_FINISH.Raise(id);
}

const GameNoteCustomConfigVO* GameNoticeManager::GetNotice(int32_t id) const {
    const auto notice = all_note_list_.find(id);
    return notice == all_note_list_.end() ? nullptr : &notice->second;
}

std::vector<GameNoteMenuCustomConfigVO> GameNoticeManager::GetResourceLoadDisplay() const {
    std::vector<GameNoteMenuCustomConfigVO> shown;
    std::copy_if(all_note_menu_list.begin(), all_note_menu_list.end(), std::back_inserter(shown),
                 [](const GameNoteMenuCustomConfigVO& entry) { return entry.resource_load_display; });
    return shown;
}

void GameNoticeManager::AddRecord(int32_t id) {
    if (IsRecordByID(id)) return;
    Opened().push_back(id);
    tolvi::SaveQueue::Instance().SaveEncryptionDB(opened_key_, JsonManager::JsonVoToString(opened_));
}

bool GameNoticeManager::IsRecordByID(int32_t id) const {
    return std::ranges::find(Opened(), id) != opened_.end();
}

bool GameNoticeManager::IsRedPointByType(int32_t type) const {
    return std::any_of(all_note_menu_list.begin(), all_note_menu_list.end(),
                       [&](const GameNoteMenuCustomConfigVO& entry) {
                           return entry.type_first == type && !IsRecordByID(entry.id);
                       });
}

bool GameNoticeManager::isHasRedPoint() const {
    return std::any_of(all_note_menu_list.begin(), all_note_menu_list.end(),
                       [&](const GameNoteMenuCustomConfigVO& entry) { return !IsRecordByID(entry.id); });
}

}  // namespace game
