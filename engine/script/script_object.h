#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/scene/scene_object.h"
#include "engine/script/script_value.h"

// Scene objects, components and other things of the host in the hands of scripts, which hold them weakly:
// using a destroyed one is an error of theirs. Methods are what is offered under the name of the class:
//
//     constexpr ScriptOffer offers[] = {{"Text", "SetValue", Bound<&Text::SetValue>}};
//     title:SetValue("...")     -- in a script
namespace engine {

// What is told apart by a tag alone: a Referable has no type of its own.
struct ObjectFamily {
    std::string (*name)(const Referable& object);  // of its class
    std::string_view base;                         // whose methods all of them have
};
// For a class of your own: template <> inline constexpr ObjectFamily family_of<Store>{...}.
template <class T>
extern const ObjectFamily family_of;
template <>
inline constexpr ObjectFamily family_of<SceneObject>{
    [](const Referable&) { return std::string("SceneObject"); }, "SceneObject"};
template <>
inline constexpr ObjectFamily family_of<Component>{
    [](const Referable& object) { return static_cast<const Component&>(object).Type().name; }, "Component"};

namespace script {

// Null is nil.
void PushObject(lua_State* state, const ObjectFamily& family, Referable* object);
// Throws for what is none, or destroyed.
Referable& ReadObject(lua_State* state, int place, const ObjectFamily& family);
[[noreturn]] void ThrowOther(const std::type_info& wanted, const Component& given);

}  // namespace script

template <class T>
requires(std::derived_from<T, Referable> && !std::derived_from<T, Component>) struct Passed<T> {
    static void Push(lua_State* state, T& object) { script::PushObject(state, family_of<T>, &object); }
    static T& Read(lua_State* state, int place) {
        return static_cast<T&>(script::ReadObject(state, place, family_of<T>));
    }
};

template <std::derived_from<Component> T>
struct Passed<T> {
    static void Push(lua_State* state, T& object) {
        script::PushObject(state, family_of<Component>, &object);
    }
    static T& Read(lua_State* state, int place) {
        auto& component = static_cast<Component&>(script::ReadObject(state, place, family_of<Component>));
        if constexpr (std::same_as<T, Component>) {
            return component;
        } else {
            if (T* found = dynamic_cast<T*>(&component)) return *found;
            script::ThrowOther(typeid(T), component);
        }
    }
};

// One that may be absent.
template <std::derived_from<Referable> T>
struct Passed<T*> {
    static void Push(lua_State* state, T* object) {
        object ? Passed<T>::Push(state, *object) : script::Push(state, nullptr);
    }
    static T* Read(lua_State* state, int place) {
        return script::IsNil(state, place) ? nullptr : &Passed<T>::Read(state, place);
    }
};

}  // namespace engine
