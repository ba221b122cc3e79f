#include "app/services/notice_manager.h"

#include <algorithm>
#include <utility>

#include "app/stores/player/notice_events.h"
#include "app/stores/settings.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "net/messages/account_records.h"

namespace game {

void NoticeManager::Init() {
    if (std::exchange(is_init_, true)) return;
    EVENT_DEFINE::SEND_NOTE_MESSAGE_ANY.Listen(engine::Bind<&NoticeManager::OnSendNoticeAnyMessage>(this));
    EVENT_DEFINE::SEND_NOTE_MESSAGE_MANUAL.Listen(
        engine::Bind<&NoticeManager::OnSendNoticeMessageManual>(this));
}

void NoticeManager::Clear() {
    note_link_list_.clear();
    notice_interval_time_List_.clear();
    EVENT_DEFINE::SHOW_SYSTEM_NOTICE.Raise();
}

bool NoticeManager::GetNoteInfo(NoteInfo& note) {
    CheckReminders();
    if (note_link_list_.empty()) return false;
    note = std::move(note_link_list_.front());
    note_link_list_.pop_front();
    return true;
}

void NoticeManager::OnSendNoticeMessage(const S2C_SystemNotes& notes) {
    constexpr int32_t scrolls = 2;
    for (const S2C_SystemNote& note : notes.notes) {
        if (note.type == scrolls) AddNote({NoteType::SYSTEM, note.content});
    }
}

void NoticeManager::AddNote(const NoteInfo& note) {
    constexpr size_t most = 6;
    if (note_link_list_.size() >= most) note_link_list_.pop_front();
    const auto place = std::find_if(note_link_list_.begin(), note_link_list_.end(),
                                    [&](const NoteInfo& queued) { return queued.type > note.type; });
    note_link_list_.insert(place, note);
}

void NoticeManager::OnSendNoticeMessageManual(int32_t msg_type, bool show) {
    static constexpr struct {
        int32_t kind;
        SYSTEMCONFIG_ID interval;
        const char* text;
    } reminders[] = {{1, SYSTEMCONFIG_ID{10116}, "SYSTEM_TIPS_634"},
                     {2, SYSTEMCONFIG_ID{10144}, "SYSTEM_TIPS_705"}};
    const auto known = std::find_if(notice_interval_time_List_.begin(), notice_interval_time_List_.end(),
                                    [&](const NoteInfo& note) { return note.param == msg_type; });
    if (!show) {
        if (known != notice_interval_time_List_.end()) notice_interval_time_List_.erase(known);
        return;
    }
    if (known != notice_interval_time_List_.end()) return;
    NoteInfo note{.type = NoteType::MANUAL, .interval_time = 3600, .param = msg_type};
    for (const auto& reminder : reminders) {
        if (reminder.kind != msg_type) continue;
        note.msg = TextOf(reminder.text);
        note.interval_time = SettingOr(reminder.interval, 3600);
    }
    note.show_time = GameUtils::GetCurrentSecond() + note.interval_time;
    notice_interval_time_List_.push_back(note);
    AddNote(note);
}

// One that still waits isn't told twice.
void NoticeManager::CheckReminders() {
    const int64_t now = GameUtils::GetCurrentSecond();
    for (NoteInfo& reminder : notice_interval_time_List_) {
        const bool waits =
            std::any_of(note_link_list_.begin(), note_link_list_.end(), [&](const NoteInfo& note) {
                return note.type == NoteType::MANUAL && note.param == reminder.param;
            });
        if (waits || reminder.show_time >= now) continue;
        reminder.show_time = now + reminder.interval_time;
        AddNote(reminder);
    }
}

}  // namespace game

INSTANCE(game::NoticeManager)
