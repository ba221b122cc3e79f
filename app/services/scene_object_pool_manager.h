#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "base/singleton_component.h"
#include "engine/core/callback.h"

namespace game {

// Recycles objects that come and go quickly: effects, bullets, bars, numbers. Each kind has a pool, by the
// address of its template. Positions are those in the world. Main thread only.
class SceneObjectPoolManager : public tolvi::SingletonComponent<SceneObjectPoolManager> {
  public:
    using Gob = engine::SceneObject;
    using CallBack = engine::Callback<void(Gob* gob)>;

    // Of a template that is built into the program. An idle object without a new parent stays below its last.
    Gob& GetGobFromPool(const std::string& id, engine::Vec3 position, Gob* parent = nullptr);
    Gob& GetGobFromPoolAndPlayEffect(const std::string& id, engine::Vec3 position, Gob* parent = nullptr,
                                     const engine::Callback<void(Gob& gob)>& befor_init = {});

    // Of any template. At once when it is there; else when it has come, in the order of the requests. Null
    // when there is no such template.
    void GetGobFromPool(const std::string& id, CallBack call_back, engine::Vec3 position = {},
                        Gob* parent = nullptr);
    void GobFromPoolAndPlayEffect(const std::string& id, CallBack call_back, engine::Vec3 position = {},
                                  Gob* parent = nullptr);
    // Has one ready before it is needed.
    void PreloadFromPoolEffect(const std::string& id, engine::Callback<void()> call_back = {},
                               Gob* parent = nullptr);

    // Gives an object back.
    void RemoveGobIntoPool(engine::Ref<Gob> gob, const std::string& id);
    // Forgets all templates and idle objects. What is in use ends when it is given back.
    void Clear();

  private:
    struct LockPool {
        CallBack call_back;
        engine::Vec3 position;
        engine::Ref<Gob> parent;
    };
    struct SceneObjectPool {
        engine::Ref<Gob> prefab;
        std::deque<engine::Ref<Gob>> idle{};
        std::vector<LockPool> waiting{};  // for the template
    };

    void TakeTemplate(const std::string& id, Gob* prefab);
    Gob& Take(SceneObjectPool& pool, engine::Vec3 position, Gob* parent);

    std::map<std::string, SceneObjectPool> pools_;
};

}  // namespace game
