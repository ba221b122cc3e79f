#pragma once

#include <concepts>
#include <utility>

#include "engine/core/type_name.h"
#include "engine/scene/runtime.h"

namespace engine {

// The one T of the present runtime, for what works behind the scenes. Made on first use, on an object of its
// own that no scene change touches; ends with the runtime.
template <std::derived_from<Component> T>
T& KeptComponent() {
    static Ref<T> latest;
    Scene& home = Runtime::Current().KeptScene();
    if (latest && &latest->Object().Home() == &home) return *latest;
    for (SceneObject* object : home.Roots()) {
        if (T* present = object->Get<T>()) return *(latest = present);
    }
    SceneObject& object = SceneObject::Make(ShortTypeName(typeid(T)));
    object.KeepAcrossScenes();
    return *(latest = &object.Add<T>());
}

}  // namespace engine
