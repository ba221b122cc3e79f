#include "config/constants/battle_game_utils.h"

#include <utility>

#include "base/published.h"
#include "engine/core/bytes.h"
#include "engine/core/text.h"

namespace game {

using engine::BigInt;

namespace {

using UnitNames = std::array<std::string, 7>;

tolvi::Published<UnitNames>& Words() {
    static tolvi::Published<UnitNames> words;
    return words;
}

}  // namespace

void BattleGameUtils::SetUnits(UnitNames units) {
    Words().Set(std::move(units));
}

std::string BattleGameUtils::GetSimpleValue(const BigInt& value, Units units) {
    static const UnitNames letters = {"W", "E", "B", "N", "H", "R", "WR"};
    if (value < BigInt(1)) return "0";
    BigInt left = value;
    size_t steps = 0;
    for (; left >= BigInt(10'000) && steps < letters.size(); ++steps) left = left / BigInt(10'000);
    const std::string number = left.ToText();
    if (steps == 0) return number;
    return number + (units == Units::Letters ? letters : *Words().Get())[steps - 1];
}

std::string BattleGameUtils::GetColorStr(std::string_view color, std::string_view text) {
    return engine::Concat("<color=#", color, ">", text, "</color>");
}

// What is left on both sides of a mark may make another one, which goes, too.
std::string BattleGameUtils::ClearColor(std::string_view text) {
    std::string plain;
    size_t mark = plain.npos;  // where one has begun
    for (const char c : text) {
        plain += c;
        for (const std::string_view opening : {"<color", "</color"}) {
            if (mark == plain.npos && plain.ends_with(opening)) mark = plain.size() - opening.size();
        }
        if (c == '>' && mark != plain.npos) plain.resize(std::exchange(mark, plain.npos));
    }
    return plain;
}

std::string_view BattleGameUtils::GetHeroColor(int32_t index) {
    constexpr std::string_view colors[] = {"1bc9ff", "ff57ff", "ffcf54"};
    return index >= 0 && index < 3 ? colors[index] : std::string_view();
}

const BattleGameUtils::LevelGroups& BattleGameUtils::gve_train_battle_level() {
    static const LevelGroups groups = {
        {7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 77, 47, 48, 49, 50, 51, 52, 53, 54, 55, 56},
        {17, 20, 21, 23, 26, 78, 57, 58, 59, 60, 61, 62, 63, 64, 65, 66},
        {27, 29, 33, 35, 36, 79, 67, 68, 69, 70, 71, 72, 73, 74, 75, 76},
        {40, 43, 44, 45, 46, 80, 92, 93, 94, 95, 96, 97, 98, 99, 100, 101},
        {83, 87, 88, 89, 90, 91, 113, 114, 115, 116, 117, 118, 119, 120, 121, 122},
        {102, 104, 105, 108, 111, 112, 134, 135, 136, 137, 138, 139, 140, 141, 142, 143},
        {123, 125, 128, 131, 132, 133},
        {144, 146, 149, 152, 153, 154},
        {155, 157, 160, 163, 164, 165},
    };
    return groups;
}

const BattleGameUtils::LevelGroups& BattleGameUtils::endless_train_battle_level() {
    static const LevelGroups groups = {
        {1, 2, 3, 4, 5, 6, 7, 8}, {9, 11, 13, 15, 17},  {10, 12, 14, 16, 18},
        {19, 21, 23, 25, 27},     {20, 22, 24, 26, 28}, {29, 31, 33, 35, 37},
        {30, 32, 34, 36, 38},     {39, 41, 43, 45, 47}, {40, 42, 44, 46, 48},
    };
    return groups;
}

std::vector<int32_t> BattleGameUtils::LongToIntArray(const BigInt& value) {
    const engine::Bytes bytes = value.ToBytes();
    std::vector<int32_t> array(1 + (bytes.size() + 3) / 4);
    array[0] = static_cast<int32_t>(array.size()) - 1;
    for (size_t i = 0; i < bytes.size(); ++i) {
        array[1 + i / 4] |= static_cast<int32_t>(uint32_t{bytes[i]} << (i % 4 * 8));
    }
    return array;
}

BigInt BattleGameUtils::IntArrayToLong(std::span<const int32_t> array, int32_t start_index) {
    if (start_index < 0 || static_cast<size_t>(start_index) >= array.size()) return 0;
    const std::span<const int32_t> rest = array.subspan(static_cast<size_t>(start_index) + 1);
    const int32_t count = array[static_cast<size_t>(start_index)];
    // The command may come from anybody.
    if (count <= 0 || static_cast<size_t>(count) > rest.size()) return 0;
    engine::Bytes bytes;
    for (const int32_t part : rest.first(static_cast<size_t>(count))) {
        for (int shift = 0; shift < 32; shift += 8) {
            bytes.push_back(static_cast<uint8_t>(static_cast<uint32_t>(part) >> shift));
        }
    }
    return BigInt::FromBytes(bytes.data(), bytes.size());
}

}  // namespace game
