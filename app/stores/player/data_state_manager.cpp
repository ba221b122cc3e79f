#include "app/stores/player/data_state_manager.h"

#include <algorithm>
#include <iterator>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_clock.h"
#include "base/serialization/byte_buf.h"
#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "config/constants/define.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"

namespace game {

namespace {

std::string CommentKey() {
    return engine::Concat("appstore_data", Store<UserCurrentDBVO>().user_id);
}

// A reason to ask for a rating. Some hold only where the client comes from a store.
struct Reason {
    AppCommentType type;
    bool needs_store;
    int32_t login_days;
    bool (*holds)(const DataStateManager& state, int64_t count);
};
constexpr Reason reasons[] = {
    {AppCommentType::PASS1_10, true, 3,
     [](const DataStateManager& state, int64_t) {
         return state.isAppStoreComment_GvePassLevel &&
                Store<CampaignProgress>().isPassLevelByChapterAndIndex(1, 10);
     }},
    {AppCommentType::PVPLEVEL6, false, 3,
     [](const DataStateManager& state, int64_t) {
         return Store<UserCurrentDBVO>().level > 4 && Store<PvpRanks>().MaxRankLevel() > 5 &&
                (state.isAppStoreComment_PvpLevelUp || state.isAppStoreComment_PvpWin);
     }},
    {AppCommentType::PETPASS, false, 5,
     [](const DataStateManager& state, int64_t) { return state.isAppStoreComment_GvePassLevel_PET900024; }},
    {AppCommentType::GACHA_CARD10_2, true, 5,
     [](const DataStateManager&, int64_t cards) { return cards > 1; }},
    {AppCommentType::HEROACCESSORIES, true, 3,
     [](const DataStateManager&, int64_t accessories) { return accessories > 0; }},
    {AppCommentType::ACHIEVE500, true, 3,
     [](const DataStateManager&, int64_t points) { return points > 499; }},
};
constexpr bool is_from_store = DEFINE::channel_id == 6 || DEFINE::channel_id == 3;

// Earlier versions kept the numbers in a file of their own.
std::vector<int32_t> ReadOlderComment() {
    std::vector<int32_t> numbers;
    const std::optional<engine::Bytes> file = engine::ReadFile(
        engine::Concat(DEFINE::APPSTORECOMMENT_FILE_PATH(), Store<UserCurrentDBVO>().user_id, "app_data"));
    if (!file) return numbers;
    engine::Guard("older rating", [&] {
        numbers = tolvi::ByteBuf(*file, tolvi::ByteBuf::Content::Borrowed).ReadInt32Array();
    });
    return numbers;
}

}  // namespace

void DataStateManager::InitRaidRoom() {
    raid_friends_invite_time.Clear();
    raid_friends_refuse_time.Clear();
    raid_player_state_list.clear();
}

const std::string& DataStateManager::GetChapterName(int32_t chapter) const {
    const ChapterInfo* info = Store<CampaignProgress>().GetChapters(true).Find(chapter);
    const int32_t first = info && !info->levelList.empty() ? info->levelList.front().levelID : -1;
    return FieldOf(LevelCampaignConfigManager::Instance().GetLevelInfo(first), &LevelInfo::chapters_name);
}

// ---- ratings: saved as a list of eight numbers

void DataStateManager::LoadAppStoreComment() {
    constexpr size_t saved_numbers = 8;
    const std::string saved = tolvi::SaveQueue::Instance().ReadEncryptionDB(CommentKey()).value_or("[]");
    std::vector<int32_t> numbers =
        tolvi::JsonManager::ReadVO<std::vector<int32_t>>("rating", saved).value_or(std::vector<int32_t>());
    const bool is_known = !numbers.empty();
    if (!is_known) numbers = ReadOlderComment();
    numbers.resize(saved_numbers);
    comment_ = {.last_login = {numbers[0], numbers[1], numbers[2]},
                .days = numbers[3],
                .rated = numbers[4],
                .last_asked = {numbers[5], numbers[6], numbers[7]}};
    if (!is_known) SaveAppStoreComment();
}

void DataStateManager::SaveAppStoreComment() const {
    const auto& [login, days, rated, asked] = comment_;
    const std::vector<int32_t> numbers = {login[0], login[1], login[2], days,
                                          rated,    asked[0], asked[1], asked[2]};
    tolvi::SaveQueue::Instance().SaveEncryptionDB(CommentKey(), tolvi::JsonManager::JsonVoToString(numbers));
}

DataStateManager::Date DataStateManager::Today() {
    const std::tm today = GameClock::GetDateTime(Server::Now() / 1000);
    return {today.tm_year + 1900, today.tm_mon + 1, today.tm_mday};
}

void DataStateManager::SetAppStoreCommentLoginDate() {
    if (!CheckAppStoreCommentLoginDate()) return;
    comment_.last_login = Today();
    ++comment_.days;
    SaveAppStoreComment();
}
bool DataStateManager::CheckAppStoreCommentLoginDate() const {
    return !IsAppAppStoreCommentFinish() && comment_.last_login != Today();
}
bool DataStateManager::CheckAppStoreTodayPop() const {
    return comment_.last_asked == Today();
}
void DataStateManager::SetAppStoreCommentPop() {
    comment_.last_asked = Today();
    SaveAppStoreComment();
}
void DataStateManager::SaveAppStoreCommentFinish() {
    ++comment_.rated;
    SaveAppStoreComment();
}
int32_t DataStateManager::CheckAppStoreCommentTimes() const {
    return engine::Preferences::Shared().GetInt(
        engine::Concat(Store<UserCurrentDBVO>().user_id, "appStoreCommentTimes"));
}
bool DataStateManager::IsAppAppStoreCommentFinish() const {
    return CheckAppStoreCommentTimes() != 0 || comment_.rated > 0;
}

bool DataStateManager::IsPopAppStoreComment(AppCommentType type, int64_t count) const {
    const auto reason = std::find_if(std::begin(reasons), std::end(reasons),
                                     [&](const Reason& row) { return row.type == type; });
    return reason != std::end(reasons) && (is_from_store || !reason->needs_store) &&
           CheckAppStoreCommentLoginDayCount(reason->login_days) && reason->holds(*this, count);
}

}  // namespace game
