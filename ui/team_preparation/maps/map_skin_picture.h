#pragma once

#include <cstdint>

#include "ui/battle/field/field_view.h"

namespace game {

// Shows a field from above, with this skin of its map.
void ShowMapSkin(const engine::Widget<FieldView>& field, int32_t skin);
// Also plays the skin's film over it, if the device has one. The film ends when `field` is hidden.
void PlayMapPreviewVideo(const engine::Widget<FieldView>& field, int32_t skin);

}  // namespace game
