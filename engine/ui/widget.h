#pragma once

#include <concepts>
#include <string>
#include <utility>

#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"

namespace engine {

// Belongs to no object. A new one each time, so that nobody reads what another has set.
Component& AbsentWidget(const ComponentType& type);

// A field of a screen that names one of its widgets. Not every layout has all of them: calls on an absent or
// destroyed one do nothing, and it answers like a newly made one. Only Object() throws there; to show or hide
// it, ask the field itself. Fields of a template's components follow it to its copy: map.Follow(field) in
// OnCopied.
template <class T>
class Widget : public Ref<T> {
  public:
    using Ref<T>::Ref;
    Widget() = default;
    Widget(const Ref<T>& widget) : Ref<T>(widget) {}

    // With all that is in it, if that is made when it's needed.
    T* Get() const {
        T* present = Ref<T>::Get();
        if constexpr (std::derived_from<T, Component>) {
            if constexpr (T::has_fields) {
                if (present && present->Attached()) present->Object().Fill();
            }
        }
        return present;
    }
    T& operator*() const {
        Get();
        return Ref<T>::operator*();
    }

    // What it may need to know of T it asks here, so that a field can be declared before its class.
    T* operator->() const {
        if constexpr (std::derived_from<T, Component> && std::default_initializable<T>) {
            T* present = this->Get();
            return present ? present : static_cast<T*>(&AbsentWidget(ComponentType::Of<T>()));
        } else {
            return Ref<T>::operator->();
        }
    }

    // Shows or hides its object.
    void SetActive(bool active) const {
        if (SceneObject* object = Holder()) object->SetActive(active);
    }
    bool Active() const {
        const SceneObject* object = Holder();
        return object && object->Active();
    }

  private:
    SceneObject* Holder() const {
        T* present = Ref<T>::Get();
        if constexpr (std::same_as<T, SceneObject>) {
            return present;
        } else {
            return present ? &present->Object() : nullptr;
        }
    }
};

// A new object below a parent, laid out, with a widget on it.
// AddWidget<Text>(panel, "title", layout, "邮件");
template <std::derived_from<Component> T, class... Args>
T& AddWidget(SceneObject& parent, std::string name, const AreaLayout& layout, Args&&... args) {
    SceneObject& object = SceneObject::Make(std::move(name), parent);
    object.Add<Area>(layout);
    return object.Add<T>(std::forward<Args>(args)...);
}

}  // namespace engine
