#include "ui/friends/find_friend_ui.h"

#include <utility>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/render/qr_code.h"
#include "engine/templates/fields.h"
#include "engine/ui/keyboard_focus.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "ui/base/player_name.h"
#include "ui/base/tab_pages.h"
#include "ui/friends/friend_ui.h"

namespace game {

FIELDS(SearchFriendUI, qrimage, iconItem, name_text, id_text, scanning_button, radar_button,
       cell_phone_button, Hidden(In(scanning_fail_gob, close_scanning_fail_button)), radarUI, phoneUI,
       scanningUI);
FIELDS(FindFriendUI, inputField, find_button, search_button, near_button, interest_button, searchFriendUI,
       nearFriendUI, interestFriendUI, findResultUI);

// ---- codes

void SearchFriendUI::OnShow() {
    BasicUIScreen::OnShow();
    scanning_fail_gob.SetActive(false);
    Listen(scanning_button, Bind<&SearchFriendUI::Scanning>(this));
    Listen(radar_button, [this] { radarUI->Open(); });
    Listen(cell_phone_button, [this] { phoneUI->Open(); });
    Listen(close_scanning_fail_button, [this] { scanning_fail_gob.SetActive(false); });
    GeneUserQRCode();
}

// The code only has the player's number.
void SearchFriendUI::GeneUserQRCode() {
    const PlayerCard self = OwnCard();
    iconItem->SetData(self);
    ShowPlayerName(name_text, self.name);
    id_text->SetValue(TextOf("FRIEND_NUMBER", {std::to_string(self.session_id)}));
    const auto side = static_cast<int>(engine::Area::Of(qrimage->Object())->ScreenRect().width);
    code_ =
        std::make_shared<engine::Texture>(engine::QrCode::GeneQRCode(std::to_string(self.session_id), side));
    qrimage->SetTexture(*code_);
}

void SearchFriendUI::Scanning() {
    scanningUI->Open([self = engine::Ref(this)](const std::string& text) {
        if (self && self->Visible()) self->ScanningResult(text);
    });
}

void SearchFriendUI::ScanningResult(const std::string& text) {
    int32_t player = 0;
    const bool is_player = engine::ParseNumber(text, player);
    scanning_fail_gob.SetActive(!is_player);
    if (!is_player) return;
    const auto fail = [this](const S2C_Lobby_Error&) { scanning_fail_gob.SetActive(true); };
    scanned_.Ask(*this, C2S_MESSAGE_TYPE::USER_SIMPLE_PANNEL, {.session_id = player},
                 S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, Bind<&SearchFriendUI::GetedUserInfo>(this),
                 {S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL_ERROR, fail});
}

void SearchFriendUI::GetedUserInfo(const S2C_SimplePannel& panel) {
    if (auto* window = Object().GetAbove<FriendUI>()) window->ShowMember(panel);
}

// ---- the page

void FindFriendUI::OnShow() {
    BasicUIScreen::OnShow();
    const auto tabs = TabPages::On(engine::Ref<engine::Component>(this));
    tabs->chosen = Bind<&FindFriendUI::OpenPage>(this);
    tabs->SetTabs({{.button = search_button, .page = engine::Ref(searchFriendUI->Object())},
                   {.button = near_button, .page = engine::Ref(nearFriendUI->Object())},
                   {.button = interest_button, .page = engine::Ref(interestFriendUI->Object())}});
    findResultUI->Close();
    inputField->SetValueSilently("");
    Listen(find_button, Bind<&FindFriendUI::SendFind>(this));
    inputField->Object().GetOrAdd<engine::EnterPresses>().button = find_button;
}

void FindFriendUI::Open(int32_t page) {
    Object().SetActive(true);
    TabPages::On(engine::Ref<engine::Component>(this))->Select(page);
}

void FindFriendUI::OpenPage(int page) {
    last_page_ = page;
    findResultUI->Close();
    if (page == near) nearFriendUI->Open();
    if (page == interest) interestFriendUI->Open();
}

void FindFriendUI::SendFind() {
    findResultUI->Find(inputField->Trimmed());
}

}  // namespace game
