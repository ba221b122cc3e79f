#pragma once

#include "ui/base/basic_ui_screen.h"
#include "ui/team_preparation/presets/prepare_presets_info.h"

namespace game {

class PrepareForWarEditUI;

// What a preset says of one thing, on the screen with all presets. It's drawn again whenever that looks at
// another one, and when the server has told of changes.
class PresetPage : public BasicUIScreen {
  public:
    void OnShow() override;

    Widget<PrepareForWarEditUI> prepareForWarEditUI;  // around it

  protected:
    PreparePresetsInfo& Presets() const;
    virtual void UpdateInfo() = 0;
};

}  // namespace game
