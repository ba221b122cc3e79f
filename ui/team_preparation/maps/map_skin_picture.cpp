#include "ui/team_preparation/maps/map_skin_picture.h"

#include <string>

#include "config/managers/items/item_config_manager.h"

namespace game {

void ShowMapSkin(const engine::Widget<FieldView>& field, int32_t skin) {
    const MapSkinConfigVO* row = ItemConfigManager::Instance().GetMapSkinShop().Find(skin);
    field.SetActive(row != nullptr);
    if (!row) return;
    // "field/snow"
    const std::string colors = row->shop_icon.substr(row->shop_icon.find('/') + 1);
    field->Show(FieldPlan::Winding(3),
                {.colors = colors, .pitch = 60, .nearness = 1.5f, .radius = 10, .is_still = true});
}

}  // namespace game
