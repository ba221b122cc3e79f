#include "app/services/sound_hit.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(SoundHit, OnlySoManyAreHeardOfOneTarget) {
    SoundInlucdeCount sounds(2);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(sounds.CheckCanMakeSoundAdd(7));
    EXPECT_FALSE(sounds.CheckCanMakeSoundAdd(7));
    EXPECT_TRUE(sounds.CheckCanMakeSoundAdd(8));
    sounds.RemoveOnce(7);
    sounds.RemoveOnce(9);
    EXPECT_TRUE(sounds.CheckCanMakeSoundAdd(7));
}

}  // namespace
}  // namespace game
