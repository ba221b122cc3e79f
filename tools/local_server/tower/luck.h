#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace game {

// Draws by weight. The next number is saved with the player, so that nobody improves his luck by asking
// again.
class Luck {
  public:
    explicit Luck(int32_t& next) : next_(next) {}

    // A place among the weights; -1 when there is nothing.
    int32_t DrawPlace(const std::vector<int32_t>& weights);
    // The same for an id; all are as likely without weights.
    int32_t DrawId(const std::vector<int32_t>& ids, const std::vector<int32_t>& weights = {});
    // So many different places, or all that there are.
    std::vector<size_t> DrawPlaces(std::vector<int32_t> weights, size_t count);

  private:
    int32_t& next_;
};

}  // namespace game
