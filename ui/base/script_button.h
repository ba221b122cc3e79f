#pragma once

#include <string_view>

#include "engine/ui/control.h"
#include "engine/ui/widget.h"

namespace game {

// A button that leads to a screen or method of the scripts, named as in Serves. While they lack it there is
// no button, whoever shows it.
//
//     ScriptButton loft_button{"OpenHomeLoftUI"};
class ScriptButton : public engine::Widget<engine::Button> {
  public:
    explicit ScriptButton(std::string_view leads_to) : leads_to_(leads_to) {}

    void SetActive(bool active) const;
    // Scripts may have ended or begun since it was last shown.
    void LookAgain() const { SetActive(Active() || is_missed_); }

  private:
    std::string_view leads_to_;
    mutable bool is_missed_ = false;  // somebody has shown it, and the scripts lacked that
};

}  // namespace game
