/*
 * Takes visible components through their starts and steps, and frees what was destroyed on the
 * way. Join puts a component that hasn't started on the start list, RunStarts moves it on to the
 * step lists its class needs, and Leave takes it off them all. Destruction has two stages:
 * RunDestroys takes down the doomed objects, and FreeDead later gives back the memory of whatever
 * was retired.
 */
#include "engine/scene/frame_loop.h"

#include <utility>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace engine {

namespace {

// Starts can make more appear that starts, and destruction can doom more. Both go on in the same frame, but
// objects that bring forth each other for ever must not hang it.
constexpr int most_rounds = 100;

}  // namespace

FrameLoop::~FrameLoop() = default;

void FrameLoop::Join(Component& component) {
    const uint32_t hooks = component.type_->hooks;
    const uint32_t steps = ComponentType::FixedStep | ComponentType::Step | ComponentType::LateStep;
    // Classes with steps but no OnStart pass through the start list too, since RunStarts is what
    // sets started_ and joins them again.
    if (!component.started_) {
        if (hooks & (ComponentType::Start | steps)) starts_.Add(component);
        return;
    }
    if (hooks & ComponentType::FixedStep) fixed_steps_.Add(component);
    if (hooks & ComponentType::Step) steps_.Add(component);
    if (hooks & ComponentType::LateStep) late_steps_.Add(component);
}

void FrameLoop::Leave(Component& component) {
    starts_.Remove(component);
    fixed_steps_.Remove(component);
    steps_.Remove(component);
    late_steps_.Remove(component);
}

void FrameLoop::RunStarts() {
    for (int round = 0; !starts_.All().empty() && round < most_rounds; ++round) {
        starts_.ForEach([&](Component& component) {
            starts_.Remove(component);
            component.started_ = true;
            // Joined before its hook runs, so that an OnStart that hides its own component takes
            // it off the step lists again. With started_ still false, Join would put it back among
            // the starts.
            Join(component);
            component.CallHook(ComponentType::Start);
        });
    }
}

template <void (Component::*hook)(), class List>
void FrameLoop::StepAll(List& list, std::string_view name) {
    list.ForEach([&](Component& component) {
        try {
            (component.*hook)();
        } catch (...) {
            component.LogFailure(name);
        }
    });
}

void FrameLoop::RunFixedSteps() {
    StepAll<&Component::OnFixedStep>(fixed_steps_, "OnFixedStep");
}

void FrameLoop::RunSteps() {
    StepAll<&Component::OnStep>(steps_, "OnStep");
}

void FrameLoop::RunLateSteps() {
    StepAll<&Component::OnLateStep>(late_steps_, "OnLateStep");
}

void FrameLoop::RunEndOfFrame() {
    // Whatever a routine finds has started, also what layout or the routine before it has shown.
    tasks.RunEndOfFrame([&] { RunStarts(); });
    RunStarts();
}

void FrameLoop::RunDestroys() {
    for (int round = 0; !doomed_.empty() && round < most_rounds; ++round) {
        // Swapped out, since destroy hooks can doom more during the walk; those wait for the next
        // round.
        doomed_now_.swap(doomed_);
        for (const Ref<SceneObject>& object : doomed_now_) {
            if (object) object->DestroyNow();
        }
        doomed_now_.clear();
    }
}

void FrameLoop::RunQuit() {
    quits.ForEach([](Component& component) { component.CallHook(ComponentType::Quit); });
}

void FrameLoop::DestroyLater(SceneObject& object) {
    doomed_.push_back(object);
}

void FrameLoop::Retire(SceneObject& dead) {
    // Takes ownership, so the former owner must have let go of the object.
    dead_.emplace_back(&dead);
}

void FrameLoop::Retire(std::unique_ptr<Scene> closed) {
    closed_.push_back(std::move(closed));
}

void FrameLoop::FreeDead() {
    // Destructors can destroy more.
    while (!dead_.empty()) {
        const auto dead = std::exchange(dead_, {});
    }
    closed_.clear();
}

}  // namespace engine
