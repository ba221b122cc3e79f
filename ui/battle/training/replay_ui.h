#pragma once

#include <array>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Controls for the speed of a replay.
class ReplayUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetTrainSpeed(int speed);
    // Whether this battle is a replay, which takes no commands.
    static bool IsWatching();

    std::array<Widget<Button>, 4> speed_button;  // 1, 2, 4 and 8 times
};

}  // namespace game
