#pragma once

#include <cstdint>

#include "ui/battle/field/field_view.h"

namespace game {

// A field as this skin of its map shows it, from above.
void ShowMapSkin(const engine::Widget<FieldView>& field, int32_t skin);

}  // namespace game
