#include "ui/payment/confirm_order_ui.h"

#include <algorithm>

#include "app/payment/pay_sdk.h"
#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/templates/picture_loader.h"

namespace game {

FIELDS(PayProductItemUI, icon_raw_image, product_des_text);
FIELDS(ConfirmOrderUI, closeBtn, productNameText, itemObj, wxpayBtn, alipayBtn, productPriceText, confirmBtn);

void PayProductItemUI::SetData(const std::string& icon, const std::string& text) {
    ShowAsset(icon_raw_image, icon);
    product_des_text->SetValue(text);
}

void ConfirmOrderUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(closeBtn, Bind<&ConfirmOrderUI::Close>(this));
    Listen(wxpayBtn, [this] { Choose(Enum_PayType::WxPay); });
    Listen(alipayBtn, [this] { Choose(Enum_PayType::AliPay); });
    Listen(confirmBtn, Bind<&ConfirmOrderUI::ConfirmBtnOnClick>(this));
}

void ConfirmOrderUI::OnStep() {
    BasicUIScreen::OnStep();
    confirmBtn->SetWaiting(PaySDK::IsPaying());
}

void ConfirmOrderUI::Open(const PayParam& param) {
    param_ = param;
    Object().SetActive(true);
    Choose(Enum_PayType::WxPay);
    productNameText->SetValue(param.ProductName);
    productPriceText->SetValue(TextOf("PRICE_YUAN", {GameUtils::PriceText(param.ProductPrice)}));
    ShowGoods();
}

void ConfirmOrderUI::ShowGoods() {
    const VipShopVO* product = ShopConfigManager::Instance().GetVipShopVO(param_.Rid);
    struct Line {
        std::string icon, text;
    };
    std::vector<Line> lines;
    for (size_t i = 0; product && i < product->pay_info_icon.size(); ++i)
        lines.push_back({product->pay_info_icon[i], ItemAt(product->pay_info_des, i)});
    items_.Show(itemObj, lines,
                [](PayProductItemUI& item, const Line& line) { item.SetData(line.icon, line.text); });
}

void ConfirmOrderUI::Choose(Enum_PayType type) {
    type_ = type;
    const auto mark = [&](const Widget<Button>& button, Enum_PayType of) {
        button->SetStyle(type == of ? Button::Style::Chosen : Button::Style::Quiet);
    };
    mark(wxpayBtn, Enum_PayType::WxPay);
    mark(alipayBtn, Enum_PayType::AliPay);
}

void ConfirmOrderUI::ConfirmBtnOnClick() {
    constexpr int64_t pause = 2000;  // ms: a second press was meant for the first order
    const int64_t now = Server::Now();
    if (now >= click_time_ && now <= click_time_ + pause) return;
    click_time_ = now;
    PaySDK::SdkPay(type_, param_);
}

}  // namespace game
