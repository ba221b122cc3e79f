#pragma once

#include "ui/base/basic_ui_screen.h"
#include "ui/lists/fixed_pages.h"
#include "ui/team_preparation/presets/prepare_presets_info.h"

namespace game {

class PrepareForWarEditUI;

// Base of the pages that show one part of a preset. A page is drawn anew when the player turns to another
// preset, and when the server reports changes.
class PresetPage : public BasicUIScreen {
  public:
    void OnShow() override;

    Widget<PrepareForWarEditUI> prepareForWarEditUI;  // around it

  protected:
    PreparePresetsInfo& Presets() const;
    virtual void UpdateInfo() = 0;
};

// Such pages below each other. They begin at the top whenever they are shown.
struct PrepareForWarEditListAdapter : FixedPages {
    void OnShow() override {
        FixedPages::OnShow();
        SetNormalizedPosition(1);
    }
};

}  // namespace game
