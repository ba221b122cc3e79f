#include "ui/login/login_templates.h"

#include "engine/templates/view_template.h"
#include "ui/start/set_user_info_ui.h"
#include "ui/start/user_login_ui.h"

namespace game {

void DefineLoginScreens() {
    engine::DefineView<UserLoginUI>("mainui/game_logo");
    engine::DefineView<SetUserInfoUI>("mainui/log_in");
}

}  // namespace game
