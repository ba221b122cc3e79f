#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/voice/voice_frame.h"
#include "engine/voice/voice_lateness.h"

namespace engine {

// What has come of a voice and wasn't heard yet. Each frame has a place in time, 20 ms behind that of the one
// before. All times in ms.
class VoiceArrivals {
  public:
    VoiceArrivals();

    void Take(VoiceFrame frame, double now);

    struct Arrival {
        int64_t place;
        Bytes opus;
    };
    bool Empty() const { return waiting_.empty(); }
    Arrival& First() { return waiting_.front(); }
    void RemoveFirst() { waiting_.erase(waiting_.begin()); }

    double Target() const { return lateness_.Target(); }
    // When it could be heard at the earliest, if its frame is as fast as any.
    double Earliest(int64_t place) const;

  private:
    int64_t PlaceOf(uint32_t number, double now);
    void Judge(int64_t place, double transit, bool begins);

    // Ordered. Nobody may listen, so there are only so many.
    static constexpr size_t most_waiting = 50;
    std::vector<Arrival> waiting_;

    VoiceLateness lateness_;
    uint32_t last_number_ = 0;
    int64_t last_place_ = 0;
    double last_time_ = 0;

    struct Came {
        int64_t place = -1;
        double transit = 0;
        bool begins = false;
    };
    std::array<Came, 8> came_;  // the latest ones
    int64_t judged_ = -1;       // the place of the last one that was
};

}  // namespace engine
