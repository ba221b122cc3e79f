#pragma once

#include <vector>

#include "engine/math/vector.h"
#include "engine/scene/component.h"

namespace engine {

// A burst of soft sparks, in place of any particle effect. Sizes and times are those that callers set; the
// burst is a matter of time alone, so that nothing has to be stored for its sparks.
class ParticleEffect : public Component {
  public:
    Color color = {};
    float seconds = 1;
    bool looping = false;
    bool play_on_show = true;
    Vec3 start_size = {1, 1, 1};
    float size_multiplier = 1;

    // Play, Stop and Clear also reach the effects on the objects below, hidden ones included.
    void Play();
    void Stop();   // nothing new; what flies, flies on
    void Clear();  // what flies is gone
    bool IsPlaying() const { return playing_; }
    float Time() const { return static_cast<float>(time_); }

    // One spark that stays in its place, in the world.
    void Emit(Vec3 position, float degrees);
    size_t EmittedCount() const { return emitted_.size(); }

    void OnShow() override;
    void OnHide() override;
    void OnLateStep() override;

  private:
    struct Spark {
        Vec3 position;
        float degrees;
        double age;
    };

    template <class Action>
    void ForAllBelow(Action action);
    void Advance();

    bool playing_ = false;
    bool visible_sparks_ = false;  // of the burst
    double time_ = 0;
    std::vector<Spark> emitted_;
};

}  // namespace engine
