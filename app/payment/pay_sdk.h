#pragma once

#include <string>
#include <string_view>

#include "app/payment/pay_param.h"

namespace game {

struct S2C_ChargeOff;

// Carries a purchase from the order to the payment: the player confirms it, the payment service writes the
// order, and the native side takes the money. Nothing of an order goes into the log.
struct PaySDK {
    static void OpenConfirmOrder(const PayParam& param);
    static void CloseConfirmOrder();

    // The player has confirmed. Does nothing while another order is being paid.
    static void SdkPay(Enum_PayType method, const PayParam& param);
    static bool IsPaying();
    // The same where the native side writes the order itself.
    static void Pay(Enum_PayType method, const PayParam& param);
    // The native side asks about an order; the player hears when something is wrong with it.
    static void QueryOrder(std::string_view order_id);
    // A store that keeps its own list of orders hears of those that are done.
    static void ReportOrderComplete(const S2C_ChargeOff& order);

    // The native side has done its part. The goods are no longer held back.
    static void PayCallBack(std::string_view result);

    // Of the latest order; empty before the first one.
    static inline std::string_view mPaymentType;

    // Makes them heard, at the start.
    static void Connect();
};

}  // namespace game
