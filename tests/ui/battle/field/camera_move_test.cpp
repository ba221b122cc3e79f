#include "ui/battle/field/camera_move.h"

#include <functional>

#include "app/tutorials/story_dialogue_events.h"
#include "app/tutorials/tutorial_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/picture.h"
#include "tests/engine/ui/ui_test.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"

namespace game {
namespace {

using engine::Bind;
using engine::Vec2;
using engine::Vec3;

constexpr int32_t neighbour = 3, own = 5;

struct Counter : engine::Referable {
    void Count() { ++count; }
    int count = 0;
};

// Looks straight down, from 40 above its own pads and 50 at the start.
class CameraMoveTest : public engine::UiTest {
  protected:
    CameraMoveTest() {
        BattleField::Instance().Enter({}, engine::SceneObject::Make("field"));  // its lengths are metres
        BattleUserDBManager& battle = BattleUserDBManager::Instance();
        battle.userDB = {.sites = {neighbour, own}};
        battle.current_session_id = own;
        auto cameras = std::make_shared<MapCameraConfigVO>();
        cameras->default_transforms_pos.resize(2);
        const auto add = [](tolvi::Rows<CVector3>& rows, Vec3 place) {
            CVector3& row = rows.Add();
            row.x = place.x;
            row.y = place.y;
            row.z = place.z;
        };
        for (int seat = 0; seat < 2; ++seat) {
            add(cameras->default_transforms_pos[1], {seat == 0 ? -20.0f : 10.0f, 40, 0});
            add(cameras->default_transforms_euler_angles, {90, 0, 0});
            add(cameras->top_pos, {10, 50, 0});
            add(cameras->default_click_hero_pos, {0, 40, 0});
            add(cameras->move_min_pos, {8, 0, -30});
            add(cameras->move_max_pos, {12, 0, 30});
        }
        EVENT_DEFINE::CAMERA_INIT_FINISH.Listen(Bind<&Counter::Count>(&arrived));
        eye = engine::SceneObject::Make("eye").Add<CameraMove>(cameras);
    }
    ~CameraMoveTest() override { EVENT_DEFINE::CAMERA_INIT_FINISH.Ignore(Bind<&Counter::Count>(&arrived)); }
    void Pass(float seconds) {
        for (int frame = 0; frame < std::lround(seconds * 20); ++frame) runtime.Frame(0.05);
    }
    Vec3 Place() const { return eye->Object().Position(); }
    // Without the player's distance.
    void ExpectAt(Vec3 offset) const {
        const Vec3 place = Place() + Vec3(0, 10, 0);
        EXPECT_LT(Distance(place, offset), 0.01f) << place.x << ' ' << place.y << ' ' << place.z;
    }

    Counter arrived;
    engine::Ref<CameraMove> eye;
};

TEST_F(CameraMoveTest, GlidesDownToTheOwnPads) {
    Pass(0.5f);
    EXPECT_EQ(arrived.count, 0);
    ExpectAt({10, 45, 0});
    Pass(0.6f);
    EXPECT_EQ(arrived.count, 1);
    ExpectAt({10, 40, 0});
}

TEST_F(CameraMoveTest, TheFieldFollowsTheFingerToItsEdge) {
    Pass(1.1f);
    Hold({600, 300});
    Hold({604, 300});
    EXPECT_FALSE(eye->HasBeenPulled()) << "a hand that trembles";
    EXPECT_LT(Place().x, 10);
    Hold({900, 200});
    EXPECT_TRUE(eye->HasBeenPulled());
    EXPECT_FLOAT_EQ(Place().x, 8) << "the edge";
    EXPECT_GT(Place().z, 1) << "goes on along it";
    const Vec3 left_there = Place();
    Hover({100, 100});
    EXPECT_EQ(Place(), left_there);
}

TEST_F(CameraMoveTest, WhoPullsAWidgetDoesNotPullTheField) {
    Put<engine::Picture>(root, "button", {500, 200, 100, 100});
    Pass(1.1f);
    Hover({550, 250});
    Hold({550, 250});
    Hold({800, 400});
    ExpectAt({10, 40, 0});
}

TEST_F(CameraMoveTest, OthersSendItAnywhere) {
    Pass(1.1f);
    using namespace EVENT_DEFINE;
    const struct {
        std::function<void()> ask;
        float seconds;
        Vec3 place;
    } cases[] = {
        {[] {
             CLICK_HERO_MOVE_CAMERA.Raise({11, 0, 5});
         },
         0.2f,
         {11, 40, 5}},
        {[] {
             FORCE_MOVE_CAMERA.Raise({30, 0.3f, 5});
         },
         0.05f,
         {30, 40.3f, 5}},
        {[] { CHOOSE_SHOW_ICON.Raise(neighbour); }, 0.05f, {-20, 40, 0}},
        {[] { CHOOSE_SHOW_ICON.Raise(99); }, 0.05f, {-20, 40, 0}},
        {[] {
             FORCE_SET_CAMERA.Raise({50, 7, 0});
         },
         0.05f,
         {12, 40, 0}},
        {[] {
             TUTORIAL_CAMERA_MOVE.Raise({-10, 99, 4}, 0.4f);
         },
         0.2f,
         {1, 40, 2}},
        {[] {}, 0.25f, {-10, 40, 4}},
        {[] { TUTORIAL_CAMERA_MOVE.Raise({1}, 1.0f); }, 0.2f, {-10, 40, 4}},
        {[] { STORYDIALOGUE_CAMERA_MOVE.Raise(0.0f, 0.0f, 0.0f, 0.5f); }, 0.6f, {0, 40, 0}},
        {[] {
             RAID_DRAGON_ATTACK_CAMERA_MOVE.Raise(true, {6, 0, 7});
         },
         0.05f,
         {6, 40, 7}},
        {[] { CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS.Raise(6.0f, 7.0f, false); }, 1.1f, {6, 41, 7}},
        {[] {
             CLICK_HERO_MOVE_CAMERA.Raise({11, 0, 5});
         },
         0.2f,
         {6, 41, 7}},  // it may not move
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(&row - cases);
        row.ask();
        Pass(row.seconds);
        ExpectAt(row.place);
    }
}

TEST_F(CameraMoveTest, TellsAScriptThatItHasArrived) {
    Pass(1.1f);
    Counter tutorial;
    EVENT_DEFINE::TUTORIAL_CAMERA_MOVE_FINISH.Listen(Bind<&Counter::Count>(&tutorial));
    EVENT_DEFINE::TUTORIAL_CAMERA_MOVE.Raise({0, 0, 4}, 0.3f);
    Pass(0.2f);
    EXPECT_EQ(tutorial.count, 0);
    Pass(0.5f);
    EXPECT_EQ(tutorial.count, 1);
    EVENT_DEFINE::TUTORIAL_CAMERA_MOVE_FINISH.Ignore(Bind<&Counter::Count>(&tutorial));
}

TEST_F(CameraMoveTest, WhoChangesHisMindWaitsNoLongerThanHeHas) {
    Pass(1.1f);
    EXPECT_NEAR(Place().y, 30, 0.01f);
    EVENT_DEFINE::CAMER_SCALE.Raise(-20.0f);
    Pass(0.2f);
    EXPECT_NEAR(Place().y, 26, 0.01f);
    EVENT_DEFINE::CAMER_SCALE.Raise(0.0f);
    Pass(0.2f);
    EXPECT_NEAR(Place().y, 40, 0.01f);
}

}  // namespace
}  // namespace game
