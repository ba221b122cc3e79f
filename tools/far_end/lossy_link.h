#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <random>
#include <span>
#include <vector>

namespace far_end {

// One direction of a network that drops, doubles, delays and mixes up datagrams; always the same way for the
// same seed. Time is passed in, in milliseconds.
class LossyLink {
  public:
    struct Faults {
        double lost = 0;     // part of all datagrams
        double doubled = 0;  // part of all datagrams
        int delay = 0;       // ms
        int jitter = 0;      // up to so many ms more, each datagram for itself: later ones overtake
    };

    LossyLink(uint32_t seed, const Faults& faults) : random_(seed), faults_(faults) {}

    void Send(std::span<const uint8_t> datagram, int64_t now) {
        const int copies = (Chance(faults_.lost) ? 0 : 1) + (Chance(faults_.doubled) ? 1 : 0);
        for (int i = 0; i < copies; ++i) {
            const int jitter = faults_.jitter ? static_cast<int>(random_() % (faults_.jitter + 1)) : 0;
            under_way_.emplace(now + faults_.delay + jitter, std::vector(datagram.begin(), datagram.end()));
        }
        ++sent_;
        bytes_ += static_cast<int64_t>(datagram.size());
    }

    // The next datagram that has arrived by now.
    std::optional<std::vector<uint8_t>> Receive(int64_t now) {
        if (under_way_.empty() || under_way_.begin()->first > now) return std::nullopt;
        return std::move(under_way_.extract(under_way_.begin()).mapped());
    }

    size_t UnderWay() const { return under_way_.size(); }
    int64_t Sent() const { return sent_; }
    int64_t Bytes() const { return bytes_; }

  private:
    bool Chance(double part) { return static_cast<double>(random_()) < part * 4294967296.0; }

    std::mt19937 random_;
    Faults faults_;
    std::multimap<int64_t, std::vector<uint8_t>> under_way_;  // by arrival
    int64_t sent_ = 0;
    int64_t bytes_ = 0;
};

}  // namespace far_end
