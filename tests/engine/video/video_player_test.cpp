#include "engine/video/video_player.h"

#include <gtest/gtest.h>

#include "engine/scene/runtime.h"

namespace engine {
namespace {

TEST(VideoPlayer, ReportsThatItCannotPlayInALaterFrame) {
    Runtime runtime;
    SceneObject& object = SceneObject::Make("film");
    auto& player = object.Add<VideoPlayer>();
    int failures = 0;
    player.failed.Add([&](const std::string&) { ++failures; });
    player.Prepare();
    player.Play();
    EXPECT_EQ(failures, 0);
    runtime.Frame();
    runtime.Frame();
    EXPECT_EQ(failures, 1);
    player.Play();
    player.Stop();
    runtime.Frame();
    EXPECT_EQ(failures, 1);
}

}  // namespace
}  // namespace engine
