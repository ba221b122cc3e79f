#include "app/scripts/script_component.h"

#include <algorithm>
#include <lua5.4/lua.hpp>
#include <utility>

#include "engine/core/text.h"
#include "engine/script/script_object.h"
#include "engine/templates/fields.h"
#include "ui/scripts/script_widgets.h"

namespace game {

using engine::Component;
using engine::Passed;
using engine::Sandbox;
using engine::SceneObject;

void ScriptComponent::Attach(lua_State* state, Reference object, Reference script_class) {
    object_ = std::move(object);
    class_ = std::move(script_class);
    constexpr const char* names[steps] = {"OnCreate", "OnStart", "OnStep", "OnPress", "OnDestroy"};
    object_->Push(state);
    for (size_t step = 0; step < steps; ++step) {
        if (lua_getfield(state, -1, names[step]) == LUA_TFUNCTION)
            methods_[step] = Sandbox::Of(state).Keep(state, -1);
        lua_pop(state, 1);
    }
    lua_pop(state, 1);
    OnCreate();
}

// The engine calls this first while there's no object yet.
void ScriptComponent::OnCreate() {
    if (object_ && !std::exchange(has_begun_, true)) Call(Step::Create);
}

bool ScriptComponent::Wants(engine::PointerStep step) const {
    return step == engine::PointerStep::Press && methods_[static_cast<size_t>(Step::Press)];
}

void ScriptComponent::Call(Step step) {
    const Reference method = methods_[static_cast<size_t>(step)];
    if (method && !method->Call(object_)) methods_ = {};
}

namespace {

// What is on the stack there: the name of a widget's class.
const engine::WidgetClass* WidgetAt(lua_State* state, int place) {
    if (lua_type(state, place) != LUA_TSTRING) return nullptr;
    const engine::WidgetClass* const widget = ScriptWidgets::Find(engine::script::ReadText(state, place));
    if (!widget) engine::Throw(engine::ErrorKind::KeyNotFound, "scripts have no such widget");
    return widget;
}

int AddComponent(lua_State* state) {
    constexpr size_t most = 100;
    auto& object = Passed<SceneObject>::Read(state, 1);
    if (object.Components().size() >= most)
        engine::Throw(engine::ErrorKind::Overflow, "this object has too many components");
    if (const engine::WidgetClass* const widget = WidgetAt(state, 2)) {
        Passed<Component*>::Push(state, widget->add(object));
        return 1;
    }
    luaL_checktype(state, 2, LUA_TTABLE);
    // Without Construct: its fields are those of the class.
    lua_newtable(state);
    lua_pushvalue(state, 2);
    lua_setmetatable(state, -2);
    auto& component = object.Add<ScriptComponent>();
    Passed<Component>::Push(state, component);
    lua_setfield(state, -2, "component");
    Sandbox& sandbox = Sandbox::Of(state);
    component.Attach(state, sandbox.Keep(state, -1), sandbox.Keep(state, 2));
    return 1;
}

int GetComponent(lua_State* state) {
    const auto& object = Passed<SceneObject>::Read(state, 1);
    const engine::WidgetClass* const widget = WidgetAt(state, 2);
    const ScriptComponent::Reference wanted = widget ? nullptr : Sandbox::Of(state).Keep(state, 2);
    for (const auto& component : object.Components()) {
        const Component& one = *component;
        if (widget && typeid(one) == *widget->type) {
            Passed<Component>::Push(state, *component);
            return 1;
        }
        const auto* const scripted = dynamic_cast<const ScriptComponent*>(component.get());
        if (wanted && scripted && scripted->Class() == wanted) {
            scripted->Held()->Push(state);
            return 1;
        }
    }
    lua_pushnil(state);
    return 1;
}

template <int (*work)(lua_State* state)>
int Guarded(lua_State* state) {
    return Sandbox::CallNative(state, work);
}
constexpr engine::ScriptOffer component_rows[] = {{"SceneObject", "AddComponent", Guarded<&AddComponent>},
                                                  {"SceneObject", "GetComponent", Guarded<&GetComponent>}};

}  // namespace

const std::span<const engine::ScriptOffer> component_offers = component_rows;

}  // namespace game
