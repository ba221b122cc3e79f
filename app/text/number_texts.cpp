#include "app/text/number_texts.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>

#include "app/text/text_of.h"
#include "engine/core/text.h"

namespace game {

using engine::BigInt;
using engine::Concat;

namespace {

std::string Decimal(double value, int places) {
    char text[64];
    std::snprintf(text, sizeof text, "%.*f", places, value);
    return text;
}

std::string WithoutEndingZeros(std::string decimal) {
    if (decimal.find('.') == std::string::npos) return decimal;
    decimal.erase(decimal.find_last_not_of('0') + 1);
    if (decimal.back() == '.') decimal.pop_back();
    return decimal;
}

}  // namespace

void NumberTexts::Init() {
    constexpr const char* keys[] = {"SYSTEM_TIPS_347",  "SYSTEM_TIPS_348",  "SYSTEM_TIPS_349",
                                    "SYSTEM_TIPS_1377", "SYSTEM_TIPS_1741", "SYSTEM_TIPS_1742",
                                    "SYSTEM_TIPS_1743"};
    std::array<std::string, 7> units;
    std::transform(std::begin(keys), std::end(keys), units.begin(),
                   [](const char* key) { return TextOf(key); });
    BattleGameUtils::SetUnits(std::move(units));
}

std::string NumberTexts::GetFullValue(int64_t value) {
    std::string text = std::to_string(value);
    for (auto at = static_cast<int64_t>(text.size()) - 3; at > (value < 0 ? 1 : 0); at -= 3) {
        text.insert(static_cast<size_t>(at), 1, ',');
    }
    return text;
}

std::string NumberTexts::GetDamageSimpleValue(const BigInt& value) {
    return value <= BigInt(0) ? "Miss" : GetSimpleValue(value, BattleGameUtils::Units::Letters);
}

std::string NumberTexts::Simple10K(int64_t value) {
    if (value < 10'000) return Concat(value);
    int64_t hundredths = value / 100;
    const int64_t rest = value % 100;
    // Half of one goes to the even neighbour.
    if (rest > 50 || (rest == 50 && hundredths % 2 == 1)) ++hundredths;
    const int64_t places = hundredths % 100;
    const std::string number = Concat(hundredths / 100, places < 10 ? ".0" : ".", places);
    // The zeros of a rounded number say that it is rounded.
    return (rest == 0 ? WithoutEndingZeros(number) : number) + "万";
}

std::string NumberTexts::GetPercentStr(float value, int decimals) {
    const double scale = std::pow(10.0, decimals);
    const double percent = std::nearbyint(static_cast<double>(value * 100) * scale) / scale;
    return WithoutEndingZeros(Decimal(percent, decimals)) + "%";
}

std::string NumberTexts::GetSizeStr(int64_t bytes) {
    static constexpr struct {
        double size;
        const char* name;
    } units[] = {{1 << 30, "GB"}, {1 << 20, "MB"}, {1 << 10, "KB"}};
    for (const auto& unit : units) {
        const double count = static_cast<double>(bytes) / unit.size;
        if (count > 1) return Decimal(std::round(count * 10) / 10, 1) + unit.name;
    }
    return Concat(bytes, "B");
}

std::string NumberTexts::PriceText(int64_t hundredths) {
    const int64_t rest = hundredths % 100;
    return rest == 0 ? Concat(hundredths / 100) : Decimal(static_cast<double>(hundredths) / 100, 2);
}

std::string NumberTexts::SimpleName(std::string_view name) {
    constexpr int most = 4;
    int characters = 0;
    for (size_t i = 0; i < name.size(); ++i) {
        const bool begins_one = (static_cast<uint8_t>(name[i]) & 0xc0) != 0x80;
        if (begins_one && ++characters > most) return Concat(name.substr(0, i), "...");
    }
    return std::string(name);
}

BigInt NumberTexts::Lerp(const BigInt& a, const BigInt& b, float t) {
    const float part = std::nearbyint(std::clamp(t, 0.0f, 1.0f) * 10'000);
    return a + (b - a) * BigInt(static_cast<int32_t>(part)) / BigInt(10'000);
}

}  // namespace game
