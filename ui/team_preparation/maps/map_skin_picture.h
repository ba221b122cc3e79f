#pragma once

#include <cstdint>

#include "ui/battle/field/field_view.h"

namespace game {

// A field as this skin of its map shows it, from above.
void ShowMapSkin(const engine::Widget<FieldView>& field, int32_t skin);
// The same with the film of it above, if the device has one. It ends when `field` is hidden.
void PlayMapSkin(const engine::Widget<FieldView>& field, int32_t skin);

}  // namespace game
