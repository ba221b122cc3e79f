#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/big_int.h"

namespace game {

class BattleGameUtils {
  public:
    enum class Units { Letters, Words };  // "3W" or what the player's language says

    // The names of 10^4, 10^8... in the player's language. Before anybody shows a number.
    static void SetUnits(std::array<std::string, 7> units);
    // 9999 as it is, 15000 as "1W".
    static std::string GetSimpleValue(const engine::BigInt& value, Units units);

    static std::string GetColorStr(std::string_view color, std::string_view text);
    // Without its colours.
    static std::string ClearColor(std::string_view text);
    // Of a hero's quality; empty for those without one.
    static std::string_view GetHeroColor(int32_t index);

    // Levels that training screens offer together.
    using LevelGroups = std::vector<std::vector<int32_t>>;
    static const LevelGroups& gve_train_battle_level();
    static const LevelGroups& endless_train_battle_level();

    // How a number of any size travels inside a command: how many whole numbers follow, then the number
    // itself, its low bits first. For numbers from 0.
    static std::vector<int32_t> LongToIntArray(const engine::BigInt& value);
    // 0 when there is no such number.
    static engine::BigInt IntArrayToLong(std::span<const int32_t> array, int32_t start_index);
};

}  // namespace game
