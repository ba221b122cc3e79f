#include "ui/heroes/skins/skin_shop_item.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/gve_shop_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(SkinShopItem, choose_gob, colour, skin_icon, hero_name, skin_name,
       In(price_gob, price, origin_price_text), buy_gob, btn_choose);

void SkinShopItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&SkinShopItem::ChooseBtnClick>(this));
    Listen(EVENT_DEFINE::SKIN_SHOP_CHOOSE_ITEM, Bind<&SkinShopItem::OnChoose>(this));
}

void SkinShopItem::SetData(const Shown& shown) {
    constexpr int32_t never_dearer = -1;
    skin_id_ = shown.skin_id;
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin_id_);
    const int32_t quality = HeroUtils::ColourOf(skin_id_);
    colour->SetLight(QualityFrame::Light::Above);
    colour->SetColor(QualityColors::GetHeroColorByIndex(quality));
    skin_icon.SetActive(look != nullptr);
    if (look) SetAddressableRawImage(skin_icon, look->icon, {"visored-helm", engine::look::note});
    hero_name->SetValue(QualityColors::GetColorStr(QualityColors::GetHeroColor(quality),
                                                   TextOf(FieldOf(look, &SkinDataVO::name))));
    skin_name->SetValue(look ? SkinNameOf(*look) : "");

    const SkinShopVO* offer = GveShopConfigManager::Instance().GetSkinShopById(skin_id_);
    const ResourceCountVO* cost = offer ? RowAt(offer->price, 0) : nullptr;
    const bool is_owned = Store<HeroCollection>().HasSkin(skin_id_);
    buy_gob.SetActive(is_owned);
    price_gob.SetActive(!is_owned && cost);
    if (cost) price->SetCostDataWithOut(*cost, false);
    const int32_t before = FieldOr(offer, &SkinShopVO::price_before, never_dearer);
    origin_price_text.SetActive(before != never_dearer);
    origin_price_text->SetValue(TextOf("SKIN_PRICE_BEFORE", {GameUtils::GetFullValue(before)}));
    OnChoose(shown.choose_skin_id);
}

}  // namespace game
