/*
 * Runs an application frame by frame and looks after its scenes. Frame advances the clock, then
 * runs posted calls, steps, routines, layout, drawing and destruction in a fixed order, with
 * plugged systems called at each phase between them. Loading and unloading only post their work,
 * which the pump of a later frame carries out and reports through the Operation. The kept scene is
 * made first and stays at the front of scenes_; several methods count on that place. New scenes go
 * to the back and become the active one.
 */
#include "engine/scene/runtime.h"

#include <algorithm>
#include <chrono>
#include <thread>
#include <utility>

#include "engine/core/deferred_free.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/core/world.h"
#include "engine/scene/frame_loop.h"

namespace engine {

namespace {

std::vector<Runtime*> runtimes;  // that live, the latest one last

}  // namespace

Runtime::Runtime() : loop_(std::make_unique<FrameLoop>(clock_)) {
    MainThread::Claim();
    runtimes.push_back(this);
    kept_scene_ = &AddScene("kept");
    kept_scene_->SetShown(true);
}

Runtime::~Runtime() {
    // Quit hooks need everything still standing, so they come before the first Close. Scenes then
    // close from the back, the kept one last, and the runtime stays listed until the end, so that
    // hooks can still call Current.
    RunQuit();
    while (!scenes_.empty()) Close(*scenes_.back());
    loop_->FreeDead();
    MainThread::Clear();
    std::erase(runtimes, this);
}

Runtime& Runtime::Current() {
    if (runtimes.empty()) Throw(ErrorKind::InvalidOperation, "no runtime lives");
    return *runtimes.back();
}

bool Runtime::Exists() {
    return !runtimes.empty();
}

// ---- frames

void Runtime::Frame(double seconds) {
    // A list of changes that isn't empty means that hooks are being run right now, even outside a
    // frame.
    if (in_frame_ || !loop_->changed.empty()) {
        Throw(ErrorKind::InvalidOperation, "a frame cannot run inside a hook or another frame");
    }
    in_frame_ = true;
    Advance(seconds);
    RunPlugged(Phase::Input);
    MainThread::Pump();
    // These come before the starts, so what the pump has just shown gets its first fixed step in
    // the next frame at the earliest.
    RunFixedSteps();
    RunPlugged(Phase::Pointer);
    loop_->RunStarts();
    RunPlugged(Phase::Start);
    loop_->RunSteps();
    RunPlugged(Phase::Steps);
    loop_->tasks.RunDue();
    RunPlugged(Phase::Routines);
    RunPlugged(Phase::Animation);
    RunPlugged(Phase::Entities);
    loop_->RunLateSteps();
    RunPlugged(Phase::LateSteps);
    // What steps, routines or animation have shown starts here, before layout sees it.
    loop_->RunStarts();
    RunPlugged(Phase::StartAgain);
    RunPlugged(Phase::Layout);
    loop_->RunEndOfFrame();
    RunPlugged(Phase::EndOfFrame);
    RunPlugged(Phase::LayoutAgain);
    RunPlugged(Phase::Draw);
    loop_->RunDestroys();
    RunPlugged(Phase::Destroys);
    if (quit_asked_) RunQuit();
    loop_->FreeDead();
    DeferredFree::Rest();
    in_frame_ = false;
}

void Runtime::Advance(double seconds) {
    clock_.real_delta = std::max(0.0, seconds);
    // The limit applies before the scale: 2 s with a limit of 0.5 s and a scale of 0.5 move the
    // scaled clock by 0.25 s, the real one by 2 s.
    clock_.delta = std::min(clock_.real_delta, loop_->longest_delta) * clock_.scale;
    clock_.real_total += clock_.real_delta;
    clock_.total += clock_.delta;
    ++clock_.frame;
}

void Runtime::RunFixedSteps() {
    // Fixed steps find their own length in delta; the frame's delta is put back below. What is
    // left over counts for the next frame: 0.05 s with steps of 0.02 s make two steps and leave
    // 0.01 s.
    const double frame_delta = std::exchange(clock_.delta, clock_.fixed_step);
    fixed_time_left_ += frame_delta;
    // A hair of tolerance, so that 0.1 s are five steps of 0.02 s.
    const double enough = clock_.fixed_step * (1 - 1e-9);
    for (int step = 0; fixed_time_left_ >= enough; ++step) {
        if (step == clock_.most_fixed_steps) {
            // Time beyond the limit is dropped, or one slow frame would burden the next ones with
            // its backlog.
            fixed_time_left_ = 0;
            break;
        }
        fixed_time_left_ -= clock_.fixed_step;
        loop_->RunFixedSteps();
        RunPlugged(Phase::FixedSteps);
    }
    clock_.delta = frame_delta;
}

void Runtime::RunPlugged(Phase phase) {
    std::vector<System>& systems = systems_[static_cast<size_t>(phase)];
    std::erase_if(systems, [](const System& system) { return !system.call.Alive(); });
    // The size is read anew each time, so a system plugged into this phase by another one still
    // runs in the same pass.
    for (size_t i = 0; i < systems.size(); ++i) {
        // A copy, since it may plug in others or unplug itself.
        const System system = systems[i];
        if (!system.call) continue;
        const WorldScope scope(system.world);
        Guard("plugged system", system.call);
    }
}

void Runtime::Plug(Phase phase, Callback<void()> system) {
    systems_[static_cast<size_t>(phase)].push_back({std::move(system), World::Share()});
}

void Runtime::Unplug(Phase phase, const Callback<void()>& system) {
    // Only emptied: its phase may be running.
    for (System& plugged : systems_[static_cast<size_t>(phase)]) {
        if (plugged.call == system) plugged.call = nullptr;
    }
}

void Runtime::Run(const std::function<bool()>& done, int frames_per_second) {
    using Clock = std::chrono::steady_clock;
    const auto length = [&] {
        const int frames =
            hurries_ ? frames_per_second : std::min(frames_per_second, most_frames_per_second_);
        return std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / frames));
    };
    loop_->longest_delta = 1.0 / 3;
    // Set back by one frame, so that the first delta is about a frame long and not zero.
    auto last = Clock::now() - length();
    while (!quit_asked_ && !done()) {
        const auto now = Clock::now();
        Frame(std::chrono::duration<double>(now - last).count());
        last = now;
        std::this_thread::sleep_until(now + length());
    }
    loop_->longest_delta = std::numeric_limits<double>::infinity();
}

void Runtime::RunQuit() {
    quit_asked_ = true;
    // Marked before the hooks run, so they run once, though both Frame and the destructor come
    // here.
    if (std::exchange(quit_done_, true)) return;
    loop_->RunQuit();
}

// ---- scenes

void Runtime::DefineScene(std::string name, SceneBuilder builder) {
    builders_[std::move(name)] = std::move(builder);
}

// Posted, so that scenes come and go in the order of the calls, at a place in the frame where no hook runs.
std::shared_ptr<Operation> Runtime::LoadScene(std::string name, Load how) {
    auto operation = std::make_shared<Operation>();
    // The call holds the operation too, so the caller may drop it.
    MainThread::Post([=, this] { Build(name, how, *operation); });
    return operation;
}

std::shared_ptr<Operation> Runtime::UnloadScene(std::string name) {
    // What is made until then would go with it: new objects belong to the latest scene that stays.
    if (const Scene* leaving = FindScene(name)) {
        const auto place = std::ranges::find(scenes_, leaving, &std::unique_ptr<Scene>::get);
        // Moves the leaving scene right behind the kept one: kept, A, B becomes kept, B, A when B
        // leaves, and A is active. If no other scene is loaded, it stays active until it closes.
        std::rotate(scenes_.begin() + 1, place, place + 1);
        active_scene_ = scenes_.back().get();
    }
    auto operation = std::make_shared<Operation>();
    MainThread::Post([=, this] {
        Scene* scene = FindScene(name);
        // A load with Replace that was posted earlier can have closed it by now.
        if (!scene) return operation->Fail(Concat("no scene ", name, " is loaded"));
        Close(*scene);
        operation->Succeed();
    });
    return operation;
}

void Runtime::Build(const std::string& name, Load how, Operation& operation) {
    auto found = builders_.find(name);
    // A name without a builder of its own falls back to its part up to the first slash: "level/3"
    // is built by "level/".
    if (found == builders_.end())
        found = builders_.find(std::string_view(name).substr(0, name.find('/') + 1));
    if (found == builders_.end()) found = builders_.find("");
    if (found == builders_.end()) {
        std::string problem = Concat("nothing builds a scene ", name, "; there are");
        for (const auto& [known, builder] : builders_) problem += Concat(' ', known);
        return operation.Fail(problem);
    }
    // A copy, since the builder may define its own name anew while it runs.
    const SceneBuilder builder = found->second;

    // Only once a builder is found, so an unknown name leaves the present scenes alone. A builder
    // that fails later doesn't bring them back.
    if (how == Load::Replace) {
        while (scenes_.size() > 1) Close(*scenes_.back());
    }
    Scene& scene = AddScene(name);
    if (!Guard(Concat("scene ", name), [&] { builder(scene); })) {
        Close(scene);
        return operation.Fail(Concat("the builder of scene ", name, " has failed"));
    }
    // Shown only when the builder is through, so that the first hooks find the whole scene in
    // place.
    scene.SetShown(true);
    operation.Succeed();
}

Scene& Runtime::AddScene(std::string name) {
    scenes_.emplace_back(new Scene(std::move(name), *loop_));
    active_scene_ = scenes_.back().get();
    return *active_scene_;
}

void Runtime::Close(Scene& scene) {
    const auto place = std::find_if(scenes_.begin(), scenes_.end(),
                                    [&](const auto& candidate) { return candidate.get() == &scene; });
    // Retired first: the loop now owns the scene, which keeps the reference valid through the
    // hooks below until FreeDead.
    loop_->Retire(std::move(*place));
    scenes_.erase(place);
    // Whatever its hooks make belongs elsewhere already.
    if (active_scene_ == &scene && !scenes_.empty()) active_scene_ = scenes_.back().get();
    // Hidden as a whole before the first root is destroyed. The loop below reads the roots afresh
    // each time, since hooks can change them.
    scene.SetShown(false);
    while (!scene.Roots().empty()) scene.Roots().back()->DestroyNow();
}

Scene* Runtime::FindScene(std::string_view name) const {
    // The latest of that name, and never the kept one.
    for (size_t i = scenes_.size(); i > 1; --i) {
        if (scenes_[i - 1]->Name() == name) return scenes_[i - 1].get();
    }
    return nullptr;
}

}  // namespace engine
