#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "ui/rewards/currency_item.h"

namespace game {

struct SkinShopVO;

// Sells a skin for resources or items of the player.
class SkinBuyUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t skin);
    void Close() { Object().SetActive(false); }

    // The offer for a skin; null if it isn't sold for those.
    static const SkinShopVO* OfferOf(int32_t skin);
    // The skins that he can buy here and hasn't got yet, those of his own heroes first.
    static std::vector<int32_t> OnSale();

    Widget<SceneObject> icon_skin;
    Widget<Text> txt_hero_name, txt_skin_name, txt_desc;
    Widget<CurrencyItem> has_resource, need_resource;
    Widget<Button> btn_close, btn_buy;

  private:
    void UpdatePrice();
    void Buy();

    int32_t skin_id_ = 0;
    Question purchase_{Question::IfLost::Forget};
};

}  // namespace game
