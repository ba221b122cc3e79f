#pragma once

#include <cstdint>
#include <vector>

#include "base/event.h"
#include "ui/base/quality_frame.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/currency_item.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(SKIN_SHOP_CHOOSE_ITEM, int32_t)  // the player looks at this one
}

// A skin in the shop.
class SkinShopItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        int32_t skin_id = 0;
        int32_t choose_skin_id = -1;
    };
    void SetData(const Shown& shown);

    Widget<ChosenRing> choose_gob;
    Widget<QualityFrame> colour;
    Widget<Picture> skin_icon;
    Widget<Text> hero_name, skin_name;
    Widget<SceneObject> price_gob;
    Widget<CurrencyItem> price;
    Widget<Text> origin_price_text;  // struck out
    Widget<SceneObject> buy_gob;     // the player has it
    Widget<Button> btn_choose;

  private:
    void OnChoose(int32_t skin) { choose_gob.SetActive(skin == skin_id_); }
    void ChooseBtnClick() { EVENT_DEFINE::SKIN_SHOP_CHOOSE_ITEM.Raise(skin_id_); }

    int32_t skin_id_ = -1;
};

struct SkinShopGridAdapter : GridOf<SkinShopItem::Shown, SkinShopItem> {
    void SetData(const std::vector<int32_t>& skins, int32_t choose_id) {
        Fill(skins, [choose_id](int32_t skin) { return SkinShopItem::Shown{skin, choose_id}; });
    }
    void SetPetData(const std::vector<int32_t>& skins) { SetData(skins, skins.empty() ? -1 : skins[0]); }
};

}  // namespace game
