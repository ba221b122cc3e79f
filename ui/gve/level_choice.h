#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/stores/player/user_current_db_vo.h"

namespace game {

struct LevelInfo;

class Landscape;

// A chapter of the lobby, and its chosen level.
struct GveChapterModel {
    int32_t curSelect = -1;
    int32_t chapter_id = -1;
    ChapterInfo chapterInfo;  // levelList has those of the week, too
    bool is_hall = false;
    std::shared_ptr<Landscape> land;  // of its map

    const std::vector<LevelOpenData>& Levels() const {
        return is_hall ? chapterInfo.hallLevelList : chapterInfo.levelList;
    }
};

// Decides which level the lobby shows first: the next one for the player, unless he has chosen another one
// that he can still play. -1 without one.
struct LevelChoice {
    // The first level of the chapter that the player hasn't passed, if it's open.
    static int32_t GetChapterMaxOpenLevel(const ChapterInfo& chapter, bool is_hall, bool is_week);
    static int32_t GetSelectLevelByChapter(int32_t chapter, bool is_hall);
    // The level that is shown when the player comes into the lobby. Also decides whether hard variants are
    // shown.
    static int32_t GetSelectLevel();

    static std::vector<GveChapterModel> Chapters(bool is_hall);
    // Null for unknown levels.
    static const LevelInfo* InfoOf(int32_t level);
    // The level's number as players read it: its place among all levels of its kind, from 1. 0 for weekly
    // levels.
    static int32_t NumberOf(const LevelInfo& level);
    // Whether the player has attempts at weekly levels left.
    static bool HasWeekAttempts();
    static int32_t WeekAttemptsLeft();
};

}  // namespace game
