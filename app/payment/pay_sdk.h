#pragma once

#include <string>
#include <string_view>

#include "app/payment/pay_param.h"

namespace game {

// Carries a purchase from the order to the payment: the player confirms it, the payment service writes the
// order, and the native side takes the money. Nothing of an order goes into the log.
struct PaySDK {
    static void OpenConfirmOrder(const PayParam& param);
    static void CloseConfirmOrder();

    // The player has confirmed.
    static void SdkPay(Enum_PayType method, const PayParam& param);
    // The native side has done its part. The goods are no longer held back.
    static void PayCallBack(std::string_view result);

    // Makes them heard, at the start.
    static void Connect();
};

}  // namespace game
