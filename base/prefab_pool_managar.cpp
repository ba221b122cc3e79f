#include "base/prefab_pool_managar.h"

#include <algorithm>

#include "engine/core/error.h"

namespace tolvi {

using engine::SceneObject;

PrefabPoolManagar::Pool& PrefabPoolManagar::PoolOf(SceneObject& prefab) {
    Pool& pool = pools_[prefab.Name()];
    if (!pool.prefab) pool.prefab = prefab;
    return pool;
}

// Copies may have been destroyed by others meanwhile.
PrefabPoolManagar::Copy PrefabPoolManagar::TakeIdle(Pool& pool) {
    Copy copy;
    while (!copy && !pool.idle.empty()) {
        copy = pool.idle.back();
        pool.idle.pop_back();
    }
    return copy;
}

SceneObject& PrefabPoolManagar::CreatePrefab(SceneObject& prefab, SceneObject* parent) {
    Pool& pool = PoolOf(prefab);
    std::erase(pool.used, nullptr);
    if (pool.limit != no_limit && static_cast<int>(pool.used.size()) >= pool.limit) {
        TakeBack(pool, pool.used.front());
    }
    Copy copy = TakeIdle(pool);
    if (!copy) copy = SceneObject::Copy(*pool.prefab, &Object());
    pool.used.push_back(copy);
    if (parent) {
        copy->SetParent(parent);
        copy->SetLocalPosition({});
        copy->SetLocalScale({1, 1, 1});
        copy->SetLocalRotation({});
    }
    copy->SetActive(true);
    return *copy;
}

void PrefabPoolManagar::DestroyPrefab(Copy item) {
    if (!item) return;
    for (auto& [name, pool] : pools_) {
        if (std::find(pool.used.begin(), pool.used.end(), item) != pool.used.end())
            return TakeBack(pool, item);
    }
}

void PrefabPoolManagar::TakeBack(Pool& pool, Copy item) {
    std::erase(pool.used, item);
    item->SetActive(false);
    item->SetParent(&Object());
    pool.idle.push_back(item);
    if (pool.idle_rule == Idle::Keep) return;
    CallLater(5, [&pool, item] {
        if (std::erase(pool.idle, item) > 0) item->Destroy();
    });
}

void PrefabPoolManagar::DelayDestroyPrefab(Copy item, float time) {
    CallLater(time, [this, item] { DestroyPrefab(item); });
}

void PrefabPoolManagar::SetPool(SceneObject& prefab, int limit, Idle idle) {
    Pool& pool = PoolOf(prefab);
    pool.limit = limit;
    pool.idle_rule = idle;
}

void PrefabPoolManagar::DestroyAll() {
    for (auto& [name, pool] : pools_) {
        std::erase(pool.used, nullptr);
        while (!pool.used.empty()) TakeBack(pool, pool.used.front());
    }
}

}  // namespace tolvi
