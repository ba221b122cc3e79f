#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Cards that bring more in this battle: more places in the hero shop, and gold. They count as soon as the
// server has them played.
class BattleBuyVipUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<Button> btn_buy;
    Widget<Text> price_text;
    Widget<Button> btn_gold_buy;
    Widget<Text> gold_card_price_text;
    // The first one costs less.
    Widget<SceneObject> first_pay_gob;
    Widget<Text> gold_card_old_price_text;

  private:
    void BuySuccess(const std::vector<int32_t>& cards);

    std::string gold_pay_id_;
};

}  // namespace game
