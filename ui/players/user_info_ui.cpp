#include "ui/players/user_info_ui.h"

#include "app/rooms/room_invites.h"
#include "app/rooms/rooms.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

void UserInfoUI::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(btn_bg_close));
    PlayerInfo::ListFields(list);
    list.Add(NAMED_FIELDS(cardUI, btn_close, Hidden(btn_gve_invite)));
}

void UserInfoUI::Fill(const S2C_SimplePannel& panel) {
    PlayerInfo::Fill(panel);
    cardUI->SetData(panel.ornament_map, SettingList(SYSTEMCONFIG_ID::USER_DEFAULT_VISITING_CARD), true);
}

void UserInfoUI::OnShow() {
    PlayerInfo::OnShow();
    for (const Widget<Button>& button : {btn_bg_close, btn_close})
        Listen(button, Bind<&UserInfoUI::Close>(this));
    playerIconItem->touched = [this] {
        if (btn_open_home_ui.Active() && btn_open_home_ui->Interactable()) GoHome();
    };
    Listen(btn_gve_invite, [this] {
        if (RoomInvites::Instance().Invite(session_id_)) UIUtils::ShowTip("SYSTEM_TIPS_39");
    });
}

void UserInfoUI::ShowButtons() {
    PlayerInfo::ShowButtons();
    // His home leads on to his page. Where nobody opens that, such as in battles, both are out of reach.
    btn_open_home_ui.SetActive(EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.IsHeard());
    const bool is_other = session_id_ != Store<UserCurrentDBVO>().session_id;
    const bool is_here = Rooms::Present().Find(session_id_);
    btn_gve_invite.SetActive(is_other && !is_here && RoomInvites::CanInvite() &&
                             Rooms::Current()->invites_by_card);
    btn_gve_invite->SetInteractable(RoomInvites::CanInviteNow());
    btn_chat->SetStyle(IsFriend() ? Button::Style::Main : Button::Style::Plain);
}

}  // namespace game
