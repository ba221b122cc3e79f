#include "ui/friends/cell_phone_ui.h"

#include <utility>

#include "app/platform/gps_manager.h"
#include "app/stores/server.h"
#include "app/text/player_texts.h"
#include "engine/io/device.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/base/page_window.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/players/follow_toggle.h"

namespace game {

FIELDS(CellPhoneUI, shake_button, dafult_gob, cell_phone_gob, no_hava_gob,
       In(friend_gob, iconItem, name_text, rank_icon_item, distance_text, follow_button), close_button);

void CellPhoneUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&CellPhoneUI::Close>(this));
    Listen(shake_button, Bind<&CellPhoneUI::Shake>(this));
    Listen(EVENT_DEFINE::GET_GPS_INFO_FINISH, Bind<&CellPhoneUI::FindFriend>(this));
    Listen(S2C_MESSAGE_TYPE::SHAKE_FIND_FRIEND, Bind<&CellPhoneUI::UpdateInfo>(this));
    Listen(S2C_MESSAGE_TYPE::SHAKE_FIND_FRIEND_ERROR, Bind<&CellPhoneUI::OpenError>(this));
}

void CellPhoneUI::OnStep() {
    constexpr float shake = 1;  // g, from one frame to the next
    const float now = engine::Device().acceleration;
    if (now - std::exchange(old_y_, now) > shake) Shake();
}

void CellPhoneUI::Open() {
    Object().SetActive(true);
    EndSearch(dafult_gob);
    GpsManager::Instance().GetGpsInfo();
}

void CellPhoneUI::Shake() {
    constexpr float patience = 5;  // seconds
    if (IsCallPending(Bind<&CellPhoneUI::OpenError>(this))) return;
    GpsManager& place = GpsManager::Instance();
    place.isLocation ? FindFriend() : place.GetGpsInfo();  // which leads there, too
    if (!place.isLocation) return UIUtils::ShowTip("FRIEND_WITHOUT_PLACE");
    EndSearch(cell_phone_gob);
    CallLater(patience, Bind<&CellPhoneUI::OpenError>(this));
}

void CellPhoneUI::FindFriend() {
    Server::Send(C2S_MESSAGE_TYPE::SHAKE_FIND_FRIEND, GpsManager::Instance().ForServer());
}

void CellPhoneUI::UpdateInfo(const S2C_ShakeFriend& player) {
    EndSearch(friend_gob);
    iconItem->SetShakeFriendInfo(player);
    ShowPlayerName(name_text, player.name);
    rank_icon_item->SetRankLine(player.rank_level_info);
    distance_text->SetValue(PlayerTexts::Distance(player.distance));
    FollowToggle::On(follow_button)->SetData(player.session_id, player.followed);
}

void CellPhoneUI::OpenError() {
    EndSearch(no_hava_gob);
}

void CellPhoneUI::EndSearch(const Widget<SceneObject>& panel) {
    CancelCall(Bind<&CellPhoneUI::OpenError>(this));
    Show(panel);
}

void CellPhoneUI::Show(const Widget<SceneObject>& panel) {
    for (const Widget<SceneObject>& one : {dafult_gob, cell_phone_gob, no_hava_gob, friend_gob})
        one.SetActive(one == panel);
}

}  // namespace game
