#include "app/feature.h"
#include "app/services/player_actions.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "net/messages/shared.h"
#include "ui/base/ui_utils.h"

namespace game {

namespace {

template <bool on>
void TakeFollow() {
    PlayerActions::Instance().TakeFollow(on, true);
}
void RefuseFollow(const S2C_Lobby_Error& error) {
    PlayerActions::Instance().TakeFollow(true, false);
    UIUtils::ShowRefusal(error);
}
void RefuseLike(const S2C_Lobby_Error& error) {
    PlayerActions::Instance().DropLike();
    UIUtils::ShowRefusal(error);
}

using namespace S2C_MESSAGE_TYPE;
constexpr MessageHandler handlers[] = {
    On<FOLLOW, TakeFollow<true>>(),
    On<UNFOLLOW, TakeFollow<false>>(),
    On<FOLLOW_ERROR, RefuseFollow>(),
    On<SPECIAL_FOLLOW_ERROR, UIUtils::ShowRefusal>(),
    On<CANCEL_SPECIAL_FOLLOW_ERROR, UIUtils::ShowRefusal>(),
    On<USER_LIKE, &PlayerActions::TakeLike>(),
    On<USER_LIKE_ERROR, RefuseLike>(),
    On<BAN_USER_FRIEND_ERROR, UIUtils::ShowRefusal>(),
    On<USER_SIMPLE_PANNEL_ERROR, UIUtils::ShowRefusal>(),
};

constexpr StoreRow stores[] = {{.other_player = [] { PlayerActions::Instance().GiveUp(); }}};

}  // namespace

namespace features {
extern const Feature player_actions{.handlers = handlers, .stores = stores};
}

}  // namespace game
