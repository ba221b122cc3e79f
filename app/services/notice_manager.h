#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "base/singleton.h"

namespace game {

struct S2C_SystemNotes;

// What a short note is about: the lower, the sooner it's shown.
struct NoteType {
    static constexpr int32_t SYSTEM = 1, ACTIVITY = 2, RED_PACKET = 3, MANUAL = 4;
};
struct NoteInfo {
    int32_t type = 0;
    std::string msg;
    int64_t interval_time = 0;  // seconds until it comes again; 0: never
    int64_t show_time = 0;      // when that is, in seconds of this device
    int32_t param = 0;          // which reminder it is
};

// The notes that wait for the banner of the hall. Main thread only.
class NoticeManager : public tolvi::Singleton<NoticeManager> {
  public:
    // Hears what others want to be told. Once.
    void Init();
    // False when none waits.
    bool GetNoteInfo(NoteInfo& note);
    // With the account.
    void Clear();

    void OnSendNoticeMessage(const S2C_SystemNotes& notes);
    void OnSendNoticeAnyMessage(const std::string& msg, int32_t note_type) { AddNote({note_type, msg}); }
    // A reminder, until it's no longer wanted.
    void OnSendNoticeMessageManual(int32_t msg_type, bool show);

  private:
    void AddNote(const NoteInfo& note);
    void CheckReminders();

    std::deque<NoteInfo> note_link_list_;
    std::vector<NoteInfo> notice_interval_time_List_;
    bool is_init_ = false;
};

}  // namespace game
