#include "ui/base/script_button.h"

#include "app/scripts/script_call.h"

namespace game {

void ScriptButton::SetActive(bool active) const {
    Widget::SetActive(active && Serves(leads_to_));
}

}  // namespace game
