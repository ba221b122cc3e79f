#include "ui/rooms/room_reminder.h"

#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/user_db_manager.h"
#include "app/text/text_of.h"
#include "net/udp_net_manager.h"
#include "ui/base/ui_utils.h"

namespace game {

namespace {

// When a reminder comes, in seconds. It's off unless the first number of its setting says otherwise.
struct Reminder {
    int32_t setting, usual;
    const char* text;

    bool IsOn() const { return SettingItem(static_cast<SYSTEMCONFIG_ID>(setting), 0, 0) != 0; }
    int64_t Ms() const { return SettingOr(static_cast<SYSTEMCONFIG_ID>(setting), usual) * int64_t{1000}; }
};
constexpr Reminder has_called{10035, 90, "SYSTEM_TIPS_513"};
constexpr Reminder has_seats{10038, 30, "SYSTEM_TIPS_514"};

const Reminder& ReminderOf(RoomReminder::CALLTIPS_TYPE about) {
    return about == RoomReminder::CALLTIPS_TYPE::Call ? has_called : has_seats;
}

}  // namespace

void RoomReminder::Begin() {
    *this = {};
}

void RoomReminder::SetCallTime(CALLTIPS_TYPE about) {
    about_ = about;
    const bool is_wanted = about != CALLTIPS_TYPE::Nothing && !is_told_ && ReminderOf(about).IsOn();
    due_ = is_wanted ? Server::Now() + ReminderOf(about).Ms() : -1;
}

void RoomReminder::Update() {
    if (due_ < 0 || Server::Now() < due_ || UserDBManager::Instance().IsRunMainTutorial()) return;
    // Who is signed in elsewhere reads that, in the same dialog: its button is his only way on.
    if (!UDPNetManager::Instance().IsWanted()) return;
    due_ = -1;
    is_told_ = true;
    UIUtils::ShowError(TextOf(ReminderOf(about_).text));
}

}  // namespace game
