#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/math/vector.h"

namespace game {

// The colours that tell a value, and coloured texts. What is outside a table is white, or has no colour text.
struct QualityColors {
    static engine::Color GetEquipmentColorByLevel(int32_t quality);
    static engine::Color GetPetEquipmentColorByLevel(int32_t level) {
        return GetEquipmentColorByLevel(level + 2);
    }
    static engine::Color GetHeroColorByIndex(int32_t colour);
    static engine::Color GetHeroMpColor(int32_t type);
    static engine::Color GetColorByQulityLevel(int32_t level);
    static engine::Color GetTowerLineColorByType(int32_t type, float alpha);

    // As "1bc9ff", for GetColorStr.
    static std::string_view GetHeroColor(int32_t colour);
    static std::string_view GetGuildWarCityColor(int32_t city);
    static std::string_view GetJadeColor(int32_t quality);       // from 1
    static std::string_view GetElementCardColor(int32_t color);  // from 1
    static std::string_view GetSolarTermColor(int32_t season);   // from 1

    static std::string GetColorStr(std::string_view color, std::string_view text);
    static std::string GetColorStr(const engine::Color& color, std::string_view text) {
        return GetColorStr(ColorRGBtoHx16(color), text);
    }
    static std::string GetColor16Str(const engine::Color& color, std::string_view text) {
        return GetColorStr(color, text);
    }
    static std::string ColorRGBtoHx16(const engine::Color& color);  // as "1BC9FF"
    static std::string SystemColorRGBtoHx16(const engine::Color& color) {
        return "#" + ColorRGBtoHx16(color);
    }
    // Without its colours.
    static std::string ClearColor(std::string_view text);
};

}  // namespace game
