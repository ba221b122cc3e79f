#pragma once

#include <cstdint>

#include "ui/rewards/currency_item.h"

namespace game {

struct SkinShopVO;

// Sells a skin of a hero for something that the player has.
class SkinBuyUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t skin);
    void Close() { Object().SetActive(false); }

    // What it costs; null for one that isn't sold for what the player has.
    static const SkinShopVO* OfferOf(int32_t skin);

    Widget<SceneObject> icon_skin;
    Widget<Text> txt_hero_name, txt_skin_name, txt_desc;
    Widget<CurrencyItem> has_resource, need_resource;
    Widget<Button> btn_close, btn_buy;

  private:
    void UpdatePrice();
    void Buy();

    int32_t skin_id_ = 0;
};

}  // namespace game
