#include "app/rooms/room_invites.h"

#include <algorithm>

#include "app/rooms/joining.h"
#include "app/rooms/rooms.h"
#include "app/scenes/scene_dialogs.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"

namespace game {

namespace {

constexpr int64_t invite_pause = 10'000;  // ms

// Since then; the pause when it has never been.
int64_t Since(const std::map<int32_t, int64_t>& times, int32_t player) {
    const auto found = times.find(player);
    return found == times.end() ? invite_pause : Server::Now() - found->second;
}

bool IsForOne(const RoomRules& rules, const RoomView& room) {
    return !rules.for_one.empty() && rules.SeatsIn(room) == 1;
}

}  // namespace

RoomInvites::State RoomInvites::StateOf(int32_t player) const {
    if (Rooms::Present().Find(player)) return State::InRoom;
    if (Since(friends_refuse_time, player) < invite_pause) return State::Refused;
    return Since(friends_invite_time, player) < invite_pause ? State::Invited : State::Free;
}

int32_t RoomInvites::SecondsLeft(int32_t player) const {
    return static_cast<int32_t>((invite_pause - Since(friends_invite_time, player) + 999) / 1000);
}

bool RoomInvites::CanInvite() {
    const RoomRules* rules = Rooms::Current();
    return rules && rules->invite &&
           rules->level(Rooms::Present().level).hall_type != GVELevelType::SINGLE_PROLOGUE;
}

bool RoomInvites::CanInviteNow() {
    const RoomView& room = Rooms::Present();
    if (!CanInvite() || room.is_match) return false;
    const RoomRules& rules = *Rooms::Current();
    return rules.has_company || std::ssize(room.members) < rules.SeatsIn(room) || IsForOne(rules, room);
}

bool RoomInvites::Invite(int32_t player) {
    if (!CanInviteNow()) return false;
    const RoomRules& rules = *Rooms::Current();
    const RoomView& room = Rooms::Present();
    if (IsForOne(rules, room)) {
        SceneDialogs::ShowError(TextOf(rules.for_one));
        return false;
    }
    if (IsRefused(rules.mode, room.level, RoomWay::Invite)) return false;
    if (Since(friends_invite_time, player) < invite_pause) {
        SceneDialogs::ShowTip("SYSTEM_TIPS_32");
        return false;
    }
    friends_invite_time[player] = Server::Now();
    friends_refuse_time.erase(player);
    rules.invite(room.room_id, player);
    return true;
}

void RoomInvites::TakeBackLatest() {
    const auto latest =
        std::ranges::max_element(friends_invite_time, {}, [](const auto& one) { return one.second; });
    if (latest != friends_invite_time.end()) friends_invite_time.erase(latest);
}

void RoomInvites::TakeRefusal(int32_t player) {
    friends_refuse_time[player] = Server::Now();
}

}  // namespace game
