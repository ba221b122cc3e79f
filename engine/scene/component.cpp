/*
 * Runs the life of a component as its object and its own switch change. `FollowObject` compares
 * whether it's visible now with what was last told, joins or leaves the frame loop and calls the
 * hooks, so a change of visibility has to end there. Routines and delayed calls are both
 * coroutines that the loop runs as tasks for the component, told apart by their kind. Exceptions
 * from hooks, copies and delayed calls are logged and go no further.
 */
#include "engine/scene/component.h"

#include <algorithm>
#include <bit>
#include <set>
#include <utility>

#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/type_name.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Made on first use and never freed, so its address can stand for the type. Numbers count up from
// 0, which lets ComponentTypes use them as indices.
const ComponentType& ComponentType::Of(ComponentFacts& facts) {
    static size_t next_number = 0;
    if (!facts.known) facts.known = new ComponentType{facts, ShortTypeName(facts.type), next_number++};
    return *facts.known;
}

void ComponentTypes::Add(const ComponentType& type) {
    if (!contained_) contained_ = new std::vector<bool>;
    // Type 5 needs six entries; the new ones are false.
    if (contained_->size() <= type.number) contained_->resize(type.number + 1);
    (*contained_)[type.number] = true;
}

Component::~Component() = default;

void Component::ThrowUnattached() const {
    Throw(ErrorKind::InvalidOperation, Concat(TypeName(typeid(*this)), " belongs to no object yet"));
}

FrameLoop& Component::OwnLoop() const {
    return Object().scene_->loop_;
}

// NoteChange comes only with a real change, and FollowObject only once there's an object, which it
// needs.
void Component::SetEnabled(bool enabled) {
    if (std::exchange(enabled_, enabled) != enabled && object_) object_->NoteChange();
    if (object_) FollowObject();
}

bool Component::Visible() const {
    return enabled_ && object_ && object_->Visible();
}

// OnCreate comes once, when the object is first visible, even if the component is switched off;
// OnShow waits for both. Each flag is set before its hook runs, so a hook that changes visibility
// and gets back in here finds the new state and doesn't run twice.
void Component::FollowObject() {
    if (object_->Visible() && !created_) {
        created_ = true;
        if (type_->hooks & ComponentType::Quit) OwnLoop().quits.Add(*this);
        CallHook(ComponentType::Create);
    }
    const bool shown = Visible();
    // Calls made with CallLater or CallEvery aren't stopped by hiding.
    if (!shown) StopRoutines();
    if (shown == shown_) return;
    shown_ = shown;
    if (shown) {
        OwnLoop().Join(*this);
        CallHook(ComponentType::Show);
    } else {
        OwnLoop().Leave(*this);
        CallHook(ComponentType::Hide);
    }
}

void Component::RunDestroyHook() {
    FollowObject();  // where its OnHide is still due, since another OnHide has destroyed the object
    // What was never visible had no OnCreate and gets no OnDestroy.
    if (!created_) return;
    created_ = false;
    OwnLoop().quits.Remove(*this);
    CallHook(ComponentType::Destroy);
}

void Component::Bury() {
    StopTasks([](const Task&) { return true; });
    EndLife();
}

std::unique_ptr<Component> Component::MakeCopy() const {
    if (!type_->copy) {
        // One warning for each type, however many copies are asked for.
        static std::set<const ComponentType*> told;
        if (told.insert(type_).second)
            LogWarning("copies of objects come without ", type_->name, ", which cannot be copied");
        return nullptr;
    }
    try {
        std::unique_ptr<Component> copy(type_->copy(*this));
        copy->type_ = type_;
        return copy;
    } catch (...) {
        LogFailure("copy");
        return nullptr;
    }
}

void Component::CallHook(uint32_t hook) noexcept {
    // In the order of ComponentType::Hook.
    static constexpr struct {
        void (Component::*method)();
        std::string_view name;
    } rows[] = {
        {&Component::OnCreate, "OnCreate"}, {&Component::OnShow, "OnShow"},
        {&Component::OnStart, "OnStart"},   {&Component::OnFixedStep, "OnFixedStep"},
        {&Component::OnStep, "OnStep"},     {&Component::OnLateStep, "OnLateStep"},
        {&Component::OnHide, "OnHide"},     {&Component::OnDestroy, "OnDestroy"},
        {&Component::OnQuit, "OnQuit"},
    };
    if (!(type_->hooks & hook)) return;
    // `hook` has to be a single bit; its position is the row, so a bit value of 4 gives row 2,
    // OnStart.
    const auto& row = rows[std::countr_zero(hook)];
    try {
        (this->*row.method)();
    } catch (...) {
        LogFailure(row.name);
    }
}

void Component::LogFailure(std::string_view what) const noexcept {
    LogCaught(Concat(type_->name, '.', what, " at ", object_->Path()));
}

// ---- later

int64_t Component::StartRoutine(Routine routine) {
    if (!Visible()) {
        LogWarning("no routine starts on a hidden component: ", type_->name, " at ", Object().Path());
        return 0;
    }
    return OwnLoop().tasks.Start(*this, Task::Kind::Routine, std::move(routine));
}

void Component::StopRoutine(int64_t number) {
    StopTasks([&](const Task& task) { return task.number == number; });
}

void Component::StopRoutines() {
    StopTasks([](const Task& task) { return task.kind == Task::Kind::Routine; });
}

void Component::StopTasks(const std::function<bool(const Task&)>& matches) {
    if (!tasks_.empty()) OwnLoop().tasks.Stop(*this, matches);
}

void Component::CallSafely(const Callback<void()>& call) const {
    try {
        call();
    } catch (...) {
        LogFailure("delayed call");
    }
}

// The callback is taken by value, since the coroutine outlives the call that started it.
Routine Component::CallOnce(double seconds, Callback<void()> call) {
    co_await Seconds(seconds);
    CallSafely(call);
}

Routine Component::CallAgain(double first_seconds, double period_seconds, Callback<void()> call) {
    const FrameClock& clock = OwnLoop().clock;
    // Each time is reckoned from the one before, not from when the call really ran, so delays
    // don't add up. Started at 10 with 1 and 2, the calls are due at 11, 13 and 15; after waking
    // at 11.3 it waits 1.7.
    for (double next = clock.total + first_seconds;; next += period_seconds) {
        co_await Seconds(next - clock.total);
        CallSafely(call);
    }
}

void Component::CallLater(float seconds, Callback<void()> call) {
    // The callback is passed twice: the coroutine runs it, the task keeps it for CancelCall to
    // compare.
    OwnLoop().tasks.Start(*this, Task::Kind::Call, CallOnce(seconds, call), call);
}

void Component::CallEvery(float first_seconds, float period_seconds, Callback<void()> call) {
    Routine calls = CallAgain(first_seconds, period_seconds, call);
    OwnLoop().tasks.Start(*this, Task::Kind::RepeatedCall, std::move(calls), call);
}

void Component::CancelCall(const Callback<void()>& call) {
    StopTasks([&](const Task& task) { return task.kind != Task::Kind::Routine && task.call == call; });
}

void Component::CancelCalls() {
    StopTasks([](const Task& task) { return task.kind != Task::Kind::Routine; });
}

bool Component::IsCallPending(const Callback<void()>& call) const {
    return std::any_of(tasks_.begin(), tasks_.end(), [&](const Task* task) {
        // One that runs for the only time isn't pending any more, so that it can test and call itself again.
        const bool pending = task->kind == Task::Kind::RepeatedCall || !task->running;
        return task->kind != Task::Kind::Routine && pending && task->call == call;
    });
}

}  // namespace engine
