#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Shows from which sides besiegers come in this wave, and shortly before the next one from which they will.
class SiegeSignsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    std::array<Widget<SceneObject>, 4> sides;  // south, west, north, east

  private:
    std::vector<std::set<int32_t>> sides_;  // by wave
};

}  // namespace game
