// What the player has selected and seen in the campaign, as it is kept on the device.
#include "app/stores/lookups.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "base/serialization/byte_buf.h"
#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"

namespace game {

namespace {

std::string GveDataKey() {
    return engine::Concat("gvelevel_data", Store<UserCurrentDBVO>().session_id);
}

// What earlier versions left there. A broken file counts as none.
std::optional<std::vector<int32_t>> ReadEarlierFile() {
    const std::optional<engine::Bytes> content = engine::ReadFile(
        DEFINE::GVE_FILE_PATH() + UserDBManager::Instance().CetUserPlayerPrefsKey("gve_data"));
    if (!content) return std::nullopt;
    std::optional<std::vector<int32_t>> values;
    engine::Guard("the earlier progress of the campaign", [&] {
        tolvi::ByteBuf file(*content, tolvi::ByteBuf::Content::Borrowed);
        std::vector<int32_t> read;
        file.Read(read);
        values = std::move(read);
    });
    return values;
}

std::vector<int32_t> ReadEarlierPreferences() {
    const engine::Preferences& preferences = engine::Preferences::Shared();
    const UserDBManager& store = UserDBManager::Instance();
    std::vector<int32_t> values = {-1, -1, -1};
    values[0] = preferences.GetInt(store.CetUserPlayerPrefsKey("curgvelevel"), -1);
    // The new chapter and the seen one.
    const std::string chapters = preferences.GetText(store.CetUserPlayerPrefsKey("chapter_redpoint"));
    const std::string_view text = chapters;
    const size_t comma = text.find(',');
    if (comma != text.npos && text.find(',', comma + 1) == text.npos) {
        engine::ParseNumber(text.substr(0, comma), values[1]);
        engine::ParseNumber(text.substr(comma + 1), values[2]);
    }
    return values;
}

}  // namespace

void CampaignProgress::LoadGveData() {
    auto saved = tolvi::JsonManager::ReadVO<std::vector<int32_t>>(
        "the saved progress of the campaign",
        tolvi::SaveQueue::Instance().ReadEncryptionDB(GveDataKey()).value_or(""));
    const bool is_saved = saved.has_value();
    if (!saved) saved = ReadEarlierFile();
    current_GveData_List = saved ? std::move(*saved) : ReadEarlierPreferences();
    current_GveData_List.resize(gve_data_count, -1);
    if (!is_saved) SaveGveData();

    currentSelectChapter = -1;
    if (const int32_t level = currentSelectLevel(); level != -1 && level != 0) {
        const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
        currentSelectChapter = FieldOr(info, &LevelInfo::chapter, -1);
        isHall = Is(info, GVELevelType::HALL);
    }
}

void CampaignProgress::SaveGveData() const {
    tolvi::SaveQueue::Instance().SaveEncryptionDB(GveDataKey(),
                                                  tolvi::JsonManager::JsonVoToString(current_GveData_List));
}

}  // namespace game
