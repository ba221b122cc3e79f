#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/stores/player/user_current_db_vo.h"
#include "base/ordered_map.h"
#include "net/messages/endless_records.h"
#include "net/messages/gve_records.h"

namespace game {

using S2CGveInfo = S2C_GVEInfo;

struct EndlessRoomSecretInfo {
    int32_t session_id = 0;
    int32_t goods_uid = 0;
    int32_t goods_id = 0;
    std::string player_name;  // empty once the player has left
    std::vector<int32_t> straight_entry_ids;
    std::vector<int32_t> burden_entry_ids;
};
struct EndLessSecretRoomInfo {
    int32_t room_id = 0;
    std::string room_name;
    int32_t level = 0;
    int32_t room_leader_session_id = 0;
    bool select_apply_flag = false;
    int32_t mainland_level = 0;
    tolvi::OrderedMap<int32_t, EndlessRoomSecretInfo> index_to_key_info;
};

struct CampaignProgressData {
    EndLessSecretRoomInfo secret_room_info;
    int32_t currentSelectChapter = -1;  // of the selected level
    bool isHall = false;                // whether that is one of the hall
    bool IsOpenSpecialChannel = false;  // the way through the prologue
    std::vector<int32_t> RollBackList;  // where to return to: the last one first
    bool isGuildToRank = false;
};

// Levels and chapters of the co-operative and the endless mode. Sets of levels, as the server sends them, are
// read with IsOpenLevel.
class CampaignProgress : public CampaignProgressData {
  public:
    void SetGveLevelInfo(const S2C_GVEInfo& info);
    void SetEndlessInfo(const S2C_EGVEAlchemyInfo& info) { endlessInfo = info; }
    void SetSecretRoomInfo(const S2C_EndlessGVERoomInfo& room);
    // Forgets which level is selected.
    void ResetGve();

    // The prologue: levels before the first chapter, for some players.
    void SetPrologueChapter();
    bool IsPassPrologue() const;
    bool IsHasPrologue() const;
    // The first one that the player hasn't passed; 0 when the prologue is over.
    int32_t GetNextPrologueLevel() const;

    bool GveIsOpenLevel(int32_t level) const;
    bool GveIsPassLevel(int32_t level) const;
    // The level's place in its chapter counts from 1.
    bool isPassLevelByChapterAndIndex(int32_t chapter, int32_t index) const;
    bool IsOpenStory() const { return isPassLevelByChapterAndIndex(1, 10); }
    bool IsRankLevelOpenGve() const;

    const Chapters& GetChapters(bool is_has_prologue) const;
    int32_t GetChapterNum(bool is_has_prologue) const {
        return static_cast<int32_t>(GetChapters(is_has_prologue).Count());
    }
    // The chapter's levelList has the levels of the weekly challenge or not. Nothing for an unknown chapter.
    std::optional<ChapterInfo> GetChapterInfo(int32_t chapter, bool is_has_week) const;
    // Across chapters; the level itself at the end of all. -1 for unknown levels and those of the hall, the
    // first level of all for 0.
    int32_t GetNextLevel(int32_t level) const;
    int32_t GetPreviousLevel(int32_t level) const;
    // 0 without one.
    int32_t GetGveMaxOpenLevel(LevelKinds kinds) const;
    int32_t GetGveMaxPassLevel() const;
    bool isUseGveSelectGuide() const;

    bool IsHasHallByChapter(int32_t chapter) const;
    bool IsOpenHallByChapter(int32_t chapter) const;
    // Whether the player has yet to hear that it's open.
    bool IsShowHallOpenTips(int32_t chapter) const;

    bool IsOpenEndless() const;
    bool IsShowEndlessOpenTips(int32_t level) const;
    bool EndlessIsOpenLevel(int32_t level) const;
    bool EndlessIsPassLevel(int32_t level) const;
    int32_t EndlessGetMaxWave(int32_t level) const;
    int32_t EndlessSweepTimes(int32_t level) const;
    int32_t EndlessSinglePassWave(int32_t level) const;
    int32_t EndlessGetMainLandExp(int32_t endless_level) const;

    S2CGveInfo gveLevelInfo;
    S2C_EGVEAlchemyInfo endlessInfo;
    int32_t EndlessMaxCount = 1;
    int32_t current_endless_level = 0;  // of the room
    int32_t current_endless_mainland_exp = 0;
    int32_t initChapter = 0;  // 0 while the prologue lies ahead
    std::string bsyz_password;
    std::string ylqy_password;

    // What the player has selected and seen; SaveGveData keeps it on the device. -1 is nothing.
    static constexpr size_t gve_data_count = 10;
    std::vector<int32_t> current_GveData_List = std::vector<int32_t>(gve_data_count, -1);
    int32_t& currentSelectLevel() { return current_GveData_List[0]; }
    // Chapters whose red dots were raised, and seen by the player: normal levels, then those of the hall.
    int32_t& newChpater_Redpoint() { return current_GveData_List[1]; }
    int32_t& preChpater_Redpoint() { return current_GveData_List[2]; }
    int32_t& newChpater_Redpointhall() { return current_GveData_List[3]; }
    int32_t& preChpater_Redpointhall() { return current_GveData_List[4]; }
    int32_t& currentStorySelectLevel() { return current_GveData_List[8]; }
    int32_t& currentStoryOpenChapter() { return current_GveData_List[9]; }
    void LoadGveData();
    void SaveGveData() const;

  private:
    enum class Towards { Next, Previous };
    int32_t GetNeighbour(int32_t level, Towards direction) const;
};

}  // namespace game
