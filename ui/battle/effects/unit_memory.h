#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace game {

// Something small that is remembered of each unit from frame to frame. Units whose ids lie far apart may take
// each other's place, and begin anew: it has to be what nobody misses.
template <class T>
class UnitMemory {
  public:
    struct Place {
        int32_t smid = 0;
        T value{};
    };

    // `is_new` tells whether the unit was unknown until now.
    T& Of(int32_t smid, bool& is_new) {
        Place& place = places_[static_cast<uint32_t>(smid) % places_.size()];
        is_new = place.smid != smid;
        if (is_new) place = {smid};
        return place.value;
    }
    void Clear() { places_ = {}; }

  private:
    std::array<Place, 8192> places_;
};

}  // namespace game
