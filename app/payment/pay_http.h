#pragma once

#include <cstdint>
#include <string>

#include "app/accounts/login_http.h"

namespace game {

// Stands between the parts of what the native side gets for a payment, and of what it answers.
inline constexpr char native_separator = '~';

// What the payment service says to an order.
struct PayOrder {
    int32_t code = 0;
    int64_t time = 0;
    std::string trade_no;

    // The code is PayHttp::no_answer when there is no answer that makes sense.
    static PayOrder Read(const std::string* answer);

    static const tolvi::RecordType Type;
};

// The client of the payment service, which is a part of the user centre. Requests are signed with its own
// time. Main thread only.
struct PayHttp {
    static constexpr int32_t no_answer = 99;  // as a code
    // Null when no answer came that makes sense.
    using TextCallBack = LoginHttp::TextCallBack;

    static void Post_2(const std::string& path, const std::string& json, const TextCallBack& callback);

    // An order for a product. Its answer goes on to the native side as it is.
    struct Wanted {
        std::string content;  // the product's name
        int32_t money = 0;    // in hundredths
        std::string attach;
    };
    static void GetPayParam(const std::string& path, const Wanted& wanted, const TextCallBack& callback);

    // The same for two stores whose code is told of it by others.
    static void GetPayParam_Huawei(const std::string& product_name, const TextCallBack& callback);
    struct QQGameOrder {
        Wanted wanted;
        std::string openid, openkey, pf, pfkey;  // of the store's account
        std::string goodsmeta, goodsurl;
    };
    static void GetPayParam_QQGame(const QQGameOrder& order, const TextCallBack& callback);
    // Keeps that account signed in.
    static void Renewal_QQGame(const std::string& openid, const std::string& openkey, const std::string& pf,
                               const TextCallBack& callback);

    // What has become of an order.
    static void QueryOrder(int32_t pay_channel, const std::string& order_id, const TextCallBack& callback);

    // Tells the player what has gone wrong.
    static void ShowError(int32_t code);
};

}  // namespace game
