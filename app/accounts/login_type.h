#pragma once

#include <cstdint>
#include <string_view>

namespace game {

// How an account signs in.
enum class E_LOGIN_TYPE : int32_t {
    PHONE = 0,
    WECHAT = 1,
    QQ = 2,
    ACCOUNT = 3,  // by name and password
    TAPTAP = 4,
    VIVO = 5,
    DOUYIN = 6,
    OPPO = 7,
    HUAWEI = 8,
    HONOR = 9,
    HYKB = 10,
    YYB_QQ = 11,
    YYB_WX = 12,
    QQ_GAME = 13,
    MI = 14,
    TAPTAP_PC = 15,
    LENOVO_PC = 16,
    SAMSUNG = 17,
};

}  // namespace game
