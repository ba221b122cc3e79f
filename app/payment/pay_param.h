#pragma once

#include <cstdint>
#include <string>

namespace game {

// What is bought.
struct PayParam {
    std::string ProductName;
    int32_t ProductPrice = 0;  // in hundredths
    std::string Rid;           // the product: a key of `money` in the shop's table
    std::string Type, Tid;     // a RechargeType, and what it's for
    std::string Sid;           // session id of who buys

    bool operator==(const PayParam&) const = default;
};

enum class Enum_PayType { WxPay = 0, AliPay = 1 };

// What a purchase is for. 22 to 27 have no meaning.
enum class RechargeType : int32_t {
    COMMON = 0,
    POP_UP_GOODS = 1,
    FIRST_PAY_REWARD = 2,
    NEW_BOX = 3,
    DAILY_BOX = 4,
    BUY_BATTLE_PASS = 5,
    SELECTED_GIFTS = 6,
    RECOMMEND_SHOP = 7,
    LUCKY_BOX = 8,
    VIP_CARD = 9,
    QUADRUPLE_SHOP = 10,
    ACCUMULATED_RECHARGE_WELFARE = 11,
    MAP_SKIN_SHOP = 12,
    PET_SHOP = 13,
    HERO_SKIN_SHOP = 14,
    FUND_SHOP = 15,
    QUN_XIONG_GIFT_BAG = 16,
    HOT_SALE_SHOP = 17,
    FESTIVAL_SIGN = 18,
    ACTIVITY_FESTIVAL_OPTIONAL_HERO = 19,
    VIP_CARD_BATTLE = 20,
    ACTIVITY_FESTIVAL_BUY_SHOP = 21,
    GUILD_RED_PACKET = 28,
    VIP_CARD_DOUBLE_DIAMOND = 29,
    SHOP_CHOOSE = 30,
    SHOP_PACK = 31,
    FIRST_PAY_REWARD_BATTLE = 32,
    BULK_RECHARGE = 1001,
};

}  // namespace game
