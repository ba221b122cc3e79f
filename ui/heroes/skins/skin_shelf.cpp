#include "ui/heroes/skins/skin_shelf.h"

#include <vector>

#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/items/gve_shop_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/skins/skin_buy_ui.h"

namespace game {

FIELDS(SkinShelf, close_button, skin_grid);

void SkinShelf::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] { Object().SetActive(false); });
    Listen(EVENT_DEFINE::SKIN_SHOP_CHOOSE_ITEM, Callback<void(int32_t)>([](int32_t skin) {
               if (Store<HeroCollection>().HasSkin(skin)) return;  // there's nothing to buy
               HallScreens::Open<SkinBuyUI>([skin](SkinBuyUI& shop) { shop.Open(skin); });
           }));
    for (const auto& changed :
         {EVENT_DEFINE::REFRESH_USER_HERO_SKIN, EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK})
        Listen(changed, Bind<&SkinShelf::Fill>(this));
}

void SkinShelf::Open() {
    Object().SetActive(true);
    FillLater(skin_grid, Bind<&SkinShelf::Fill>(this));
}

void SkinShelf::Fill() {
    std::vector<int32_t> skins;
    for (const SkinShopVO& offer : GveShopConfigManager::Instance().GetSkins()) skins.push_back(offer.id);
    skin_grid->SetPetData(skins);
}

}  // namespace game
