#include "engine/ui/extents.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace engine {

void Extents::Assign(std::vector<float> lengths) {
    lengths_ = std::move(lengths);
    sums_.assign(lengths_.size() + 1, 0);
    for (size_t i = 1; i < sums_.size(); ++i) {
        sums_[i] += lengths_[i - 1];
        const size_t next = i + (i & -i);
        if (next < sums_.size()) sums_[next] += sums_[i];
    }
}

void Extents::SetLength(int line, float length) {
    float& present = lengths_[static_cast<size_t>(line)];
    const double more = static_cast<double>(length) - present;
    present = length;
    for (size_t i = static_cast<size_t>(line) + 1; i < sums_.size(); i += i & -i) sums_[i] += more;
}

double Extents::Start(int line) const {
    double sum = 0;
    for (auto i = static_cast<size_t>(line); i > 0; i -= i & -i) sum += sums_[i];
    return sum;
}

int Extents::At(double place) const {
    size_t line = 0;
    for (size_t step = std::bit_floor(lengths_.size()); step > 0; step /= 2) {
        if (line + step < sums_.size() && sums_[line + step] <= place) {
            line += step;
            place -= sums_[line];
        }
    }
    return std::min(static_cast<int>(line), std::max(0, Count() - 1));
}

}  // namespace engine
