#pragma once

#include "base/utils.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace tolvi {

// A component that belongs to no scene. The first use makes its object, which survives scene loads; when that
// is destroyed, the next use makes another. The latest one that was created counts. Main thread only.
template <class T>
class SingletonComponent : public engine::Component {
  public:
    static T& Instance() {
        if (!instance_) engine::SceneObject::Make("SMB" + Utils::GuidTo16String()).template Add<T>();
        return *instance_;
    }

    void OnCreate() override {
        instance_ = static_cast<T*>(this);
        DoKeepAcrossScenes();
    }

  protected:
    virtual void DoKeepAcrossScenes() { Object().KeepAcrossScenes(); }

  private:
    static inline engine::Ref<T> instance_;
};

// A component that stands in some scenes. Instance() is null while none of them is loaded. Main thread only.
// The base may be another kind of component, such as a view.
template <class T, class Base = engine::Component>
class SingletonOnHierarchy : public Base {
  public:
    static T* Instance() { return instance_.Get(); }

    void OnCreate() override {
        Base::OnCreate();
        instance_ = static_cast<T*>(this);
    }

  private:
    static inline engine::Ref<T> instance_;
};

}  // namespace tolvi
