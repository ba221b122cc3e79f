#include "ui/start/anti_indulge_ui.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/scene/runtime.h"
#include "engine/templates/view_template.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

struct AntiIndulgeUITest : StoreTest {
    engine::Runtime runtime;
};

TEST_F(AntiIndulgeUITest, TellsMinorsWhenToPlay) {
    AntiIndulgeUI& screen = engine::MakeView<AntiIndulgeUI>(SceneObject::Make("start"));
    screen.OpenNoinGame();
    EXPECT_FALSE(screen.tip1UI->look_button->Object().Visible());
    screen.OpenTip1();
    ASSERT_TRUE(screen.tip1UI->look_button->Object().Visible());
    screen.tip1UI->look_button->clicked.Raise();
    EXPECT_TRUE(screen.tip1UI->infoUI->Object().Visible());
    screen.tip1UI->infoUI->close_button->clicked.Raise();
    screen.tip1UI->close_button->clicked.Raise();
    EXPECT_FALSE(screen.tip1UI->Object().Visible());

    now = 0;  // no minor may play while the time is unknown
    Store<UserCurrentDBVO>().trueage = 17;
    EXPECT_TRUE(AntiIndulgeUI::MustRest());
    Store<UserCurrentDBVO>().trueage = 18;
    EXPECT_FALSE(AntiIndulgeUI::MustRest());
}

}  // namespace
}  // namespace game
