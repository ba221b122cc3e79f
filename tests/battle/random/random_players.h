#pragma once

#include <cstdint>
#include <iterator>
#include <random>
#include <type_traits>
#include <vector>

#include "config/constants/game_mode.h"
#include "net/messages/battle_records.h"

namespace game {

// How often battles that have to be the same are compared.
inline constexpr int32_t frames_between_looks = 50;

// The same numbers for a seed in every build.
class Dice {
  public:
    explicit Dice(uint64_t seed) : random_(seed) {}

    // Both bounds are included.
    int32_t Roll(int32_t from, int32_t to) {
        return from + static_cast<int32_t>(random_() % static_cast<uint64_t>(to - from + 1));
    }
    bool Percent(int32_t chance) { return Roll(0, 99) < chance; }
    // The type's empty value out of an empty list.
    template <class List>
    auto Pick(const List& list) {
        using Item = std::remove_cvref_t<decltype(*std::begin(list))>;
        const auto count = static_cast<int32_t>(std::size(list));
        return count == 0 ? Item() : *(std::begin(list) + Roll(0, count - 1));
    }

  private:
    std::mt19937_64 random_;
};

// With heroes, souls and talents of his own; all else as this player has it.
S2C_RoomPlayerState AnyPlayer(Dice& dice, S2C_RoomPlayerState player);

// What comes to this player's mind: a command, mostly one that his mode knows. Called in the battle's world.
std::vector<int32_t> Choose(Dice& dice, GameMode mode, int32_t session_id);

}  // namespace game
