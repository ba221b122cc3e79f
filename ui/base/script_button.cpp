#include "ui/base/script_button.h"

#include "app/scripts/script_call.h"

namespace game {

void ScriptButton::SetActive(bool active) const {
    is_missed_ = active && !Serves(leads_to_);
    Widget::SetActive(active && !is_missed_);
}

}  // namespace game
