#include "engine/animation/figure.h"

#include <algorithm>
#include <utility>

#include "engine/scene/scene_object.h"

namespace engine {

// A copy plays nothing yet.
Figure::Figure(const Figure& other)
    : Component(other),
      motion(other.motion),
      clips_(other.clips_),
      speed_(other.speed_),
      skin_(other.skin_),
      color_(other.color_) {}

void Figure::Define(std::string animation, float seconds, std::vector<AnimationEvent> events) {
    clips_[std::move(animation)] = {.length = seconds, .events = std::move(events)};
}

FigureTrack& Figure::Play(std::string_view name, Wrap wrap, int track) {
    const auto defined = clips_.find(name);
    Clip clip = defined != clips_.end() ? defined->second : Clip{.length = name.empty() ? 0.0f : 1.0f};
    clip.wrap = name.empty() ? Wrap::Once : wrap;
    std::shared_ptr<FigureTrack>& playing = tracks_[track];
    playing.reset(new FigureTrack(std::string(name), std::move(clip)));
    return *playing;
}

FigureTrack* Figure::Track(int track) const {
    const auto found = tracks_.find(track);
    return found != tracks_.end() ? found->second.get() : nullptr;
}

SceneObject& Figure::Bone(std::string_view name) {
    SceneObject& body = motion.Body() ? *motion.Body() : Object();
    SceneObject* const present = body.Find(name);
    return present ? *present : SceneObject::Make(std::string(name), body);
}

void Figure::OnShow() {
    Component::OnShow();
    Runtime::Current().Plug(Phase::Animation, Bind<&Figure::Advance>(this));
}

void Figure::OnHide() {
    Runtime::Current().Unplug(Phase::Animation, Bind<&Figure::Advance>(this));
    Component::OnHide();
}

void Figure::Advance() {
    const Ref<Figure> self = this;
    // A copy: listeners play other things.
    for (const auto& [number, track] : std::map(tracks_)) {
        if (self) AdvanceTrack(track, number);
    }
    const FigureTrack* const first = self ? Track() : nullptr;
    if (first) motion.Show(first->Name(), first->NormalizedTime());
}

void Figure::AdvanceTrack(const std::shared_ptr<FigureTrack>& track, int number) {
    const Ref<Figure> self = this;
    for (const AnimationEvent& event :
         track->playhead_.Advance(track->timer_.Delta() * std::max(0.0f, speed_))) {
        // A handler may have replaced this track, or destroyed the figure.
        if (!self || Track(number) != track.get()) return;
        if (!event.method.empty()) {
            events.Raise(event);
            continue;
        }
        track->completed.Raise();
        if (self) completed.Raise(*track);
    }
}

}  // namespace engine
