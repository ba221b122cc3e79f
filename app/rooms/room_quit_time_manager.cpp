#include "app/rooms/room_quit_time_manager.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/chat/chat_data_manager.h"
#include "app/rooms/room_rules.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "base/string_data.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

// Seconds, by the names of their settings.
struct Patience {
    int32_t setting, usual;
    int64_t Ms() const { return SettingOr(static_cast<SYSTEMCONFIG_ID>(setting), usual) * int64_t{1000}; }
};
constexpr Patience leader_nostart{10076, 30};
constexpr Patience leader_quit{10077, 30};
constexpr Patience player_quit{10078, 30};
constexpr Patience player_nostart{10079, 15};

void TellRoom(std::string_view key, const std::vector<std::string>& values = {}) {
    ChatDataManager::Instance().SendRoomLefttimeToChat(tolvi::StringData::Instance().GetString(key, values));
}

int32_t OwnId() {
    return Store<UserCurrentDBVO>().session_id;
}

// Another room, another leader, or other players.
bool IsNew(const RoomView& before, const RoomView& now) {
    return before.room_id != now.room_id || before.leader != now.leader ||
           !std::ranges::equal(
               before.members, now.members, {},
               [](const RoomMemberView& member) { return member.card.session_id; },
               [](const RoomMemberView& member) { return member.card.session_id; });
}

}  // namespace

bool RoomQuitTimeManager::IsLeader() const {
    return room_.leader == OwnId();
}
bool RoomQuitTimeManager::CanStart() const {
    return std::ssize(room_.members) >= rules_->SeatsIn(room_) && room_.IsAllReady();
}

void RoomQuitTimeManager::SetRoomData(const RoomRules& rules, const RoomView& room) {
    if (!rules.idle_timers) return;
    const bool is_same_leader = room_.leader == room.leader;
    if (rules_ != &rules || IsNew(room_, room)) quitTimeList_ = {};
    rules_ = &rules;
    room_ = room;

    QuitTimeData& own = quitTimeList_[self];
    QuitTimeData& leader = quitTimeList_[other];
    const bool is_full = std::ssize(room.members) >= rules.SeatsIn(room);
    const auto hurry_leader = [&](QuitTimeData& countdown) {
        TellWhyNot(countdown, is_full);
        if (!CanStart()) return Restart(countdown, QUITTIMETYPE::NONE);
        const bool runs = countdown.quitTimeType == QUITTIMETYPE::LEADER_NOSTART ||
                          countdown.quitTimeType == QUITTIMETYPE::LEADER_SHOW ||
                          (&countdown == &leader && countdown.quitTimeType == QUITTIMETYPE::NORMAL);
        if (!runs || !is_same_leader) Restart(countdown, QUITTIMETYPE::LEADER_NOSTART);
    };
    const bool is_hall =
        rules.level(room.level).hall_type == GVELevelType::HALL;  // no leader is hurried there
    if (IsLeader()) {
        if (!is_hall) hurry_leader(own);
        return Restart(leader, QUITTIMETYPE::NONE);
    }
    if (!is_hall) hurry_leader(leader);
    const RoomMemberView* member = room.Find(OwnId());
    if (member && member->is_ready) {
        Restart(own, QUITTIMETYPE::NORMAL);
    } else if (own.quitTimeType != QUITTIMETYPE::QUIT) {
        const bool runs =
            own.quitTimeType == QUITTIMETYPE::PLAYER_NOSTART || own.quitTimeType == QUITTIMETYPE::PLAYER_SHOW;
        if (!runs) Restart(own, QUITTIMETYPE::PLAYER_NOSTART);
    }
}

// Why the player doesn't leave, after the others have read that he would.
void RoomQuitTimeManager::TellWhyNot(const QuitTimeData& countdown, bool is_full) const {
    if (!countdown.isShowQuitTip) return;
    if (!is_full) return TellRoom("SYSTEM_TIPS_626");
    if (!room_.IsAllReady()) TellRoom("SYSTEM_TIPS_627");
}

void RoomQuitTimeManager::Restart(QuitTimeData& countdown, QUITTIMETYPE type) {
    countdown.isShowQuitTip = false;
    SetQuitTimeType(countdown, type);
}

void RoomQuitTimeManager::SetQuitTimeType(QuitTimeData& countdown, QUITTIMETYPE type, int64_t finishtime) {
    if (countdown.quitTimeType == type) return;
    countdown.quitTimeType = type;
    const int64_t now = Server::Now();
    const auto wait = [&](const Patience& first, const Patience& last) {
        countdown.quitTipsTime = now + first.Ms();
        countdown.quitTipsFinishTime = countdown.quitTipsTime + last.Ms();
    };
    switch (type) {
        case QUITTIMETYPE::LEADER_NOSTART:
            return wait(leader_nostart, leader_quit);
        case QUITTIMETYPE::PLAYER_NOSTART:
            return wait(player_nostart, player_quit);
        case QUITTIMETYPE::LEADER_SHOW:
            countdown.quitTipsTime = finishtime != -1 ? finishtime : now + leader_quit.Ms();
            return;
        case QUITTIMETYPE::PLAYER_SHOW:
            countdown.quitTipsTime = finishtime != -1 ? finishtime : now + player_quit.Ms();
            return;
        case QUITTIMETYPE::QUIT:
            return;
        case QUITTIMETYPE::NONE:
        case QUITTIMETYPE::NORMAL:
            countdown.quitTipsFinishTime = -1;
    }
}

int64_t RoomQuitTimeManager::SecondsLeft(size_t place) const {
    return std::max<int64_t>(quitTimeList_[place].quitTipsTime - Server::Now(), 0) / 1000;
}

void RoomQuitTimeManager::Update() {
    if (!rules_) return;
    CountDown(quitTimeList_[other], false);
    QuitTimeData& own = quitTimeList_[self];
    CountDown(own, true);
    // Whoever does something begins anew; who has idled before reads his last seconds at once.
    const bool idles = Store<EnergyAndLimits>().IsPlayerNoOperate();
    if (own.quitTimeType == QUITTIMETYPE::PLAYER_SHOW && !idles) {
        Restart(own, QUITTIMETYPE::PLAYER_NOSTART);
    } else if (own.quitTimeType == QUITTIMETYPE::PLAYER_NOSTART && idles) {
        SetQuitTimeType(own, QUITTIMETYPE::PLAYER_SHOW, own.quitTipsFinishTime);
    }
    if (!rules_ || !IsLeader() || room_.members.size() != 1) return;
    // Alone, and does nothing.
    EnergyAndLimits& limits = Store<EnergyAndLimits>();
    if (UDPNetManager::Instance().LastSendMessageTime() + limits.leaderNoOperateMaxTime >= Server::Now())
        return;
    limits.isRoomOverTime_Quit = true;
    QuitRoom();
}

void RoomQuitTimeManager::CountDown(QuitTimeData& countdown, bool is_self) {
    const int64_t now = Server::Now();
    const bool is_due = countdown.quitTipsTime <= now;
    if (countdown.quitTimeType == QUITTIMETYPE::PLAYER_NOSTART && is_due) {
        SetQuitTimeType(countdown, QUITTIMETYPE::PLAYER_SHOW, countdown.quitTipsFinishTime);
    } else if (countdown.quitTimeType == QUITTIMETYPE::LEADER_NOSTART && is_due) {
        SetQuitTimeType(countdown, QUITTIMETYPE::LEADER_SHOW, countdown.quitTipsFinishTime);
        countdown.isShowQuitTip = true;
        TellRoom("SYSTEM_TIPS_625");
    }
    // Tells the room the leader's last seconds, one by one.
    const int64_t seconds = (countdown.quitTipsTime - now) / 1000;
    if (countdown.quitTimeType == QUITTIMETYPE::LEADER_SHOW && seconds > 0 &&
        std::exchange(countdown.told_seconds, seconds) != seconds)
        TellRoom("SYSTEM_TIPS_630", {std::to_string(seconds)});
    if (countdown.quitTipsFinishTime < 0 || countdown.quitTipsFinishTime >= now) return;
    if (!is_self) {
        TellRoom("SYSTEM_TIPS_628");
        return Restart(countdown, QUITTIMETYPE::NORMAL);
    }
    EnergyAndLimits& limits = Store<EnergyAndLimits>();
    if (IsLeader()) {
        limits.isRoomStartTimeOverLeader_Quit = true;
        TellRoom("SYSTEM_TIPS_628");
    } else {
        limits.isRoomStartTimeOverPlayer_Quit = true;
    }
    QuitRoom();
}

void RoomQuitTimeManager::QuitRoom() {
    rules_->quit(BattleReadyManager::Instance().room_id);
    Stop();
}

void RoomQuitTimeManager::Stop() {
    rules_ = nullptr;
    room_ = {};
    quitTimeList_ = {};
}

}  // namespace game

INSTANCE(game::RoomQuitTimeManager)
