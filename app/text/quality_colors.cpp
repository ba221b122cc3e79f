#include "app/text/quality_colors.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iterator>

#include "config/constants/battle_game_utils.h"

namespace game {

using engine::Color;

namespace {

template <class T, size_t count>
T At(const T (&table)[count], int32_t index, T otherwise) {
    return index >= 0 && index < static_cast<int32_t>(count) ? table[index] : otherwise;
}

template <size_t count>
Color ColorAt(const uint32_t (&table)[count], int32_t index) {
    return engine::Hex(At(table, index, uint32_t{0xffffff}));
}

template <size_t count>
std::string_view NameAt(const std::string_view (&table)[count], int32_t index) {
    return At(table, index, std::string_view());
}

}  // namespace

Color QualityColors::GetEquipmentColorByLevel(int32_t quality) {
    constexpr uint32_t colors[] = {0xffffff, 0x00e372, 0x1bc9ff, 0xff57ff, 0xffcf54, 0xff3a3a, 0xff9797};
    return ColorAt(colors, quality);
}

Color QualityColors::GetHeroColorByIndex(int32_t colour) {
    constexpr uint32_t colors[] = {0x1bc9ff, 0xff57ff, 0xffcf54, 0xff0000};
    return ColorAt(colors, colour);
}

Color QualityColors::GetHeroMpColor(int32_t type) {
    constexpr uint32_t colors[] = {0x00afff, 0xff0000, 0xffd200};
    return ColorAt(colors, type);
}

Color QualityColors::GetColorByQulityLevel(int32_t level) {
    constexpr uint32_t colors[] = {0x00fa00, 0x00ffff, 0xff0000, 0xff00ff, 0xffff00};
    return level < 0 ? Color() : ColorAt(colors, level / 2);
}

Color QualityColors::GetTowerLineColorByType(int32_t type, float alpha) {
    constexpr uint32_t other = 0xdcdcdc;
    constexpr uint32_t colors[] = {other,    0xc458fd, 0xffba53, 0xff5457, 0x1af1e6,
                                   0x1af1e6, 0x1af1e6, 0x1af1e6, 0x57b5ff};
    return engine::Hex(At(colors, type, other)).WithAlpha(alpha);
}

std::string_view QualityColors::GetHeroColor(int32_t colour) {
    constexpr std::string_view colors[] = {"1bc9ff", "ff57ff", "ffcf54", "ff0000"};
    return NameAt(colors, colour);
}

std::string_view QualityColors::GetGuildWarCityColor(int32_t city) {
    constexpr std::string_view colors[] = {"ffe13c", "eb4b46", "289bff", "37d732", "f537f5"};
    return NameAt(colors, city);
}

std::string_view QualityColors::GetJadeColor(int32_t quality) {
    constexpr std::string_view colors[] = {"62ec50", "1bc9ff", "ff57ff", "ffcf54", "eb4b46"};
    return NameAt(colors, quality - 1);
}

std::string_view QualityColors::GetElementCardColor(int32_t color) {
    constexpr std::string_view colors[] = {"62ec50", "1bc9ff", "ff57ff", "ffcf54", "ffcf54"};
    return NameAt(colors, color - 1);
}

std::string_view QualityColors::GetSolarTermColor(int32_t season) {
    constexpr std::string_view colors[] = {"caffad", "ffbebe", "fffbb3", "adf8ff"};
    return NameAt(colors, season - 1);
}

std::string QualityColors::GetColorStr(std::string_view color, std::string_view text) {
    return BattleGameUtils::GetColorStr(color, text);
}

std::string QualityColors::ColorRGBtoHx16(const Color& color) {
    const auto part = [](float share) {
        return static_cast<unsigned>(std::lround(std::clamp(share, 0.0f, 1.0f) * 255));
    };
    char text[8];
    std::snprintf(text, sizeof text, "%02X%02X%02X", part(color.r), part(color.g), part(color.b));
    return text;
}

std::string QualityColors::ClearColor(std::string_view text) {
    return BattleGameUtils::ClearColor(text);
}

}  // namespace game
