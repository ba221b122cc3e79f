/*
 * Checks two kinds of single component: one is made on request and made anew after its end, the
 * other is found just while an object carries it. Both tests start a Runtime first, because the
 * components live on scene objects.
 */
#include <gtest/gtest.h>

#include "base/singleton_component.h"
#include "engine/scene/runtime.h"

namespace tolvi {
namespace {

using engine::SceneObject;

struct Sounds : SingletonComponent<Sounds> {};
struct SceneRoot : SingletonOnHierarchy<SceneRoot> {};

TEST(SingletonComponent, MakesItselfAgainOnceItIsDestroyed) {
    engine::Runtime runtime;
    Sounds& first = Sounds::Instance();
    EXPECT_EQ(&first, &Sounds::Instance());
    // A copy, because the last line compares it after this object is destroyed.
    const std::string name = first.Object().Name();
    EXPECT_EQ(name.substr(0, 3), "SMB");
    EXPECT_EQ(&first.Object().Home(), &runtime.KeptScene());

    // The latest one counts; the end of another changes nothing.
    Sounds& second = SceneObject::Make("more").Add<Sounds>();
    EXPECT_EQ(&Sounds::Instance(), &second);
    first.Object().DestroyNow();
    EXPECT_EQ(&Sounds::Instance(), &second);
    second.Object().DestroyNow();
    EXPECT_NE(Sounds::Instance().Object().Name(), name);
}

TEST(SingletonOnHierarchy, IsThereWhileItsSceneIs) {
    engine::Runtime runtime;
    EXPECT_EQ(SceneRoot::Instance(), nullptr);
    SceneRoot& root = SceneObject::Make("root").Add<SceneRoot>();
    EXPECT_EQ(SceneRoot::Instance(), &root);
    // Unlike DestroyNow above, this takes effect during the next frame, so the root is still found
    // until then.
    root.Object().Destroy();
    EXPECT_EQ(SceneRoot::Instance(), &root);
    runtime.Frame();
    EXPECT_EQ(SceneRoot::Instance(), nullptr);
}

}  // namespace
}  // namespace tolvi
