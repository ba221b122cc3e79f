#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "config/constants/battle_game_utils.h"
#include "engine/math/big_int.h"

namespace game {

// Numbers as players read them.
struct NumberTexts {
    // Takes the names of 10^4, 10^8... from the texts. Once they are loaded.
    static void Init();

    // 15000 as "1万", whatever its size.
    static std::string GetSimpleValue(const engine::BigInt& value,
                                      BattleGameUtils::Units units = BattleGameUtils::Units::Words) {
        return BattleGameUtils::GetSimpleValue(value, units);
    }
    // 128450 as "128,450".
    static std::string GetFullValue(int64_t value);
    // Above a hit enemy.
    static std::string GetDamageSimpleValue(const engine::BigInt& value);
    static std::string GetShieldHurtStr(bool is_boom) { return is_boom ? "# 吸收" : "吸收"; }

    // With up to two places: 12345 as "1.23万".
    static std::string Simple10K(int64_t value);
    // 0.5 as "50%".
    static std::string GetPercentStr(float value, int decimals);
    static std::string GetSizeStr(int64_t bytes);
    // What something costs in money: 1999 hundredths as "19.99", 650 as "6.50", 600 as "6".
    static std::string PriceText(int64_t hundredths);
    // The first four characters of a longer name.
    static std::string SimpleName(std::string_view name);

    // Between a and b; t is kept between 0 and 1.
    static engine::BigInt Lerp(const engine::BigInt& a, const engine::BigInt& b, float t);
};

}  // namespace game
