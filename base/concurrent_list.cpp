/*
 * Sorts indices instead of items, by merging runs that double in width with each pass.
 */
#include "base/concurrent_list.h"

#include <numeric>

namespace tolvi {

// Merging never leaves its two ranges; std::stable_sort may when the comparison contradicts itself.
std::vector<int> detail::SortedIndices(int count, const std::function<bool(int, int)>& less) {
    std::vector<int> order(count), merged(count);
    std::iota(order.begin(), order.end(), 0);
    for (int width = 1; width < count; width *= 2) {
        for (int begin = 0; begin < count; begin += 2 * width) {
            const auto first = order.begin() + begin;
            // Cut off at the end: of 5 items at width 2, the run from 4 has no partner and is
            // copied as it is.
            const auto middle = order.begin() + std::min(begin + width, count);
            const auto last = order.begin() + std::min(begin + 2 * width, count);
            // On a tie the first range wins, which keeps equal items in order.
            std::merge(first, middle, middle, last, merged.begin() + begin, std::ref(less));
        }
        order.swap(merged);
    }
    return order;
}

}  // namespace tolvi
