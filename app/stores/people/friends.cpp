#include "app/stores/people/friends.h"

#include <algorithm>
#include <tuple>

#include "app/stores/lookups.h"
#include "app/stores/server.h"
#include "net/messages/profile_records.h"

namespace game {

namespace {

bool IsIn(const std::vector<S2C_FriendVO>& list, int32_t session_id) {
    return std::any_of(list.begin(), list.end(),
                       [&](const S2C_FriendVO& player) { return player.pannel.session_id == session_id; });
}

// Friends who are online come first.
std::vector<S2C_FriendVO> Sorted(std::vector<S2C_FriendVO> list) {
    std::sort(list.begin(), list.end(), [](const S2C_FriendVO& a, const S2C_FriendVO& b) {
        return std::tuple(b.state, a.pannel.session_id) < std::tuple(a.state, b.pannel.session_id);
    });
    return list;
}

template <class T>
void AddAll(tolvi::OrderedSet<T>& set, const std::vector<T>& ids) {
    for (const T& id : ids) set.Add(id);
}

}  // namespace

void Friends::SetFriends(const S2C_FriendList& list) {
    friends = Sorted(list.friend_list);
}
void Friends::SetFriendBlackList(const S2C_FriendList& list) {
    friends_balck = Sorted(list.friend_list);
}
void Friends::AddBlackList(const S2C_FriendList& list) {
    SetFriendBlackList(list);
    std::erase_if(friends,
                  [this](const S2C_FriendVO& one) { return IsHasBlackPlayer(one.pannel.session_id); });
    EndApplies(friends_balck);
}
bool Friends::IsHasFriend(int32_t session_id) const {
    return IsIn(friends, session_id);
}
bool Friends::IsHasBlackPlayer(int32_t session_id) const {
    return IsIn(friends_balck, session_id);
}

void Friends::UpdateFriendApplyList(const S2C_NewFriendApply& apply) {
    ClearFriendApplyByFriendList();
    if (IsHasFriend(apply.session_id)) return;
    if (FindWith(friendApplyList, &S2C_NewFriendApply::session_id, apply.session_id)) return;
    friendApplyList.push_back(apply);
}
void Friends::ClearFriendApplyByFriendList() {
    EndApplies(friends);
}
void Friends::EndApplies(const std::vector<S2C_FriendVO>& settled) {
    std::erase_if(friendApplyList,
                  [&](const S2C_NewFriendApply& apply) { return IsIn(settled, apply.session_id); });
}
void Friends::ClearFriendApplyBySessionid(int32_t session_id) {
    std::erase_if(friendApplyList,
                  [&](const S2C_NewFriendApply& apply) { return apply.session_id == session_id; });
}

void Friends::AddMessages(const S2C_NewMessageLeave& messages) {
    AddAll(message_leave_ids, messages.message_leave_ids);
}
void Friends::AddVisitors(const S2C_NewVisitors& visitors) {
    AddAll(visitor_session_ids, visitors.visitor_session_ids);
}
void Friends::AddFans(const S2C_NewFans& fans) {
    AddAll(fan_session_ids, fans.fan_session_ids);
}

}  // namespace game
