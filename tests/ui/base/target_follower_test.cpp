#include "ui/base/target_follower.h"

#include <functional>

#include "engine/render/world/camera.h"
#include "engine/ui/control.h"
#include "tests/engine/ui/ui_test.h"

namespace game {
namespace {

using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

class TargetFollowerTest : public engine::UiTest {
  protected:
    Vec2 Middle() {
        runtime.Frame();
        return engine::Area::Of(arrow->Object())->ScreenRect().Center();
    }
    bool Seen() { return engine::Rect{0, 0, 1280, 720}.Contains(Middle()); }

    engine::Widget<engine::Button> arrow = Put<engine::Button>(root, "arrow", {0, 0, 20, 20});
    engine::Widget<TargetFollower> follower = TargetFollower::On(arrow);
};

TEST_F(TargetFollowerTest, FollowsAWidgetThatMayStillBeToCome) {
    follower->Follow("hall/mail_button", {0, 40});
    EXPECT_FALSE(Seen());
    SceneObject& hall = Put<engine::Area>(root, "hall", {0, 0, 1280, 720}).Object();
    const engine::Widget<engine::Button> mail =
        Put<engine::Button>(hall, "mail_button", {200, 200, 100, 100});
    EXPECT_EQ(Middle(), (Vec2{250, 290}));
    engine::Area::Of(mail->Object())->SetPosition({400, 400});
    EXPECT_EQ(Middle(), (Vec2{400, 440}));
    hall.SetActive(false);
    EXPECT_FALSE(Seen());
    hall.SetActive(true);
    EXPECT_TRUE(Seen());
    mail->Object().DestroyNow();
    EXPECT_FALSE(Seen());
    Put<engine::Button>(hall, "mail_button", {0, 0, 100, 100});
    EXPECT_EQ(Middle(), (Vec2{50, 90})) << "the screen was made anew";
}

TEST_F(TargetFollowerTest, FollowsWhatIsInTheWorld) {
    SceneObject& eye = SceneObject::Make("eye");
    eye.Add<engine::Camera>();
    SceneObject& hero = SceneObject::Make("hero");
    std::optional<Vec3> unit = Vec3(0, 0, 10);
    const std::function<void()> ways[] = {
        [&] { follower->Follow(engine::Ref(hero)); },
        [&] { follower->Follow([&] { return unit; }); },
        [&] { follower->Follow(Vec3(0, 0, 10)); },
    };
    for (const auto& follow : ways) {
        unit = Vec3(0, 0, 10);
        hero.SetPosition(*unit);
        eye.SetPosition({0, 0, 0});
        follow();
        EXPECT_EQ(Middle(), (Vec2{640, 360}));
        eye.SetPosition({0, 0, 20});
        EXPECT_FALSE(Seen()) << "behind the camera";
    }
    eye.SetPosition({0, 0, 0});
    follower->Follow([&] { return unit; });
    unit.reset();
    EXPECT_FALSE(Seen()) << "the unit is dead";
    follower->Stop();
    engine::Area::Of(arrow->Object())->SetPosition({100, 100});
    EXPECT_TRUE(Seen());
}

}  // namespace
}  // namespace game
