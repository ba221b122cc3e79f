#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Shows nothing for an unknown perk.
void ShowPerkIcon(const Widget<Picture>& picture, int32_t hykes_id);

}  // namespace game
