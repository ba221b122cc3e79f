#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "app/stores/store.h"
#include "config/records/downloads.h"

namespace game {

// The game's announcements: a menu, the notices that the player has asked for, and which he has opened. Main
// thread only.
class GameNoticeManager {
  public:
    static GameNoticeManager& Instance() { return Store<GameNoticeManager>(); }

    // With each login.
    void InitData();
    // Once; again after it could not be had. Whoever waits for it hears when it's there.
    void LoadDownloadMenu();
    // Whether it was wanted, and couldn't be had.
    bool IsMenuMissing() const { return is_menu_missing_; }
    // One of its entries.
    void DownloadGameNotice(int32_t id, const std::string& url);

    // Null until it has come.
    const GameNoteCustomConfigVO* GetNotice(int32_t id) const;
    std::vector<GameNoteMenuCustomConfigVO> GetResourceLoadDisplay() const;

    void AddRecord(int32_t id);
    bool IsRecordByID(int32_t id) const;
    // Whether there's something on the tab, or on any, that he hasn't opened.
    bool IsRedPointByType(int32_t type) const;
    bool isHasRedPoint() const;

    void AddNotice(const GameNoteCustomConfigVO& notice) { all_note_list_[notice.id] = notice; }

    std::vector<GameNoteMenuCustomConfigVO> all_note_menu_list;  // valid now, for this channel

  private:
    // What the device remembers for whoever is signed in.
    std::vector<int32_t>& Opened() const;
    void TakeMenu(const std::string& text);
    void TakeNotice(int32_t id, const std::string& text);

    std::map<int32_t, GameNoteCustomConfigVO> all_note_list_;
    mutable std::string opened_key_;  // whose these are
    mutable std::vector<int32_t> opened_;
    int64_t login_ = 0;  // what an earlier one has asked for doesn't count
    bool is_menu_awaited_ = false;
    bool is_menu_missing_ = false;
};

}  // namespace game
