#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "base/serialization/row.h"
#include "config/records/shared.h"
#include "net/messages/account_records.h"

namespace game {

enum class LevelKinds { All, WithoutHall, WithoutHallAndWeek };

struct LevelOpenData {
    bool isShowInfo = true;
    int32_t levelID = -1;
};

// The levels of a chapter, each kind in a list of its own.
struct ChapterInfo {
    int32_t chapterID = -1;
    std::vector<LevelOpenData> levelList;
    std::vector<LevelOpenData> hallLevelList;
    std::vector<LevelOpenData> levelWeekList;  // levelList, with those of the weekly challenge
};
using Chapters = tolvi::OrderedMap<int32_t, ChapterInfo>;

// What minors up to an age may spend.
struct AgeAntiData {
    int32_t age = 0;               // below which it holds
    int32_t money_everylimit = 0;  // in all
    int32_t money_onelimit = 0;    // at once
    std::string tips;              // text key
};

// What the login tells before anybody knows which player of the account it will be.
struct AccountInfo {
    int32_t pre_server_id = 0;
    int32_t user_id = 0;
    int32_t server_id = 0;
    std::vector<S2C_ServerInfo> logged_servers;
    std::vector<S2C_ServerInfo> all_servers;
    int32_t trueage = 0;  // of the verified identity
    std::string source_name;
};

// The signed-in player: what the server tells of them, and what the tables make of it.
class UserCurrentDBVO : public S2C_UserInfo, public AccountInfo {
  public:
    UserCurrentDBVO() { name = icon = "empty"; }

    // Only the account and the session_id are those of the next player already.
    void ForgetPlayer();

    // After the login.
    void SetData(const S2C_UserInfo& info);
    // Whenever the server has changed something.
    void UpdateData(const S2C_UserInfo& info);

    // All chapters, with those of the prologue or without.
    void SetAllChapter(bool has_prologue);
    // The last chapter whose first level is open, or its first one in the hall; -1 without one.
    int32_t OpenMaxChapter(bool is_hall) const;

    bool IsPassLevel(int32_t level) const;
    // Whether the chapter of this level is over.
    bool IsPassLastByLevel(int32_t level) const;
    // 0 without one.
    int32_t GetGveMaxPassLevel(LevelKinds kinds) const;

    std::string icon;      // the address of the image
    int32_t prelevel = 0;  // at the login
    int32_t vip_exp = 0;
    int32_t noble_level = 0;
    int32_t noble_exp = 0;
    int32_t unlock_pvp_level = 0;
    int32_t assistCount = 0;
    int32_t god_level = 0;
    int32_t god_exp = 0;
    bool isGveOldPlayer = false;
    bool openNewYearActivity = false;
    bool guide_Main_isfinish = false;

    // From the tables, with what holds without them.
    int32_t vip_defaultShow_level = 10;
    int32_t vip_isShowLimitLevel = 0;
    int32_t assistMaxCount = 0;
    int32_t energy_max = 0;
    int32_t energy_topmax = 0;
    int32_t energy_recovery_time = 0;  // ms
    int32_t energy_recovery_value = 0;
    int32_t energy_buy_num = 0;
    int32_t energy_id = 0;
    tolvi::Rows<ResourceCountVO> energy_cost;
    int32_t energy_buy_init_count = 0;
    int32_t double_reward_maxcount = 0;
    int32_t story_stamina_max = 0;
    int32_t story_stamina_topmax = 0;
    int32_t story_stamina_buy_init_count = 0;
    int32_t story_stamina_buy_num = 0;
    int32_t story_stamina_id = 0;
    tolvi::Rows<ResourceCountVO> story_stamina_cost;
    std::vector<int32_t> gve_select_guide_level;
    int32_t gve_select_guide_chapter = 0;

    Chapters gve_chapterDic;
    Chapters prologue_chapterDic;
    Chapters all_chapterDic;
    int32_t normalLevelStartID = 7;
    int32_t prologueLevelStartID = 1;
    int32_t prologueLevelEndID = 0;  // 0: there is no prologue

  private:
    void Take(const S2C_UserInfo& info);
    void SetNoble(const S2C_PeerageInfo& peerage);
    void SetGveOldplayerClearTutorial();
    void SetVipDefaultShow();
    void SetAssistMaxCount();
    void SetChapter();
    void SetGveSelectGuideLevel();
    void SetEnergyAndCount();
};

}  // namespace game
