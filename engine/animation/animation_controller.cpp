#include "engine/animation/animation_controller.h"

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "engine/scene/scene_object.h"

namespace engine {

void AnimationController::Define(AnimationState state) {
    const auto present = std::find_if(states_.begin(), states_.end(), [&](const AnimationState& other) {
        return other.name == state.name && other.layer == state.layer;
    });
    if (present != states_.end()) {
        *present = std::move(state);
    } else {
        states_.push_back(std::move(state));
    }
}

void AnimationController::PlayWhen(std::string parameter, int value, std::string state) {
    rules_.push_back({std::move(parameter), value, std::move(state)});
}

// ---- states

const AnimationState* AnimationController::Find(std::string_view name, int layer) const {
    const auto found = std::find_if(states_.begin(), states_.end(), [&](const AnimationState& state) {
        return state.name == name && (layer == any_layer || layer == state.layer);
    });
    return found != states_.end() ? &*found : nullptr;
}

void AnimationController::Play(std::string_view state, int layer, double normalized_time) {
    if (const AnimationState* found = Find(state, layer)) {
        Start(*found, normalized_time);
    } else if (states_.empty() && !state.empty()) {
        Start({.name = std::string(state), .layer = std::max(0, layer)}, normalized_time);
    } else {
        LogWarning(Object().Path(), " has no animation state \"", state, "\"");
    }
}

void AnimationController::Play(int32_t state_hash, int layer, double normalized_time) {
    for (const AnimationState& state : states_) {
        if (StateHash(state.name) == state_hash) return Play(std::string(state.name), layer, normalized_time);
    }
    Play(Concat("#", state_hash), layer, normalized_time);
}

void AnimationController::Start(AnimationState state, double normalized_time) {
    const int layer = state.layer;
    changes_.push_back({Current(layer), state.name});
    Playhead playhead(state.clip, normalized_time);
    layers_.insert_or_assign(layer, Layer{std::move(state), std::move(playhead), {}, ++last_play_});
}

void AnimationController::SetStateSpeed(std::string_view state, float speed) {
    for (AnimationState& known : states_) {
        if (known.name == state) known.speed = speed;
    }
    for (auto& [number, layer] : layers_) {
        if (layer.state.name == state) layer.state.speed = speed;
    }
}

const std::string& AnimationController::Current(int layer) const {
    static const std::string none;
    const auto found = layers_.find(layer);
    return found != layers_.end() ? found->second.state.name : none;
}

double AnimationController::NormalizedTime(int layer) const {
    const auto found = layers_.find(layer);
    return found != layers_.end() ? found->second.playhead.NormalizedTime() : 0;
}

// ---- parameters

void AnimationController::SetInteger(std::string_view parameter, int value) {
    int& present = parameters_.try_emplace(std::string(parameter), 0).first->second;
    if (std::exchange(present, value) == value) return;
    for (const Rule& rule : rules_) {
        if (rule.parameter == parameter && rule.value == value) return Play(std::string(rule.state));
    }
}

void AnimationController::SetTrigger(std::string_view parameter) {
    SetInteger(parameter, 1);
    SetInteger(parameter, 0);
}

// ---- time

void AnimationController::OnShow() {
    Component::OnShow();
    Runtime::Current().Plug(Phase::Animation, Bind<&AnimationController::Advance>(this));
}

void AnimationController::OnHide() {
    Runtime::Current().Unplug(Phase::Animation, Bind<&AnimationController::Advance>(this));
    Component::OnHide();
}

void AnimationController::OnCopied(const CopyMap& copies) {
    motion.Follow(copies);
    // A copy of something that has been playing begins anew.
    layers_.clear();
    changes_.clear();
}

void AnimationController::StartIdleLayers() {
    for (const AnimationState& state : states_) {
        if (!layers_.contains(state.layer)) Start(state, 0);
    }
    if (layers_.empty()) Start({.name = "default"}, 0);
}

void AnimationController::Advance() {
    StartIdleLayers();
    TellChanges();
    const Ref<AnimationController> self = this;
    std::vector<int> numbers;
    for (const auto& [number, layer] : layers_) numbers.push_back(number);
    for (const int number : numbers) {
        if (self) AdvanceLayer(number);
    }
    if (!self) return;
    TellChanges();
    motion.Show(Current(), NormalizedTime());
}

void AnimationController::AdvanceLayer(int number) {
    Layer& layer = layers_.at(number);
    const std::string state = layer.state.name;
    const std::string next = layer.state.next;
    const int64_t play = layer.play;
    const Ref<AnimationController> self = this;
    for (const AnimationEvent& event :
         layer.playhead.Advance(layer.timer.Delta() * std::max(0.0f, speed_ * layer.state.speed))) {
        const bool end = event.method.empty();
        end ? ended.Raise(state) : events.Raise(event);
        // A listener has destroyed this, or played something else.
        if (!self || layers_.at(number).play != play) return;
        if (end && !next.empty()) return Play(next, number);
    }
}

void AnimationController::TellChanges() {
    const Ref<AnimationController> self = this;
    for (const Change& change : std::exchange(changes_, {})) {
        if (!change.left.empty()) left.Raise(change.left);
        if (self) entered.Raise(change.entered);
        if (!self) return;
    }
}

}  // namespace engine
