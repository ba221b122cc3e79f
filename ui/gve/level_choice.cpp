#include "ui/gve/level_choice.h"

#include <algorithm>

#include "app/stores/player/data_state_manager.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"

namespace game {

namespace {

CampaignProgress& Progress() {
    return Store<CampaignProgress>();
}
const ChapterInfo* ChapterOf(int32_t chapter) {
    return Store<UserCurrentDBVO>().all_chapterDic.Find(chapter);
}

// Whether the level that was chosen last can still be played in this variant of its chapter.
bool Suits(const LevelInfo& level, bool is_hall) {
    if (Is(&level, GVELevelType::HALL)) return is_hall && !Progress().GveIsPassLevel(level.level);
    return !is_hall && (!Is(&level, GVELevelType::WEEKCHALLENGE) || LevelChoice::HasWeekAttempts());
}

}  // namespace

const LevelInfo* LevelChoice::InfoOf(int32_t level) {
    return LevelCampaignConfigManager::Instance().GetLevelInfo(level);
}

int32_t LevelChoice::GetChapterMaxOpenLevel(const ChapterInfo& chapter, bool is_hall, bool is_week) {
    const std::vector<LevelOpenData>& levels = is_hall   ? chapter.hallLevelList
                                               : is_week ? chapter.levelWeekList
                                                         : chapter.levelList;
    int32_t chosen = -1;
    for (const LevelOpenData& level : levels) {
        if (chosen != -1 && !Progress().GveIsOpenLevel(level.levelID)) break;
        chosen = level.levelID;
        if (!Progress().GveIsPassLevel(chosen)) break;
    }
    return chosen;
}

int32_t LevelChoice::GetSelectLevelByChapter(int32_t chapter, bool is_hall) {
    const ChapterInfo* info = ChapterOf(chapter);
    if (!info) return -1;
    const DataStateManager& before = DataStateManager::Instance();
    if (chapter == Store<UserCurrentDBVO>().gve_select_guide_chapter && !is_hall &&
        Progress().isUseGveSelectGuide())
        return GetChapterMaxOpenLevel(*info, false, false);
    if (before.previousSelectChapter != -1 && before.previousSelectChapter == chapter)
        return before.previousSelectLevel;
    const LevelInfo* last = InfoOf(Progress().currentSelectLevel());
    if (last && last->chapter == chapter && Suits(*last, is_hall)) return last->level;
    return GetChapterMaxOpenLevel(*info, is_hall, HasWeekAttempts());
}

int32_t LevelChoice::GetSelectLevel() {
    const LevelInfo* last = InfoOf(Progress().currentSelectLevel());
    const bool is_guided = Progress().isUseGveSelectGuide();
    // The tables may not know the last level any more: then the first chapter is shown.
    if (is_guided || !last || last->chapter == 0 || !ChapterOf(last->chapter)) {
        const ChapterInfo* first = ChapterOf(Progress().initChapter);
        if (!first) return Progress().currentSelectLevel();
        Progress().isHall = false;
        return GetChapterMaxOpenLevel(*first, false, !is_guided && HasWeekAttempts());
    }
    const bool is_hall = Is(last, GVELevelType::HALL);
    Progress().isHall = is_hall && Progress().IsHasHallByChapter(last->chapter);
    const bool is_over = is_hall ? Progress().GveIsPassLevel(last->level)
                                 : Is(last, GVELevelType::WEEKCHALLENGE) && !HasWeekAttempts();
    if (!is_over) return last->level;
    return GetChapterMaxOpenLevel(*ChapterOf(last->chapter), Progress().isHall, HasWeekAttempts());
}

std::vector<GveChapterModel> LevelChoice::Chapters(bool is_hall) {
    std::vector<GveChapterModel> chapters;
    const int32_t first = Progress().initChapter;
    const auto count = static_cast<int32_t>(Store<UserCurrentDBVO>().all_chapterDic.Count());
    for (int32_t chapter = first; chapter < first + count; ++chapter) {
        const std::optional<ChapterInfo> info = Progress().GetChapterInfo(chapter, true);
        if (!info || (is_hall && !Progress().IsOpenHallByChapter(chapter))) continue;
        chapters.push_back({.curSelect = GetSelectLevelByChapter(chapter, is_hall),
                            .chapter_id = chapter,
                            .chapterInfo = *info,
                            .is_hall = is_hall});
    }
    return chapters;
}

int32_t LevelChoice::NumberOf(const LevelInfo& level) {
    const bool is_prologue = level.chapter < 1;
    int32_t number = 0;
    for (const auto& [id, chapter] : Store<UserCurrentDBVO>().all_chapterDic) {
        if (is_prologue != (id < 1)) continue;
        for (const LevelOpenData& entry :
             Is(&level, GVELevelType::HALL) ? chapter.hallLevelList : chapter.levelList) {
            ++number;
            if (entry.levelID == level.level) return number;
        }
    }
    return 0;
}

int32_t LevelChoice::WeekAttemptsLeft() {
    return std::max(LevelCampaignConfigManager::Instance().GetWeekChallengeCount() -
                        Progress().gveLevelInfo.week_challenge_times,
                    0);
}
bool LevelChoice::HasWeekAttempts() {
    return WeekAttemptsLeft() > 0;
}

}  // namespace game
