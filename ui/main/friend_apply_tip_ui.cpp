#include "ui/main/friend_apply_tip_ui.h"

#include "app/services/player_actions.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/store.h"
#include "engine/templates/fields.h"
#include "ui/base/player_name.h"
#include "ui/base/stands_for.h"

namespace game {

FIELDS(FriendApplyTipUI, In(card, iconItem, name_text, btn_agree, btn_close));

void FriendApplyTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_agree, Bind<&FriendApplyTipUI::OnAgree>(this));
    Listen(btn_close, Bind<&FriendApplyTipUI::OnClose>(this));
}

void FriendApplyTipUI::Open(const S2C_NewFriendApply& apply) {
    Object().SetActive(true);
    session_id_ = apply.session_id;
    StandsFor::On(this)->Set(session_id_);
    iconItem->SetData(CardOf(apply));
    ShowPlayerName(name_text, apply.name);
}

void FriendApplyTipUI::OnAgree() {
    // Closed first, as the answer may open the next request here.
    Close();
    PlayerActions::Instance().Answer(session_id_, true);
}

void FriendApplyTipUI::OnClose() {
    Store<Friends>().ClearFriendApplyBySessionid(session_id_);
    Close();
    EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS.Raise();
}

void FriendApplyTipUI::Close() {
    Object().SetActive(false);
}

}  // namespace game
