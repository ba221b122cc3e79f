#include "ui/main/resource_top_ui.h"

#include <algorithm>

#include "app/states/state_events.h"
#include "engine/templates/fields.h"
#include "ui/main/hall_events.h"

namespace game {

FIELDS(ResourceTopUI, resource_items, gouyu_button);

void ResourceTopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::REFRESH_RESOURCE_TOP_ITEM, Bind<&ResourceTopUI::RefreshItem>(this));
    Listen(gouyu_button, [] { EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_SHOP"); });
    SetResourceData();
    SetItemData();
}

void ResourceTopUI::SetResourceData() {
    for (size_t i = 0; i < std::min(resource_items.size(), resource_types.size()); ++i) {
        resource_items[i]->SetHasData(resource_types[i], false);
    }
}

void ResourceTopUI::SetItemData() {
    for (size_t i = 0; i < std::min(items.size(), item_ids.size()); ++i) {
        items[i]->SetHasItemData(item_ids[i]);
    }
}

void ResourceTopUI::RefreshItem(int32_t item_id, int32_t change_item_id) {
    const auto place = std::find(item_ids.begin(), item_ids.end(), item_id);
    if (item_id == change_item_id || place == item_ids.end()) return;
    *place = change_item_id;
    SetItemData();
}

}  // namespace game
