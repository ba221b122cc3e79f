#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/callback.h"
#include "engine/scene/component.h"
#include "engine/scene/operation.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace engine {

class FrameLoop;
class World;

// The parts of a frame, in order. Those that other layers fill (input, layout, drawing...) plug in with
// Runtime::Plug; the rest belongs to the runtime, and what is plugged in there runs behind its own part.
enum class Phase {
    Input,       // a snapshot of keys and pointer for the whole frame; then MainThread::Pump, which also
                 // loads and unloads scenes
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
    EndOfFrame,   // end-of-frame routines; what has appeared since has started before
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
    // 0 stands still; below 0 counts as 0.
    void SetTimeScale(double scale) { clock_.scale = std::max(0.0, scale); }

    // One whole frame, this many seconds after the last one. Not from inside a hook.
    void Frame(double seconds = 1.0 / 60);
    // Frames in real time, at most so many a second, until done() answers true or someone quits.
    void Run(const std::function<bool()>& done, int frames_per_second = 60);
    // For players who want to save power: Run makes no more than this, whatever it was asked for.
    void LimitFrameRate(int frames_per_second) { most_frames_per_second_ = std::max(1, frames_per_second); }
    // While the player waits for what each frame brings nearer, that limit would only make him wait longer.
    void Hurry(bool hurries) { hurries_ = hurries; }

    // Asks for the end: OnQuit of every component runs after this frame, once, before anything is destroyed.
    void Quit() { quit_asked_ = true; }
    bool QuitAsked() const { return quit_asked_; }

    // Called in each frame (in FixedSteps in each fixed step), in the order of plugging in, in the world of
    // the caller.
    void Plug(Phase phase, Callback<void()> system);
    void Unplug(Phase phase, const Callback<void()>& system);

    // ---- scenes
    using SceneBuilder = std::function<void(Scene&)>;
    enum class Load { Add, Replace };

    // What fills the scene of this name. One that ends with "/" answers for all below it, and "" for names
    // without a builder of their own. Its objects appear when the builder has returned, so that it can set
    // fields and references in any order.
    void DefineScene(std::string name, SceneBuilder builder);
    // Loads in a later frame; hooks have run when the operation completes. The new scene becomes active.
    // Replace first unloads all others, but only when there is a builder for the new one.
    std::shared_ptr<Operation> LoadScene(std::string name, Load how = Load::Add);
    // Destroys all objects of the scene, with their hooks, in a later frame.
    std::shared_ptr<Operation> UnloadScene(std::string name);
    Scene* FindScene(std::string_view name) const;
    // Where new objects without a parent go: the latest one loaded, else the kept one.
    Scene& ActiveScene() const { return *active_scene_; }
    // The scene that is never unloaded.
    Scene& KeptScene() const { return *kept_scene_; }

  private:
    struct System {
        Callback<void()> call;
        std::shared_ptr<World> world;
    };

    void Advance(double seconds);
    void RunFixedSteps();
    void RunPlugged(Phase phase);
    void RunQuit();

    void Build(const std::string& name, Load how, Operation& operation);
    Scene& AddScene(std::string name);
    void Close(Scene& scene);

    FrameClock clock_;
    double fixed_time_left_ = 0;
    int most_frames_per_second_ = std::numeric_limits<int>::max();
    bool hurries_ = false;
    bool in_frame_ = false;
    bool quit_asked_ = false;
    bool quit_done_ = false;
    std::array<std::vector<System>, static_cast<size_t>(Phase::Destroys) + 1> systems_;
    std::map<std::string, SceneBuilder, std::less<>> builders_;
    std::unique_ptr<FrameLoop> loop_;
    std::vector<std::unique_ptr<Scene>> scenes_;  // the kept one first
    Scene* active_scene_ = nullptr;
    Scene* kept_scene_ = nullptr;
};

}  // namespace engine
