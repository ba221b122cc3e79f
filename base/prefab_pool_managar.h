#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "base/singleton_component.h"

namespace tolvi {

// Hands out copies of templates and takes them back to hand them out again. Templates are told apart by name.
// Everything goes with the scene. Main thread only.
class PrefabPoolManagar : public SingletonComponent<PrefabPoolManagar> {
  public:
    enum class Idle { Keep, DestroySoon };
    static constexpr int no_limit = 0;

    // A visible copy; below a parent it stands at the parent's place.
    engine::SceneObject& CreatePrefab(engine::SceneObject& prefab, engine::SceneObject* parent = nullptr);
    // The copy's component, or null.
    template <class T>
    T* CreatePrefab(engine::SceneObject& prefab, engine::SceneObject* parent = nullptr) {
        return CreatePrefab(prefab, parent).template Get<T>();
    }
    // Takes it back; what was never handed out stays as it is.
    void DestroyPrefab(engine::Ref<engine::SceneObject> item);
    void DelayDestroyPrefab(engine::Ref<engine::SceneObject> item, float time);

    // At the limit the copy that has been out for longest is taken back for the next one.
    void SetPool(engine::SceneObject& prefab, int limit = no_limit, Idle idle = Idle::Keep);
    // Takes everything back.
    void DestroyAll();
    // Destroys everything, this too.
    void Clear() { Object().Destroy(); }

  protected:
    void DoKeepAcrossScenes() override {}

  private:
    using Copy = engine::Ref<engine::SceneObject>;
    struct Pool {
        Copy prefab;
        int limit = no_limit;
        Idle idle_rule = Idle::Keep;
        std::deque<Copy> used{};  // the one that has been out for longest first
        std::deque<Copy> idle{};
    };

    Pool& PoolOf(engine::SceneObject& prefab);
    Copy TakeIdle(Pool& pool);
    void TakeBack(Pool& pool, Copy item);

    std::map<std::string, Pool> pools_;
};

}  // namespace tolvi
