#include "ui/profile/individual_home_ui.h"

#include "app/stores/server.h"
#include "engine/templates/fields.h"
#include "ui/base/player_name.h"

namespace game {

FIELDS(IndividualHomeUI, player_icon, name_text);

void IndividualHomeUI::OnShow() {
    ProfilePage::OnShow();
    Listen(S2C_MESSAGE_TYPE::USER_PANNEL, Bind<&IndividualHomeUI::Take>(this));
}

void IndividualHomeUI::Ask() {
    Server::Send(C2S_MESSAGE_TYPE::USER_PANNEL, {.session_id = session_id});
}

void IndividualHomeUI::Take(const S2C_Pannel& panel) {
    if (panel.simple_pannel.session_id != session_id) return;
    player_icon->SetUserPanelInfo(panel.simple_pannel);
    ShowPlayerName(name_text, panel.simple_pannel.name);
}

}  // namespace game
