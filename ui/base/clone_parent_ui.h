#pragma once

#include "base/singleton_component.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Below this stand the screens of payments, which are loaded while the game runs.
class CloneParentUI : public tolvi::SingletonOnHierarchy<CloneParentUI, BasicUIScreen> {};

}  // namespace game
