#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/store.h"
#include "base/ordered_map.h"

namespace game {

// Why the player is asked to rate the game.
enum class AppCommentType : int32_t {
    NULL_ = -1,
    LOGIN_TWODAY,
    PASS1_5,
    PASS1_10,
    PVPLEVEL6,
    PETPASS,
    GACHA_CARD10_2,
    HEROACCESSORIES,
    ACHIEVE500,
};

struct DataStateData {
    bool isGveSettlement = false;  // there has been one
    int32_t previousSelectLevel = -1, previousSelectChapter = -1;
    // Why the last room was left.
    bool is_leader_no_start_quit = false, is_player_no_ready_quit = false, is_leader_no_operate_quit = false;
    // What may be a reason to ask for a rating.
    bool isAppStoreComment_GvePassLevel = false, isAppStoreComment_GvePassLevel_PET900024 = false;
    bool isAppStoreComment_PvpWin = false, isAppStoreComment_PvpLevelUp = false;
};

// Small things that one screen or state leaves for another, and when the player was asked to rate the game.
// Main thread only.
class DataStateManager : public DataStateData {
  public:
    static DataStateManager& Instance() { return Store<DataStateManager>(); }

    // ---- rooms
    int32_t raid_join_room_id = -1;
    std::string raid_join_room_password;
    // Of the last invitation that the player has sent.
    int32_t raid_invite_friend_room_id = 0, raid_invite_friend_player_session = 0;
    // Server time by friend, in ms.
    tolvi::OrderedMap<int32_t, int64_t> raid_friends_invite_time, raid_friends_refuse_time;
    std::vector<int32_t> raid_player_state_list;
    void InitRaidRoom();
    void UpdateRaidRoom(const std::vector<int32_t>& states) { raid_player_state_list = states; }

    // ---- levels
    bool is_prologue_end_pass = false;  // before the last battle of the prologue began
    // The text key of a chapter's name; 0 is the prologue. Empty without such a chapter.
    const std::string& GetChapterName(int32_t chapter) const;

    // ---- ratings
    void LoadAppStoreComment();
    void SaveAppStoreComment() const;
    // Counts the days on which the player has come, until the game is rated.
    void SetAppStoreCommentLoginDate();
    bool CheckAppStoreCommentLoginDate() const;
    bool CheckAppStoreCommentLoginDayCount(int32_t days) const { return comment_.days >= days; }
    // The player was asked today; he is being asked.
    bool CheckAppStoreTodayPop() const;
    void SetAppStoreCommentPop();
    void SaveAppStoreCommentFinish();
    int32_t CheckAppStoreCommentTimes() const;
    bool IsAppAppStoreCommentFinish() const;
    // Whether this is a reason now. The count is what some reasons are about: cards, accessories, points.
    bool IsPopAppStoreComment(AppCommentType type, int64_t count = 0) const;

  private:
    using Date = std::array<int32_t, 3>;  // year, month and day
    static Date Today();

    struct Comment {
        Date last_login{};
        int32_t days = 0;   // with a login
        int32_t rated = 0;  // how often
        Date last_asked{};
    } comment_;
};

}  // namespace game
