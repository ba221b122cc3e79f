#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"

namespace game {

namespace {

void GetFriendList(const S2C_FriendList& data) {
    Store<Friends>().SetFriends(data);
    Store<Friends>().ClearFriendApplyByFriendList();
    EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS.Raise();
    EVENT_DEFINE::UPDATE_RRIEND.Raise();
    ChatDataManager::Instance().TryInit(ChatDataManager::FRIENDS);
}

constexpr MessageHandler friends_handlers[] = {
    On<S2C_MESSAGE_TYPE::GET_FRIEND_LIST, GetFriendList>(),
    On<S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, &Friends::UpdateFriendApplyList>(
        EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS),
    On<S2C_MESSAGE_TYPE::GET_BAN_LIST_FRIEND, &Friends::SetFriendBlackList>(),
    On<S2C_MESSAGE_TYPE::PUSH_NEW_MESSAGE_LEAVE, &Friends::AddMessages>(),
    On<S2C_MESSAGE_TYPE::PUSH_NEW_VISITOR, &Friends::AddVisitors>(),
    On<S2C_MESSAGE_TYPE::PUSH_NEW_FANS, &Friends::AddFans>(),
};

constexpr StoreRow friends_stores[] = {StoreOf<Friends, FriendsData>()};

}  // namespace

namespace features {
extern const Feature friends_store{.handlers = friends_handlers, .stores = friends_stores};
}

}  // namespace game
