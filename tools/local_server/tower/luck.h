#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace game {

// Draws at random, by weight. The state is saved with the player, so that repeating a request can't improve
// the result.
class Luck {
  public:
    explicit Luck(int32_t& next) : next_(next) {}

    // Returns an index into the weights; -1 if there are none.
    int32_t DrawPlace(const std::vector<int32_t>& weights);
    // Draws one of the ids. Without weights all have the same chance.
    int32_t DrawId(const std::vector<int32_t>& ids, const std::vector<int32_t>& weights = {});
    // Draws `count` different indices, or all if there are fewer.
    std::vector<size_t> DrawPlaces(std::vector<int32_t> weights, size_t count);

  private:
    int32_t& next_;
};

}  // namespace game
