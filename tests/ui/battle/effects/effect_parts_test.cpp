#include "ui/battle/effects/effect_parts.h"

#include <gtest/gtest.h>

#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

TEST(EffectParts, ComeLaterAndTurn) {
    engine::Runtime runtime;
    engine::SceneObject& effect = engine::SceneObject::Make("effect");
    engine::SceneObject& sparks = engine::SceneObject::Make("sparks", effect);
    EffectDelay& delay = effect.Add<EffectDelay>();
    delay.target = sparks;
    effect.Add<FXRotation>().force_direction = {0, 0.5f, 0};
    for (int time = 0; time < 2; ++time) {
        effect.SetActive(false);
        effect.SetActive(true);
        runtime.Frame(0.6);
        EXPECT_FALSE(sparks.Active());
        runtime.Frame(0.6);
        EXPECT_TRUE(sparks.Active()) << "also when the effect is shown again";
    }
    EXPECT_GT(effect.Forward().x, 0.1f);

    effect.Add<Delay>().delay_time = 0.5f;
    runtime.Frame(0.1);
    EXPECT_FALSE(effect.Active());
    runtime.Frame(0.3);
    runtime.Frame(0.3);
    EXPECT_TRUE(effect.Active());
}

}  // namespace
}  // namespace game
