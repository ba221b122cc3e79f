#include "app/feature.h"
#include "app/scenes/scene_dialogs.h"
#include "app/services/player_actions.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/store.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "net/messages/shared_records.h"

namespace game {

namespace {

template <bool on>
void TakeFollow() {
    PlayerActions::Instance().TakeFollow(on, true);
}
void RefuseFollow(const S2C_Lobby_Error& error) {
    PlayerActions::Instance().TakeFollow(true, false);
    SceneDialogs::ShowRefusal(error);
}
void RefuseLike(const S2C_Lobby_Error& error) {
    PlayerActions::Instance().DropLike();
    SceneDialogs::ShowRefusal(error);
}
void TakeBlocked(const S2C_FriendList& blocked) {
    Store<Friends>().AddBlackList(blocked);
    EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS.Raise();
    SceneDialogs::ShowTip("SYSTEM_TIPS_461");
}
void CancelBlackList(const S2C_FriendList& blocked) {
    Store<Friends>().SetFriendBlackList(blocked);
    SceneDialogs::ShowTip("SYSTEM_TIPS_462");
}

namespace answer = S2C_MESSAGE_TYPE;
constexpr MessageHandler action_handlers[] = {
    On<answer::FOLLOW, TakeFollow<true>>(),
    On<answer::UNFOLLOW, TakeFollow<false>>(),
    On<answer::FOLLOW_ERROR, RefuseFollow>(),
    On<answer::SPECIAL_FOLLOW_ERROR, SceneDialogs::ShowRefusal>(),
    On<answer::CANCEL_SPECIAL_FOLLOW_ERROR, SceneDialogs::ShowRefusal>(),
    On<answer::USER_LIKE, &PlayerActions::TakeLike>(),
    On<answer::USER_LIKE_ERROR, RefuseLike>(),
    On<answer::BAN_USER_FRIEND, TakeBlocked>(EVENT_DEFINE::UPDATE_RRIEND),
    On<answer::CANCEL_BAN_USER_FRIEND, CancelBlackList>(),
    On<answer::BAN_USER_FRIEND_ERROR, SceneDialogs::ShowRefusal>(),
};

void GiveUp() {
    PlayerActions::Instance().GiveUp();
}
constexpr StoreRow action_stores[] = {{.other_player = &GiveUp}};
// Answers that are lost mustn't be taken for those to later requests.
constexpr EventRow action_events[] = {When<EVENT_DEFINE::RECONNECT_SUCCESS, GiveUp>()};

}  // namespace

namespace features {
extern const Feature player_actions{
    .handlers = action_handlers, .stores = action_stores, .events = action_events};
}

}  // namespace game
