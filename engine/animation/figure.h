#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/animation/frame_timer.h"
#include "engine/animation/plain_motion.h"
#include "engine/animation/playhead.h"
#include "engine/core/signal.h"
#include "engine/math/vector.h"
#include "engine/scene/component.h"

namespace engine {

// One start of an animation of a figure.
class FigureTrack : public Referable {
  public:
    const std::string& Name() const { return name_; }
    double NormalizedTime() const { return playhead_.NormalizedTime(); }

    // At the end; of a looping one at the end of each loop. Of this start only.
    Signal<> completed;

  private:
    friend class Figure;

    FigureTrack(std::string name, Clip clip) : name_(std::move(name)), playhead_(std::move(clip)) {}

    std::string name_;
    Playhead playhead_;
    FrameTimer timer_;
};

// A flat figure that moves by its bones. Time goes on while it is visible. What nobody has defined exists all
// the same: every animation lasts a second and completes, every skin can be worn, every bone holds things.
class Figure : public Component {
  public:
    Figure() = default;
    Figure(const Figure& other);

    void Define(std::string animation, float seconds, std::vector<AnimationEvent> events = {});
    // Whether it can be played: any name but an empty one.
    bool HasAnimation(std::string_view name) const { return !name.empty(); }

    // Takes the place of what the track plays. Without a name it completes at once, in the next
    // Phase::Animation like all others.
    FigureTrack& Play(std::string_view name, Wrap wrap = Wrap::Once, int track = 0);
    void ClearTracks() { tracks_.clear(); }
    FigureTrack* Track(int track = 0) const;  // null when it plays nothing

    void SetSpeed(float speed) { speed_ = speed; }
    const std::string& Skin() const { return skin_; }
    // Whoever draws it looks at these.
    void SetColor(const Color& color) { color_ = color; }
    const Color& GetColor() const { return color_; }
    float Opacity() const { return color_.a; }
    void SetOpacity(float opacity) { color_.a = opacity; }

    // An object that goes where the bone goes: what is put below it follows.
    SceneObject& Bone(std::string_view name);

    Signal<const FigureTrack&> completed;  // of any track
    Signal<const AnimationEvent&> events;

    PlainMotion motion;  // of track 0

    void OnShow() override;
    void OnHide() override;
    void OnCopied(const CopyMap& copies) override { motion.Follow(copies); }

  private:
    void Advance();
    void AdvanceTrack(const std::shared_ptr<FigureTrack>& track, int number);

    std::map<std::string, Clip, std::less<>> clips_;
    std::map<int, std::shared_ptr<FigureTrack>> tracks_;
    float speed_ = 1;
    std::string skin_ = "default";
    Color color_ = {};
};

}  // namespace engine
