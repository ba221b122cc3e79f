#include "app/stores/player/user_current_db_vo.h"

#include <ctime>

#include "app/chat/chat_data_manager.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/lookups.h"
#include "app/stores/people/guild.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/steps/tutorial_config_managers.h"

namespace game {

namespace {

ChapterInfo& ChapterOf(Chapters& chapters, const LevelInfo& level) {
    ChapterInfo& chapter = chapters[level.chapter];
    chapter.chapterID = level.chapter;
    return chapter;
}

// Of a date and time of this device's calendar; nothing when there are not six numbers.
std::optional<int64_t> MillisecondsOf(const std::vector<int32_t>& date) {
    if (date.size() != 6) return std::nullopt;
    std::tm time{};
    time.tm_year = date[0] - 1900;
    time.tm_mon = date[1] - 1;
    time.tm_mday = date[2];
    time.tm_hour = date[3];
    time.tm_min = date[4];
    time.tm_sec = date[5];
    time.tm_isdst = -1;
    return static_cast<int64_t>(std::mktime(&time)) * 1000;
}

void TellTutorial() {
    if (!UserDBManager::Instance().IsSendMainTutorialEvent()) return;
    EVENT_DEFINE::ON_MAINTUTORIAL_LEVEL_EVENT.Raise();
}

}  // namespace

void UserCurrentDBVO::Take(const S2C_UserInfo& info) {
    static_cast<S2C_UserInfo&>(*this) = info;
    icon = info.image.imageurl;
    assistCount = info.assist_times;
}

void UserCurrentDBVO::SetNoble(const S2C_PeerageInfo& peerage) {
    noble_level = peerage.peerage_level;
    noble_exp = peerage.peerage_exp;
}

void UserCurrentDBVO::ForgetPlayer() {
    UserCurrentDBVO next;
    next.session_id = session_id;
    static_cast<AccountInfo&>(next) = *this;
    *this = std::move(next);
}

void UserCurrentDBVO::SetData(const S2C_UserInfo& info) {
    Take(info);
    SetNoble(info.peerage_info);
    prelevel = level;
    TutorialDBManager::Instance().SetDataStep(info.tutorial_steps);

    SetGveOldplayerClearTutorial();
    SetVipDefaultShow();
    SetAssistMaxCount();
    SetChapter();
    SetGveSelectGuideLevel();
    SetEnergyAndCount();
    Store<EnergyAndLimits>().SetLimitsFromTables();
    Store<Guild>().SetRedPackCondition();
    Store<CampaignProgress>().EndlessMaxCount =
        SettingOr(SYSTEMCONFIG_ID::ENDLESS_MAXCOUNT, Store<CampaignProgress>().EndlessMaxCount);

    TellTutorial();
    guide_Main_isfinish = GuideManager::Instance().IsMainFinish();
    Store<CampaignProgress>().SetPrologueChapter();
}

void UserCurrentDBVO::UpdateData(const S2C_UserInfo& info) {
    const bool has_new_level = info.level != level;
    const int32_t old_noble_level = noble_level;
    Take(info);
    SetNoble(info.peerage_info);
    if (has_new_level) RedDotManager::Instance().OnLevelUp();
    // Later, as the heroes whom the level brings come with the next messages.
    if (old_noble_level < noble_level) EVENT_DEFINE::NOBLE_LEVEL_UP.Queue(old_noble_level, noble_level);

    TutorialDBManager::Instance().UpDataStep(info.tutorial_steps);
    SetGveOldplayerClearTutorial();
    TellTutorial();
    GuideManager& guides = GuideManager::Instance();
    guides.SendNetSave();
    guide_Main_isfinish = guides.IsMainFinish();
    if (guides.isRuning()) {
        EVENT_DEFINE::GUIDE_CHANGE_PLAYER.Raise();
    }
    ChatDataManager::Instance().RefreshChannelAllCallUp();

    Store<CampaignProgress>().SetPrologueChapter();
    if (UserGuildMemberVO* self = Store<Guild>().guild_info.GetGuildMeberVO(session_id)) {
        self->image = image;
        self->name = name;
    }
}

// Players from before the tutorial need not learn what they know.
void UserCurrentDBVO::SetGveOldplayerClearTutorial() {
    const TutorialMainConfigManager& config = TutorialMainConfigManager::Instance();
    const std::optional<int64_t> first_new_player = MillisecondsOf(config.GetOldplayerTime());
    if (!first_new_player) return;
    isGveOldPlayer = create_time < *first_new_player;
    if (!isGveOldPlayer) return;

    TutorialDBManager& tutorials = TutorialDBManager::Instance();
    bool has_changed = false;
    for (const int32_t group : config.GetClearTutorialGroupid()) {
        if (tutorials.IsFinishGroup(TutorialType::MAIN, group)) continue;
        tutorials.SetTutorialFinishValue(TutorialType::MAIN, group);
        has_changed = true;
    }
    if (has_changed) tutorials.SendUpdateTutorial();
}

void UserCurrentDBVO::SetVipDefaultShow() {
    vip_defaultShow_level = SettingOr(SYSTEMCONFIG_ID::VIP_DEFAULTSHOW_LEVEL, 10);
    vip_isShowLimitLevel = SettingItem(SYSTEMCONFIG_ID::VIP_DEFAULTSHOW_LEVEL, 0, 0);
}

void UserCurrentDBVO::SetAssistMaxCount() {
    assistMaxCount = SettingOr(SYSTEMCONFIG_ID::NEWROOM_MAXCOUNT, assistMaxCount);
}

void UserCurrentDBVO::SetChapter() {
    prologue_chapterDic.Clear();
    const std::vector<int32_t>& prologue = SettingList(SYSTEMCONFIG_ID::PROLOOGUE_LEVELNUM);
    if (!prologue.empty()) prologueLevelStartID = prologue.front();
    const LevelCampaignConfigManager& campaign = LevelCampaignConfigManager::Instance();
    for (const int32_t id : prologue) {
        const LevelInfo* info = campaign.GetLevelInfo(id);
        if (!info) continue;
        prologueLevelEndID = info->level;
        ChapterInfo& chapter = ChapterOf(prologue_chapterDic, *info);
        chapter.levelList.push_back({.levelID = info->level});
        chapter.levelWeekList.push_back({.levelID = info->level});
    }

    gve_chapterDic.Clear();
    const std::vector<int32_t>& levels = SettingList(SYSTEMCONFIG_ID::GVE_LEVELNUM);
    if (!levels.empty()) normalLevelStartID = levels.front();
    for (const int32_t id : levels) {
        const LevelInfo* info = campaign.GetLevelInfo(id);
        if (!info) continue;
        ChapterInfo& chapter = ChapterOf(gve_chapterDic, *info);
        const LevelOpenData entry{.levelID = info->level};
        if (Is(info, GVELevelType::NORMAL)) {
            normalLevelStartID = std::min(normalLevelStartID, info->level);
            chapter.levelList.push_back(entry);
        }
        if (Is(info, GVELevelType::NORMAL) || Is(info, GVELevelType::WEEKCHALLENGE))
            chapter.levelWeekList.push_back(entry);
        if (Is(info, GVELevelType::HALL)) chapter.hallLevelList.push_back(entry);
    }
}

void UserCurrentDBVO::SetGveSelectGuideLevel() {
    gve_select_guide_level = SettingList(SYSTEMCONFIG_ID::GVE_SELECT_GUIDE_LEVEL);
    gve_select_guide_chapter =
        gve_select_guide_level.empty()
            ? -1
            : LevelCampaignConfigManager::Instance().getChapterByLevel(gve_select_guide_level.back());
}

void UserCurrentDBVO::SetEnergyAndCount() {
    energy_max = SettingOr(SYSTEMCONFIG_ID::ENERGY_MAX, 180);
    energy_topmax = SettingOr(SYSTEMCONFIG_ID::ENERGY_TOPMAX, 1000);
    energy_recovery_time = SettingItem(SYSTEMCONFIG_ID::ENERGY_RECOVERY, 0, 6) * 60'000;
    energy_recovery_value = SettingItem(SYSTEMCONFIG_ID::ENERGY_RECOVERY, 1, 1);
    energy_buy_num = SettingOr(SYSTEMCONFIG_ID::ENERGY_BUY_INFO, 60);
    energy_id = SettingItem(SYSTEMCONFIG_ID::ENERGY_BUY_INFO, 0, 100822);
    energy_cost = FieldOf(Setting(SYSTEMCONFIG_ID::ENERGY_BUY_INFO), &SystemVO::resource);
    energy_buy_init_count = SettingOr(SYSTEMCONFIG_ID::ENERGY_COUNT, 0);
    double_reward_maxcount = SettingOr(SYSTEMCONFIG_ID::DOUBLEREWARD_MAXCOUNT, 2);
    story_stamina_max = SettingOr(SYSTEMCONFIG_ID::STORY_STAMINA_MAX, 100);
    story_stamina_topmax = SettingOr(SYSTEMCONFIG_ID::STORY_STAMINA_TOPMAX, 300);
    story_stamina_buy_init_count = SettingOr(SYSTEMCONFIG_ID::STORY_STAMINA_COUNT, 0);
    story_stamina_buy_num = SettingOr(SYSTEMCONFIG_ID::STORY_STAMINA_BUY_INFO, 60);
    story_stamina_id = SettingItem(SYSTEMCONFIG_ID::STORY_STAMINA_BUY_INFO, 0, 100853);
    story_stamina_cost = FieldOf(Setting(SYSTEMCONFIG_ID::STORY_STAMINA_BUY_INFO), &SystemVO::resource);
}

void UserCurrentDBVO::SetAllChapter(bool has_prologue) {
    all_chapterDic.Clear();
    if (has_prologue) all_chapterDic = prologue_chapterDic;
    for (const auto& [id, chapter] : gve_chapterDic) all_chapterDic[id] = chapter;
}

int32_t UserCurrentDBVO::OpenMaxChapter(bool is_hall) const {
    int32_t last = -1;
    for (const auto& [id, chapter] : all_chapterDic) {
        const std::vector<LevelOpenData>& levels = is_hall ? chapter.hallLevelList : chapter.levelList;
        if (id == 0 || id == 1 || levels.empty()) continue;
        if (Store<CampaignProgress>().GveIsOpenLevel(levels.front().levelID)) {
            last = std::max(last, chapter.chapterID);
        }
    }
    return last;
}

bool UserCurrentDBVO::IsPassLevel(int32_t level) const {
    return IsOpenLevel(passed_gve_level, level);
}

bool UserCurrentDBVO::IsPassLastByLevel(int32_t level) const {
    const ChapterInfo* chapter =
        all_chapterDic.Find(LevelCampaignConfigManager::Instance().getChapterByLevel(level));
    return chapter && !chapter->levelList.empty() && IsPassLevel(chapter->levelList.back().levelID);
}

int32_t UserCurrentDBVO::GetGveMaxPassLevel(LevelKinds kinds) const {
    return MaxGveLevel(kinds, [this](int32_t level) { return IsPassLevel(level); });
}

}  // namespace game
