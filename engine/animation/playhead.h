#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace engine {

// Something that a clip says at a certain time: usually the name of a method, sometimes with a number.
struct AnimationEvent {
    std::string method;
    float time = 0;  // seconds; below 0 is the end of the clip
    int number = 0;
};

enum class Wrap { Once, Loop };

struct Clip {
    float length = 1;  // seconds
    Wrap wrap = Wrap::Once;
    std::vector<AnimationEvent> events = {};
};

// Where a clip stands.
class Playhead {
  public:
    explicit Playhead(Clip clip = {}, double normalized_time = 0);

    // What has come by, in order: events, and each end of the clip as one without a method.
    std::vector<AnimationEvent> Advance(double seconds);

    // In lengths of the clip. It goes on rising beyond 1, looping or not.
    double NormalizedTime() const { return time_ / length_; }

  private:
    double length_;
    double time_;
    std::vector<AnimationEvent> events_;  // by time; the last one is the end of the clip
    bool loops_;
    double lap_start_ = 0;
    size_t next_ = 0;  // event of this lap
};

}  // namespace engine
