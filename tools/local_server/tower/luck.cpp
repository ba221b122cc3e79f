#include "tools/local_server/tower/luck.h"

#include "engine/math/random.h"

namespace game {

int32_t Luck::DrawPlace(const std::vector<int32_t>& weights) {
    int32_t all = 0;
    for (const int32_t weight : weights) all += weight;
    if (all < 1) return -1;
    engine::SeededRandom random(static_cast<uint32_t>(next_));
    int32_t drawn = random.Range(0, all);
    next_ = random.Range(1, 1'000'000'000);
    for (size_t i = 0; i < weights.size(); ++i) {
        drawn -= weights[i];
        if (drawn < 0) return static_cast<int32_t>(i);
    }
    return -1;
}

int32_t Luck::DrawId(const std::vector<int32_t>& ids, const std::vector<int32_t>& weights) {
    std::vector<int32_t> usual(ids.size(), 1);
    const int32_t place = DrawPlace(weights.size() == ids.size() ? weights : usual);
    return place < 0 ? -1 : ids[static_cast<size_t>(place)];
}

std::vector<size_t> Luck::DrawPlaces(std::vector<int32_t> weights, size_t count) {
    std::vector<size_t> drawn;
    while (drawn.size() < count) {
        const int32_t place = DrawPlace(weights);
        if (place < 0) break;
        drawn.push_back(static_cast<size_t>(place));
        weights[drawn.back()] = 0;
    }
    return drawn;
}

}  // namespace game
