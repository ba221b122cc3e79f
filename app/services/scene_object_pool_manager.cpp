#include "app/services/scene_object_pool_manager.h"

#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "engine/animation/particle_effect.h"
#include "engine/assets/assets.h"

namespace game {

using engine::ParticleEffect;
using engine::Ref;
using engine::SceneObject;

namespace {

void PlayEffects(SceneObject& gob) {
    for (const auto& component : gob.Components()) {
        if (auto* effect = dynamic_cast<ParticleEffect*>(component.get())) effect->Play();
    }
}
void StopEffects(SceneObject& gob) {
    for (const auto& component : gob.Components()) {
        if (auto* effect = dynamic_cast<ParticleEffect*>(component.get())) effect->Stop();
    }
}

}  // namespace

SceneObject& SceneObjectPoolManager::GetGobFromPool(const std::string& id, engine::Vec3 position,
                                                    SceneObject* parent) {
    SceneObjectPool& pool = pools_[id];
    if (!pool.prefab) pool.prefab = engine::Assets::Current().BuiltIn<SceneObject>(id);
    return Take(pool, position, parent);
}

SceneObject& SceneObjectPoolManager::GetGobFromPoolAndPlayEffect(
    const std::string& id, engine::Vec3 position, SceneObject* parent,
    const engine::Callback<void(SceneObject& gob)>& befor_init) {
    SceneObject& gob = GetGobFromPool(id, position, parent);
    if (befor_init) befor_init(gob);
    PlayEffects(gob);
    return gob;
}

void SceneObjectPoolManager::GetGobFromPool(const std::string& id, CallBack call_back, engine::Vec3 position,
                                            SceneObject* parent) {
    SceneObjectPool& pool = pools_[id];
    if (pool.prefab) return call_back(&Take(pool, position, parent));
    pool.waiting.push_back({std::move(call_back), position, parent});
    if (pool.waiting.size() > 1) return;
    AddressablesAssetUtils::LoadResourceAndInstantiate(id, [self = Ref(this), id](SceneObject* prefab) {
        if (self) self->TakeTemplate(id, prefab);
    });
}

void SceneObjectPoolManager::TakeTemplate(const std::string& id, SceneObject* prefab) {
    const auto pool = pools_.find(id);
    if (prefab) prefab->SetActive(false);
    if (pool != pools_.end() && !pool->second.prefab) {
        pool->second.prefab = prefab;
    } else if (prefab) {
        // The pools were cleared meanwhile, or have it from the program itself.
        prefab->Destroy();
    }
    if (pool == pools_.end()) return;
    // Whoever is called may clear the pools, or ask for more.
    for (const LockPool& request : std::exchange(pool->second.waiting, {})) {
        const auto present = pools_.find(id);
        const bool has_one = present != pools_.end() && present->second.prefab;
        request.call_back(has_one ? &Take(present->second, request.position, request.parent.Get()) : nullptr);
    }
}

void SceneObjectPoolManager::GobFromPoolAndPlayEffect(const std::string& id, CallBack call_back,
                                                      engine::Vec3 position, SceneObject* parent) {
    const auto play = [call_back = std::move(call_back)](SceneObject* gob) {
        if (gob) PlayEffects(*gob);
        call_back(gob);
    };
    GetGobFromPool(id, play, position, parent);
}

void SceneObjectPoolManager::PreloadFromPoolEffect(const std::string& id, engine::Callback<void()> call_back,
                                                   SceneObject* parent) {
    const auto give_back = [self = Ref(this), id, call_back = std::move(call_back)](SceneObject* gob) {
        if (self) self->RemoveGobIntoPool(gob, id);
        if (call_back) call_back();
    };
    GetGobFromPool(id, give_back, {}, parent);
}

SceneObject& SceneObjectPoolManager::Take(SceneObjectPool& pool, engine::Vec3 position, SceneObject* parent) {
    Ref<SceneObject> gob;
    while (!gob && !pool.idle.empty()) {
        gob = pool.idle.front();
        pool.idle.pop_front();
    }
    if (!gob) {
        gob = SceneObject::Copy(*pool.prefab, parent ? parent : &Object());
    } else if (parent && gob->Parent() != parent) {
        gob->SetParent(parent, engine::Keep::WorldPlacement);
    }
    gob->SetPosition(position);
    gob->SetActive(true);
    return *gob;
}

void SceneObjectPoolManager::RemoveGobIntoPool(Ref<SceneObject> gob, const std::string& id) {
    if (!gob) return;
    const auto pool = pools_.find(id);
    if (pool == pools_.end()) return gob->Destroy();
    StopEffects(*gob);
    gob->SetActive(false);
    pool->second.idle.push_back(gob);
}

void SceneObjectPoolManager::Clear() {
    for (const auto& [id, pool] : std::exchange(pools_, {})) {
        for (const Ref<SceneObject>& gob : pool.idle) {
            if (gob) gob->Destroy();
        }
    }
}

}  // namespace game
