/*
 * Takes objects from a pool, gives them back and checks by address whether the same one returns.
 */
#include "base/prefab_pool_managar.h"

#include <gtest/gtest.h>

#include "engine/scene/runtime.h"

namespace tolvi {
namespace {

using engine::SceneObject;

TEST(PrefabPoolManagar, HandsOutWhatItTookBack) {
    engine::Runtime runtime;
    PrefabPoolManagar& pools = PrefabPoolManagar::Instance();
    SceneObject& prefab = SceneObject::Make("bullet");
    SceneObject& gun = SceneObject::Make("gun");
    prefab.SetActive(false);

    SceneObject& first = pools.CreatePrefab(prefab, &gun);
    // The copy is shown although its prefab is inactive.
    EXPECT_TRUE(first.Visible());
    first.SetLocalPosition({1, 2, 3});
    pools.DestroyPrefab(&first);
    EXPECT_FALSE(first.Visible());
    EXPECT_EQ(&pools.CreatePrefab(prefab, &gun), &first);
    EXPECT_EQ(first.LocalPosition(), engine::Vec3());

    // At the limit the oldest comes back.
    pools.SetPool(prefab, 2, PrefabPoolManagar::Idle::DestroySoon);
    // first is in use and counts toward the limit of 2, so second fills it and the next call gets
    // first.
    SceneObject& second = pools.CreatePrefab(prefab);
    EXPECT_NE(&second, &first);
    EXPECT_EQ(&pools.CreatePrefab(prefab), &first);

    // A Ref can still be asked after its object is destroyed; a plain reference could not.
    const engine::Ref<SceneObject> item = second;
    pools.DelayDestroyPrefab(item, 1);
    // The earlier of the two delays decides: the item is hidden after 1 second.
    pools.DelayDestroyPrefab(item, 2);
    runtime.Frame(1);
    EXPECT_FALSE(item->Visible());
    runtime.Frame(6);
    runtime.Frame(1);
    EXPECT_FALSE(item);

    pools.DestroyAll();
    EXPECT_FALSE(first.Visible());
    const engine::Ref<PrefabPoolManagar> ended = pools;
    pools.Clear();
    runtime.Frame();
    EXPECT_FALSE(ended);
}

}  // namespace
}  // namespace tolvi
