#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_set.h"
#include "net/messages/friends_records.h"

namespace game {

struct FriendsData {
    std::vector<S2C_NewFriendApply> friendApplyList;  // the oldest first
    // What is new on the player's own page.
    tolvi::OrderedSet<std::string> message_leave_ids;
    tolvi::OrderedSet<int32_t> visitor_session_ids;
    tolvi::OrderedSet<int32_t> fan_session_ids;
    int32_t mic_state = 0;

  protected:
    std::vector<S2C_FriendVO> friends;
    std::vector<S2C_FriendVO> friends_balck;
};

// Friends, those who want to become one, and players on the black list.
class Friends : public FriendsData {
  public:
    void SetFriends(const S2C_FriendList& list);
    void SetFriendBlackList(const S2C_FriendList& list);
    // The same after the player has blocked somebody: he is no friend any more, nor can he become one.
    void AddBlackList(const S2C_FriendList& list);
    const std::vector<S2C_FriendVO>& GetFriends() const { return friends; }
    const std::vector<S2C_FriendVO>& GetFriendBlackList() const { return friends_balck; }
    bool IsHasFriend(int32_t session_id) const;
    bool IsHasBlackPlayer(int32_t session_id) const;

    void UpdateFriendApplyList(const S2C_NewFriendApply& apply);
    // Takes out those who have become friends.
    void ClearFriendApplyByFriendList();
    void ClearFriendApplyBySessionid(int32_t session_id);

    void AddMessages(const S2C_NewMessageLeave& messages);
    void AddVisitors(const S2C_NewVisitors& visitors);
    void AddFans(const S2C_NewFans& fans);

  private:
    void EndApplies(const std::vector<S2C_FriendVO>& settled);
};

}  // namespace game
