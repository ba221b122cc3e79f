#pragma once

#include <cstddef>
#include <limits>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/member_list.h"
#include "engine/scene/task_list.h"

namespace engine {

class Scene;
class SceneObject;

// What the components and objects of a runtime have coming: starts, steps, tasks, destruction.
class FrameLoop {
  public:
    explicit FrameLoop(const FrameClock& clock) : clock(clock), tasks(clock) {}
    ~FrameLoop();

    // A component that becomes visible gets its start, then its steps, until it's hidden.
    void Join(Component& component);
    void Leave(Component& component);

    void RunStarts();
    void RunFixedSteps();
    void RunSteps();
    void RunLateSteps();
    void RunEndOfFrame();
    void RunDestroys();
    void RunQuit();

    void DestroyLater(SceneObject& object);
    // Destroyed objects and closed scenes keep their memory until the frame ends: a hook of theirs may be
    // running, or someone further up may walk over them.
    void Retire(SceneObject& dead);
    void Retire(std::unique_ptr<Scene> closed);
    void FreeDead();

    const FrameClock& clock;
    TaskList tasks;
    // Seconds that the scaled clock may pass over in one frame. In real time there's a limit: what appears in
    // a frame that takes long has to be seen before its time is over.
    double longest_delta = std::numeric_limits<double>::infinity();
    MemberList<Component, &Component::quit_place_> quits;  // created, with an OnQuit
    // The components that changes under way concern, listed before the first hook runs. Hooks cause changes
    // of their own, which use the end of the same list.
    std::vector<Component*> changed;

  private:
    template <void (Component::*hook)(), class List>
    void StepAll(List& list, std::string_view name);

    MemberList<Component, &Component::start_place_> starts_;
    MemberList<Component, &Component::fixed_step_place_> fixed_steps_;
    MemberList<Component, &Component::step_place_> steps_;
    MemberList<Component, &Component::late_step_place_> late_steps_;
    std::vector<Ref<SceneObject>> doomed_;
    std::vector<Ref<SceneObject>> doomed_now_;
    std::vector<std::unique_ptr<SceneObject>> dead_;
    std::vector<std::unique_ptr<Scene>> closed_;
};

}  // namespace engine
