#include "ui/heroes/skins/skin_buy_ui.h"

#include <algorithm>

#include "app/states/state_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/gve_shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "net/messages/gve.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(SkinBuyUI, icon_skin, txt_hero_name, txt_skin_name, txt_desc, has_resource, need_resource, btn_close,
       btn_buy);

const SkinShopVO* SkinBuyUI::OfferOf(int32_t skin) {
    const SkinShopVO* offer = GveShopConfigManager::Instance().GetSkinShopById(skin);
    return offer && !offer->price.Empty() ? offer : nullptr;
}

std::vector<int32_t> SkinBuyUI::OnSale() {
    const HeroCollection& heroes = Store<HeroCollection>();
    std::vector<int32_t> skins;
    for (const SkinShopVO& offer : GveShopConfigManager::Instance().GetSkins()) {
        const bool is_there = heroes.HasSkin(offer.id) || heroes.HasHeroSkin(offer.id);
        if (!is_there && !offer.price.Empty()) skins.push_back(offer.id);
    }
    std::stable_partition(skins.begin(), skins.end(), [&](int32_t skin) { return heroes.HasGveHero(skin); });
    return skins;
}

void SkinBuyUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&SkinBuyUI::Close>(this));
    Listen(btn_buy, Bind<&SkinBuyUI::Buy>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&SkinBuyUI::UpdatePrice>(this));
    // It may have been bought, and only the answer was lost.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&SkinBuyUI::Close>(this));
}

void SkinBuyUI::Open(int32_t skin) {
    using engine::PaintedPicture;
    skin_id_ = skin;
    Object().SetActive(true);
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    if (const SkinDataVO* look = heroes.GetSkinData(skin)) {
        const int32_t quality = FieldOf(heroes.GetHeroData(skin), &HeroDataVO::colour);
        txt_hero_name->SetValue(
            QualityColors::GetColorStr(QualityColors::GetHeroColor(quality), TextOf(look->name)));
        txt_skin_name->SetValue(SkinNameOf(*look));
        txt_desc->SetValue(TextOf(look->desc));
    }
    if (icon_skin) {
        PaintedPicture::On(*icon_skin, PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin, "/portrait"));
    }
    UpdatePrice();
}

void SkinBuyUI::UpdatePrice() {
    const SkinShopVO* offer = OfferOf(skin_id_);
    if (!offer) return btn_buy->SetInteractable(false);
    const ResourceCountVO& price = *RowAt(offer->price, 0);
    has_resource->SetHasData(price.type, false);
    btn_buy->SetInteractable(need_resource->SetCostDataWithOut(price, false));
}

void SkinBuyUI::Buy() {
    const SkinShopVO* offer = OfferOf(skin_id_);
    if (!offer) return;
    LockUntilAnswer(btn_buy,
                    {S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY, S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY_ERROR});
    const auto close = [this, skin = skin_id_] {
        if (skin == skin_id_) Close();  // else the player looks at another one by now
    };
    purchase_.Ask(*this, C2S_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY,
                  {.activity_id = offer->activity_id, .shop_id = offer->id, .num = 1},
                  S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY, close,
                  {S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY_ERROR, &UIUtils::ShowRefusal});
}

}  // namespace game
