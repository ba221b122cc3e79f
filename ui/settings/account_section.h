#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The player's account, beside all pages of the settings: 272 points wide and 490 high. The button that
// leaves it is the window's own, in the lower part.
class AccountSection : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
};

// The page about privacy, below its options: 466 points wide and 392 high.
class PrivacySection : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // A letter has sent the player here: that's the button he looks for.
    void PlayCustomerServiceAni() {}
};

}  // namespace game
