#include "ui/friends/near_friend_ui.h"

#include "app/platform/gps_manager.h"
#include "app/stores/server.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/lists/pull_for_more.h"

namespace game {

void NearFriendItem::ListFields(engine::FieldList& list) {
    FriendRow::ListFields(list);
    list.Add(NAMED_FIELDS(distance_text));
}
FIELDS(NearFriendUI, nearFriendListAdapter, no_friend_gob);

void NearFriendItem::SetData(const S2C_Nearby& player) {
    FriendRow::SetData(CardOf(player));
    distance_text->SetValue(PlayerTexts::Distance(player.distance));
}

void NearFriendUI::OnCreate() {
    BasicUIScreen::OnCreate();
    player_list_.ask = Bind<&NearFriendUI::Ask>(this);
    nearFriendListAdapter->drawn = Bind<&PagedItems<S2C_Nearby>::OnDrawn>(&player_list_);
    PullForMore(nearFriendListAdapter, player_list_);
    ListenForLife(S2C_MESSAGE_TYPE::PEOPLE_NEARBY, Bind<&NearFriendUI::GetedNearFriend>(this));
}

void NearFriendUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::GET_GPS_INFO_FINISH, Bind<&NearFriendUI::GetNearFriend>(this));
}

void NearFriendUI::Open() {
    Object().SetActive(true);
    ShowNobody(GpsManager::Instance().isLocation ? nullptr : "FRIEND_WITHOUT_PLACE");
    GpsManager::Instance().GetGpsInfo();
}

void NearFriendUI::Ask(int64_t page) {
    Server::Send(C2S_MESSAGE_TYPE::PEOPLE_NEARBY,
                 {.location = GpsManager::Instance().ForServer(), .page = static_cast<int32_t>(page)});
}

void NearFriendUI::GetedNearFriend(const S2C_Nearbys& found) {
    // An empty page means that there are no more.
    if (!player_list_.Take(found.players, found.players.empty() ? 0 : player_list_.Page() + 1)) return;
    const std::vector<S2C_Nearby>& players = player_list_.Items();
    ShowNobody(players.empty() ? "SOCIAL_CANTACT_1" : nullptr);
    FillLater(nearFriendListAdapter, [list = nearFriendListAdapter, players] { list->SetData(players); });
}

void NearFriendUI::ShowNobody(const char* why) {
    no_friend_gob.SetActive(why != nullptr);
    if (why) no_friend_gob->SetValue(TextOf(why));
}

}  // namespace game
