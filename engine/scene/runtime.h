#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "engine/scene/component.h"
#include "engine/scene/operation.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace engine {

// The parts of a frame, in order. Those that other layers fill (input, layout, drawing...) plug in with
// Runtime::Plug; the rest belongs to the runtime.
enum class Phase {
    Input,       // a snapshot of keys and pointer that holds for the whole frame
    FixedSteps,  // 0..n, each with its own time
    Pointer,     // clicks and drags reach their handlers
    Start,       // OnStart of what has appeared
    Steps,
    Routines,   // routines and delayed calls that are due
    Animation,  // tweens, clips and controllers
    Entities,
    LateSteps,
    StartAgain,  // OnStart of what the steps made appear
    Layout,
    EndOfFrame,   // end-of-frame routines
    LayoutAgain,  // only where those changed something
    Draw,
    Destroys,
};

// Frame time for everyone. Seconds.
struct FrameClock {
    double delta = 0;       // since the last frame, scaled; inside a fixed step the length of that step
    double real_delta = 0;  // unscaled
    double total = 0;       // scaled, since the start
    double real_total = 0;
    double scale = 1;
    double fixed_step = 0.02;
    int most_fixed_steps = 10;  // in one frame; time beyond is dropped
    int64_t frame = 0;
};

// One running engine: its scenes, its time and its frame loop. The process has one; a test makes its own.
class Runtime {
  public:
    Runtime();
    // Quits if nobody did, then destroys everything.
    ~Runtime();
    Runtime(const Runtime&) = delete;

    // The latest one that lives. Throws when there is none.
    static Runtime& Current();
    static bool Exists();

    const FrameClock& Clock() const { return clock_; }
    void SetTimeScale(double scale) { clock_.scale = scale; }

    // One whole frame, this many seconds after the last one.
    void Frame(double seconds = 1.0 / 60);
    // Frames in real time until done() answers true or someone quits. Without a display.
    void Run(const std::function<bool()>& done, int frames_per_second = 60);

    // Asks for the end: OnQuit of every component runs after this frame, once, before anything is destroyed.
    void Quit() { quit_asked_ = true; }
    bool QuitAsked() const { return quit_asked_; }

    // Called in each frame, in the order of plugging in.
    void Plug(Phase phase, Callback<void()> system);
    void Unplug(Phase phase, const Callback<void()>& system);

    // ---- scenes
    using SceneBuilder = std::function<void(Scene&)>;
    enum class Load { Add, Replace };

    // What fills the scene of this name. "" answers for names without a builder of their own.
    void DefineScene(std::string name, SceneBuilder builder);
    // Loads in a later frame; hooks have run when the operation completes. The new scene becomes active.
    std::shared_ptr<Operation> LoadScene(std::string name, Load how = Load::Add);
    // Destroys all objects of the scene, with their hooks, in a later frame.
    std::shared_ptr<Operation> UnloadScene(std::string name);
    Scene* FindScene(std::string_view name) const;
    // Where new objects without a parent go.
    Scene& ActiveScene() const { return *active_scene_; }
    void SetActiveScene(Scene& scene) { active_scene_ = &scene; }
    // The scene that is never unloaded.
    Scene& KeptScene() const { return *kept_scene_; }

  private:
    friend class Component;
    friend class SceneObject;

    struct Loop;  // what is due when: steps, starts, routines, calls, destroys

    FrameClock clock_;
    bool quit_asked_ = false;
    std::vector<std::unique_ptr<Scene>> scenes_;
    Scene* active_scene_ = nullptr;
    Scene* kept_scene_ = nullptr;
    std::unique_ptr<Loop> loop_;
};

}  // namespace engine
