#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The colour of a resource, wherever it's shown.
engine::Color ResourceColor(int32_t type);
void ShowResourceIcon(const Widget<Picture>& picture, int32_t type);

}  // namespace game
