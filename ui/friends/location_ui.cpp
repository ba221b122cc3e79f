#include "ui/friends/location_ui.h"

#include <vector>

#include "app/platform/gps_manager.h"
#include "app/stores/server.h"
#include "app/text/player_texts.h"
#include "config/constants/define.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/lists/pull_for_more.h"

namespace game {

FIELDS(LocationItem, choose_button, name_text, location_text, choose_gob);
FIELDS(LocationUI, btn_bg_close, locationListAdapter, btn_close);

void LocationItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { EVENT_DEFINE::CHOOSE_ADDRESS.Raise(address_); });
}

void LocationItem::SetData(const PlaceRow& row) {
    address_ = row.place.address;
    ShowPlayerName(name_text, PlayerTexts::IsTold(address_) ? address_ : "AGE_TIPS_05");
    location_text->SetValue(row.place.description);
    choose_gob.SetActive(row.is_chosen);
}

void LocationUI::OnCreate() {
    BasicUIScreen::OnCreate();
    address_list_.ask = Bind<&LocationUI::Ask>(this);
    locationListAdapter->drawn = Bind<&PagedItems<S2C_AroundAddress>::OnDrawn>(&address_list_);
    PullForMore(locationListAdapter, address_list_);
    ListenForLife(S2C_MESSAGE_TYPE::GET_AROUND_ADDRESSES, Bind<&LocationUI::GetedLoaction>(this));
}

void LocationUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {btn_bg_close, btn_close})
        Listen(button, Bind<&LocationUI::Close>(this));
    Listen(EVENT_DEFINE::GET_GPS_INFO_FINISH, Bind<&LocationUI::GetLocation>(this));
    Listen(EVENT_DEFINE::CHOOSE_ADDRESS, Bind<&LocationUI::ChooseAddress>(this));
    Listen(S2C_MESSAGE_TYPE::SET_ADDRESS, Bind<&LocationUI::SetAddress>(this));
    Listen(S2C_MESSAGE_TYPE::SET_ADDRESS_ERROR, &UIUtils::ShowRefusal);
}

void LocationUI::Open(const std::string& address, const Chosen& chosen) {
    current_ = PlayerTexts::IsTold(address) ? address : std::string(DEFINE::EMPTY);
    chosen_ = chosen;
    Object().SetActive(true);
    ShowList();
    GpsManager::Instance().GetGpsInfo();
}

void LocationUI::Ask(int64_t page) {
    Server::Send(C2S_MESSAGE_TYPE::GET_AROUND_ADDRESSES,
                 {.location = GpsManager::Instance().ForServer(), .page = static_cast<int32_t>(page)});
}

void LocationUI::GetedLoaction(const S2C_AroundAddresses& found) {
    // An empty page means that there are no more.
    if (address_list_.Take(found.addresses, found.addresses.empty() ? 0 : address_list_.Page() + 1))
        ShowList();
}

// The list begins with no place at all, then comes the one that the player shows now, also when the server
// finds none near him.
void LocationUI::ShowList() {
    std::vector<PlaceRow> rows = {
        {.place = {.address = std::string(DEFINE::EMPTY)}, .is_chosen = current_ == DEFINE::EMPTY}};
    if (current_ != DEFINE::EMPTY) rows.push_back({.place = {.address = current_}, .is_chosen = true});
    for (const S2C_AroundAddress& place : address_list_.Items()) {
        if (place.address != current_) rows.push_back({.place = place});
    }
    FillLater(locationListAdapter, [list = locationListAdapter, rows] { list->SetData(rows); });
}

void LocationUI::ChooseAddress(const std::string& address) {
    choose_address_ = address;
    Server::Send(C2S_MESSAGE_TYPE::SET_ADDRESS, {.str = address});
}

void LocationUI::SetAddress() {
    Close();
    if (chosen_) chosen_(choose_address_);
}

}  // namespace game
