#include "ui/main/user_information_ui.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/base/player_name.h"

namespace game {

FIELDS(UserInformationUI, player_icon, player_name, player_level, vip_level, session_id_text, gold_limit,
       exp_limit, close_button);

void UserInformationUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&UserInformationUI::Close>(this));
}

void UserInformationUI::Open() {
    Object().SetActive(true);
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    player_icon->SetUserInfo();
    ShowPlayerName(player_name, player.name);
    player_level->SetValue(TextOf("LEVEL_SHORT", {std::to_string(player.level)}));
    vip_level->SetValue(TextOf("NOBLE_LEVEL", {std::to_string(player.noble_level)}));
    session_id_text->SetValue(std::to_string(player.session_id));
    for (const auto& button : {gold_limit, exp_limit}) button->Refresh();
}

void UserInformationUI::Close() {
    Object().SetActive(false);
}

}  // namespace game
