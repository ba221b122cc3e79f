#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/ref.h"
#include "engine/scene/member_list.h"
#include "engine/scene/routine.h"

namespace engine {

class CopyMap;
class FrameLoop;
class SceneObject;
struct ComponentType;
struct Task;

// Behaviour of a scene object. The object owns it; everyone else holds a Ref. Main thread only.
//
// Hooks run in the order in which they stand here. One that throws is logged, and life goes on. An override
// calls the base class's hook first, and stays public: the engine calls only hooks that a class overrides.
// When several objects appear at once, parents come before their children; when they go, it's the other way
// round. A hook may do anything to any object, its own included.
class Component : public Referable {
  public:
    Component() = default;
    // A copy starts a life of its own: same data, no object, no routines, no calls.
    // One that holds something that cannot be copied deletes its copy constructor.
    Component(const Component& other) : Referable(other), enabled_(other.enabled_) {}
    Component& operator=(const Component&) = delete;
    virtual ~Component();

    // Once, inside the call that first makes the object visible (or adds this to a visible object).
    virtual void OnCreate() {}
    // Each time this becomes visible, inside the call that does it. What it binds, OnHide releases.
    virtual void OnShow() {}
    // Once, in a later part of the frame: before the first step and before the frame's end-of-frame routines.
    virtual void OnStart() {}
    virtual void OnFixedStep() {}  // at a constant rate
    virtual void OnStep() {}       // once a frame
    virtual void OnLateStep() {}   // once a frame, after steps, routines and animation
    virtual void OnHide() {}       // also before OnDestroy, when this was visible
    virtual void OnDestroy() {}    // once, if OnCreate has run
    virtual void OnQuit() {}       // when the application ends, before anything is torn down

    // After a template was copied: points references into the template at the copies.
    virtual void OnCopied(const CopyMap&) {}

    // Whether it keeps what is below its object in fields of its own, which SceneObject::FillLater may fill.
    static constexpr bool has_fields = false;

    SceneObject& Object() const {
        if (!object_) ThrowUnattached();
        return *object_;
    }
    bool Attached() const { return object_ != nullptr; }
    const ComponentType& Type() const {
        if (!type_) ThrowUnattached();
        return *type_;
    }

    // A disabled component gets no steps; OnShow and OnHide follow.
    void SetEnabled(bool enabled);
    bool Enabled() const { return enabled_; }
    // Enabled, on an object that is active with all its ancestors.
    bool Visible() const;

    // Runs it up to its first wait inside this call. Routines end for good when this is hidden; starting one
    // while hidden does nothing but log a warning. Answers a number for StopRoutine.
    int64_t StartRoutine(Routine routine);
    void StopRoutine(int64_t number);
    void StopRoutines();

    // Calls after a delay in scaled time, never inside this call; those that are due in the same frame run in
    // the order of their times. They survive hiding, not destruction.
    void CallLater(float seconds, Callback<void()> call);
    // At most once a frame; what a long frame has missed is made up for in the next ones.
    void CallEvery(float first_seconds, float period_seconds, Callback<void()> call);
    void CancelCall(const Callback<void()>& call);
    void CancelCalls();
    bool IsCallPending(const Callback<void()>& call) const;

  private:
    friend class FrameLoop;
    friend class SceneObject;
    friend class TaskList;

    [[noreturn]] void ThrowUnattached() const;
    FrameLoop& OwnLoop() const;

    std::unique_ptr<Component> MakeCopy() const;
    // Runs the hooks that are due after this or its object has changed.
    void FollowObject();
    void RunDestroyHook();
    void Bury();
    // Does nothing where the class has no such hook of its own.
    void CallHook(uint32_t hook) noexcept;
    // Inside a catch block: writes "MailUI.OnShow at canvas/mail" and what was caught.
    void LogFailure(std::string_view what) const noexcept;

    void StopTasks(const std::function<bool(const Task&)>& matches);
    void CallSafely(const Callback<void()>& call) const;
    Routine CallOnce(double seconds, Callback<void()> call);
    Routine CallAgain(double first_seconds, double period_seconds, Callback<void()> call);

    SceneObject* object_ = nullptr;
    const ComponentType* type_ = nullptr;
    std::vector<Task*> tasks_;
    ListPlace start_place_ = nowhere;
    ListPlace fixed_step_place_ = nowhere;
    ListPlace step_place_ = nowhere;
    ListPlace late_step_place_ = nowhere;
    ListPlace quit_place_ = nowhere;
    bool enabled_ = true;
    bool created_ = false;  // between OnCreate and OnDestroy
    bool shown_ = false;    // between OnShow and OnHide
    bool started_ = false;
};

// What the compiler knows of a component class.
struct ComponentFacts {
    const std::type_info& type;
    uint32_t hooks;                        // ComponentType::Hook
    Component* (*make)();                  // null: it wants to know something first
    Component* (*copy)(const Component&);  // null: cannot be copied
    const ComponentType* known = nullptr;
};

// What the engine knows of it. Made by itself on first use. Main thread only.
struct ComponentType : ComponentFacts {
    enum Hook : uint32_t {
        Create = 1 << 0,
        Show = 1 << 1,
        Start = 1 << 2,
        FixedStep = 1 << 3,
        Step = 1 << 4,
        LateStep = 1 << 5,
        Hide = 1 << 6,
        Destroy = 1 << 7,
        Quit = 1 << 8,
    };

    std::string name;  // without namespaces
    size_t number;     // from 0 on

    // Widgets that everybody uses have their one instance beside them, which spares the compiler a lot:
    // `extern template` in the header, `template` in the source.
    template <std::derived_from<Component> T>
    static const ComponentType& Of();

  private:
    static const ComponentType& Of(ComponentFacts& facts);
};

// Some classes of components, for as long as the program runs. Main thread only.
class ComponentTypes {
  public:
    bool Contains(const ComponentType& type) const {
        return contained_ && type.number < contained_->size() && (*contained_)[type.number];
    }
    void Add(const ComponentType& type);

  private:
    std::vector<bool>* contained_ = nullptr;  // by their numbers
};

namespace detail {

template <class T>
constexpr uint32_t HooksOf() {
    // &T::OnStep is a pointer to a member of the class that declares it last.
    using Untouched = void (Component::*)();
    constexpr bool reachable = requires {
        &T::OnCreate, &T::OnShow, &T::OnStart, &T::OnFixedStep, &T::OnStep, &T::OnLateStep;
        &T::OnHide, &T::OnDestroy, &T::OnQuit;
    };
    static_assert(reachable, "the override of a hook must be public and have no overloads");
    uint32_t hooks = 0;
    if (!std::is_same_v<decltype(&T::OnCreate), Untouched>) hooks |= ComponentType::Create;
    if (!std::is_same_v<decltype(&T::OnShow), Untouched>) hooks |= ComponentType::Show;
    if (!std::is_same_v<decltype(&T::OnStart), Untouched>) hooks |= ComponentType::Start;
    if (!std::is_same_v<decltype(&T::OnFixedStep), Untouched>) hooks |= ComponentType::FixedStep;
    if (!std::is_same_v<decltype(&T::OnStep), Untouched>) hooks |= ComponentType::Step;
    if (!std::is_same_v<decltype(&T::OnLateStep), Untouched>) hooks |= ComponentType::LateStep;
    if (!std::is_same_v<decltype(&T::OnHide), Untouched>) hooks |= ComponentType::Hide;
    if (!std::is_same_v<decltype(&T::OnDestroy), Untouched>) hooks |= ComponentType::Destroy;
    if (!std::is_same_v<decltype(&T::OnQuit), Untouched>) hooks |= ComponentType::Quit;
    return hooks;
}

template <class T>
constexpr ComponentFacts FactsOf() {
    ComponentFacts facts = {typeid(T), HooksOf<T>(), nullptr, nullptr};
    if constexpr (std::default_initializable<T>) {
        facts.make = []() -> Component* { return new T(); };
    }
    if constexpr (std::is_copy_constructible_v<T>) {
        facts.copy = [](const Component& source) -> Component* {
            return new T(static_cast<const T&>(source));
        };
    }
    return facts;
}

template <class T>
void* CastComponent(Component& component) {
    return dynamic_cast<T*>(&component);
}

}  // namespace detail

template <std::derived_from<Component> T>
const ComponentType& ComponentType::Of() {
    static constinit ComponentFacts facts = detail::FactsOf<T>();
    return Of(facts);
}

}  // namespace engine
