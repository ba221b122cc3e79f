#include "engine/ui/pull_to_refresh.h"

#include <gmock/gmock.h>

#include "engine/ui/text.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {
namespace {

// A list in the middle of the screen, and how often it was pulled at which end.
class PullToRefreshTest : public UiTest {
  protected:
    PullToRefreshTest() : UiTest(Pixels::Skipped) {
        list.draw = [](SceneObject& row, int) { row.GetOrAdd<Text>(); };
        list.AddTemplate("row", 100);
        list.Object().Add<PullToRefresh>().pulled.Add([this](Edge edge) { pulls.push_back(edge); });
    }
    // By so many points, downwards, and back again by the others.
    void Pull(float way, float back = 0) {
        const Vec2 from = {640, 360};
        Hold(from);
        for (const float part : {0.5f, 1.0f}) Hold(from - Vec2{0, way * part});
        if (back != 0) Hold(from - Vec2{0, way - back});
        Hover(from - Vec2{0, way - back});
        for (int frame = 0; frame < 90; ++frame) runtime.Frame();  // it comes to rest
    }
    std::vector<Edge> Pulls() { return std::exchange(pulls, {}); }

    ListView& list = Put<ListView>(root, "list", {440, 60, 400, 600});
    std::vector<Edge> pulls;
};

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(PullToRefreshTest, TakesAPullBeyondAnEnd) {
    list.SetCount(40);
    Pull(249);
    EXPECT_THAT(Pulls(), IsEmpty()) << "too short";
    Pull(251);
    EXPECT_THAT(Pulls(), ElementsAre(Edge::Start));
    Pull(300, 100);
    EXPECT_THAT(Pulls(), IsEmpty()) << "he has changed his mind";
    Pull(-300);
    EXPECT_THAT(Pulls(), IsEmpty()) << "there's more to see below";
    list.SetNormalized({0, 0});
    Pull(-300);
    EXPECT_THAT(Pulls(), ElementsAre(Edge::End));
}

TEST_F(PullToRefreshTest, AShortListIsAtBothEnds) {
    list.SetCount(2);
    Pull(300);
    Pull(-300);
    EXPECT_THAT(Pulls(), ElementsAre(Edge::Start, Edge::End));
}

TEST_F(PullToRefreshTest, TheWheelPullsWhereItCantTurnTheListFurther) {
    list.SetCount(7);  // one more than there is room for
    const auto turn = [&](float notches) {
        display.Feed({.pointer = {640, 360}, .wheel = {0, notches}});
        runtime.Frame();
        runtime.Frame();
    };
    runtime.Frame();
    turn(-1);
    turn(-1);
    turn(-1);
    EXPECT_THAT(Pulls(), IsEmpty()) << "it has only come to the end";
    turn(-1);
    EXPECT_THAT(Pulls(), ElementsAre(Edge::End));
}

}  // namespace
}  // namespace engine
