#pragma once

#include <cstdint>
#include <string>

#include "app/payment/pay_param.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

// A thing that the product contains.
class PayProductItemUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const std::string& icon, const std::string& text);

    Widget<Picture> icon_raw_image;
    Widget<Text> product_des_text;
};

// The order: the product, its price, and the way to pay.
class ConfirmOrderUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open(const PayParam& param);
    void Close() { Object().SetActive(false); }
    const PayParam& Shown() const { return param_; }

    Widget<Button> closeBtn;
    Widget<Text> productNameText;
    engine::Template<PayProductItemUI> itemObj;
    Widget<Button> wxpayBtn, alipayBtn;
    Widget<Text> productPriceText;
    Widget<Button> confirmBtn;

  private:
    void ShowGoods();
    void Choose(Enum_PayType type);
    void ConfirmBtnOnClick();

    PayParam param_;
    Enum_PayType type_ = Enum_PayType::WxPay;
    int64_t click_time_ = 0;  // of the server, in ms
    RowPool<PayProductItemUI> items_;
};

}  // namespace game
