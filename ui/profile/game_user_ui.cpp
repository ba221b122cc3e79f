#include "ui/profile/game_user_ui.h"

#include "engine/templates/fields.h"

namespace game {

FIELDS(GameUserUI, info_button, honor_button, record_button, recordPageUI);

}  // namespace game
