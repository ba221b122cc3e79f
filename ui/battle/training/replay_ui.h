#pragma once

#include <array>

#include "ui/base/basic_ui_screen.h"

namespace game {

// How fast somebody watches an old battle.
class ReplayUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetTrainSpeed(int speed);
    // Whether this is a battle of before: it goes as it went.
    static bool IsWatching();

    std::array<Widget<Button>, 4> speed_button;  // 1, 2, 4 and 8 times
};

}  // namespace game
