#include "ui/friends/friend_black_ui.h"

#include "app/services/player_actions.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"

namespace game {

void FriendBlackItem::ListFields(engine::FieldList& list) {
    FriendRow::ListFields(list);
    list.Add(NAMED_FIELDS(delete_button));
}
FIELDS(FriendBlackUI, black_count, gridAdapter, no_friend_gob);

void FriendBlackItem::OnShow() {
    FriendRow::OnShow();
    Listen(delete_button, [this] { PlayerActions::Instance().Block(Player(), false); });
}

void FriendBlackUI::OnShow() {
    BasicUIScreen::OnShow();
    using namespace S2C_MESSAGE_TYPE;
    // Each of these answers has the whole list.
    for (const auto& answer : {GET_BAN_LIST_FRIEND, BAN_USER_FRIEND, CANCEL_BAN_USER_FRIEND})
        Listen(answer, Bind<&FriendBlackUI::GetFriendList>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&FriendBlackUI::Ask>());
}

void FriendBlackUI::Open() {
    Object().SetActive(true);
    Ask();
}
void FriendBlackUI::Ask() {
    Server::Send(C2S_MESSAGE_TYPE::GET_BAN_LIST_FRIEND,
                 D2D_SessionIdHolder{.session_id = Store<UserCurrentDBVO>().session_id});
}

void FriendBlackUI::GetFriendList(const S2C_FriendList& list) {
    no_friend_gob->SetValue(TextOf("SOCIAL_CANTACT_6"));
    no_friend_gob.SetActive(list.friend_list.empty());
    black_count->SetValue(
        engine::Concat(list.friend_list.size(), '/', SettingOr(SYSTEMCONFIG_ID::BLACK_LIST_LIMIT, 0)));
    FillLater(gridAdapter, [rows = gridAdapter, players = list.friend_list] { rows->SetData(players); });
}

}  // namespace game
