#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/frame_timer.h"
#include "engine/animation/plain_motion.h"
#include "engine/animation/playhead.h"
#include "engine/core/signal.h"
#include "engine/core/text.h"
#include "engine/scene/component.h"

namespace engine {

// What a state is known by where names would be too long.
constexpr int32_t StateHash(std::string_view name) {
    return static_cast<int32_t>(StableHash(name));
}

struct AnimationState {
    std::string name;
    Clip clip = {};
    std::string next = {};  // follows when the clip has ended; none: it stays, and its time goes on rising
    int layer = 0;
    float speed = 1;
};

// Plays the states of an animated object: clips by name, on layers that do not disturb each other. Time goes
// on while it is visible; hidden, it keeps its states. Listeners are called in Phase::Animation, never inside
// the call that caused it.
//
// As long as no state is defined, every name is one that lasts a second, so that whoever waits for a clip is
// served without art. Afterwards an unknown name is logged, and changes nothing.
class AnimationController : public Component {
  public:
    // The first state of a layer is the one that it begins with when nobody has played another.
    void Define(AnimationState state);
    // Setting the parameter to this value plays the state. Triggers count as 1.
    void PlayWhen(std::string parameter, int value, std::string state);

    static constexpr int any_layer = -1;  // the one that has the state
    // From its start or another point, in lengths of the clip, also when it is playing already.
    void Play(std::string_view state, int layer = any_layer, double normalized_time = 0);
    void Play(int32_t state_hash, int layer = any_layer, double normalized_time = 0);

    // Of all states; 0 freezes them.
    void SetSpeed(float speed) { speed_ = speed; }
    float Speed() const { return speed_; }
    void SetStateSpeed(std::string_view state, float speed);

    void SetInteger(std::string_view parameter, int value);
    void SetTrigger(std::string_view parameter);

    // Empty when the layer plays nothing.
    const std::string& Current(int layer = 0) const;
    bool IsPlaying(std::string_view state, int layer = 0) const { return Current(layer) == state; }
    // 1 when the clip has ended once, and rising.
    double NormalizedTime(int layer = 0) const;

    Signal<const std::string&> entered;  // a state
    Signal<const std::string&> left;
    Signal<const std::string&> ended;  // its clip, at each end of a looping one
    Signal<const AnimationEvent&> events;

    PlainMotion motion;  // of layer 0

    void OnShow() override;
    void OnHide() override;
    void OnCopied(const CopyMap& copies) override;

  private:
    struct Layer {
        AnimationState state;
        Playhead playhead;
        FrameTimer timer;
        int64_t play;  // a number for this start
    };
    struct Rule {
        std::string parameter;
        int value;
        std::string state;
    };
    struct Change {
        std::string left;
        std::string entered;
    };

    const AnimationState* Find(std::string_view name, int layer) const;
    void Start(AnimationState state, double normalized_time);
    void StartIdleLayers();
    void Advance();
    void AdvanceLayer(int number);
    void TellChanges();

    std::vector<AnimationState> states_;
    std::vector<Rule> rules_;
    std::map<std::string, int, std::less<>> parameters_;
    std::map<int, Layer> layers_;
    std::vector<Change> changes_;  // that nobody has heard of yet
    int64_t last_play_ = 0;
    float speed_ = 1;
};

}  // namespace engine
