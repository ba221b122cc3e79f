#pragma once

#include <array>
#include <memory>
#include <span>

#include "engine/scene/component.h"
#include "engine/script/sandbox.h"
#include "engine/ui/pointer.h"

namespace engine {
class ScriptReference;
}

namespace game {

// An object of a script's class on an object of the scene: gets the steps that its class has methods for,
// OnCreate, OnStart, OnStep, OnPress and OnDestroy. After one has failed it's left alone.
class ScriptComponent final : public engine::Component, public engine::PointerHandler {
  public:
    using Reference = std::shared_ptr<engine::ScriptReference>;

    // Then OnCreate runs, if it hasn't. Methods are looked up once.
    void Attach(lua_State* state, Reference object, Reference script_class);
    const Reference& Held() const { return object_; }
    const Reference& Class() const { return class_; }

    void OnCreate() override;
    void OnStart() override { Call(Step::Start); }
    void OnStep() override { Call(Step::Step); }
    void OnDestroy() override { Call(Step::Destroy); }

    bool Wants(engine::PointerStep step) const override;
    void OnPointer(const engine::PointerEvent&) override { Call(Step::Press); }

  private:
    enum class Step { Create, Start, Step, Press, Destroy };
    static constexpr size_t steps = 5;
    void Call(Step step);

    Reference object_, class_;
    std::array<Reference, steps> methods_;
    bool has_begun_ = false;
};

// object:AddComponent(Class) and object:GetComponent(Class), for classes of scripts and, by their names,
// widgets.
extern const std::span<const engine::ScriptOffer> component_offers;

}  // namespace game
