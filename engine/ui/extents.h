#pragma once

#include <vector>

namespace engine {

// Lines of different lengths, one behind the other: where each begins, and which one lies at a place. Asking
// and changing a length take a few steps even among a hundred thousand.
class Extents {
  public:
    void Assign(std::vector<float> lengths);

    int Count() const { return static_cast<int>(lengths_.size()); }
    const std::vector<float>& Lengths() const { return lengths_; }
    float Length(int line) const { return lengths_[static_cast<size_t>(line)]; }
    void SetLength(int line, float length);

    // Of all lines before this one; of all there are for Count().
    double Start(int line) const;
    double Total() const { return Start(Count()); }
    // The line that covers the place; the first or the last one for places beyond them.
    int At(double place) const;

  private:
    std::vector<float> lengths_;
    // A binary indexed tree: entry i holds the sum of the lines from i - (i & -i) up to i, that one not
    // included.
    std::vector<double> sums_;
};

}  // namespace engine
