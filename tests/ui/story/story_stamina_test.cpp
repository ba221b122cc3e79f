#include "app/stores/progress/story_db_manager.h"
#include "tests/app/road/client_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/scripts/hosted_screen_ui.h"

namespace game {
namespace {

using StoryStaminaTest = ClientTest;

TEST_F(StoryStaminaTest, WithoutItsOfferedInPlaceOfTheLevel) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Game::Instance()->SetState("GAME_STATE_STORY_PREPAER");
    S2C_StoryInfos& story = StoryDBManager::Instance().infos;
    const auto start = [] { return HallScreens::Held<HostedScreenUI>()->start_button; };
    ASSERT_TRUE(Await([&] {
        return HallScreens::Held<HostedScreenUI>().Active() && story.used_stamina > 0 && start()->Visible();
    }));
    story.used_stamina = 5;  // a level costs 6
    start()->clicked.Raise();
    EXPECT_TRUE(Await([] { return HallScreens::Held<BuyEnergyUI>().Active(); }));
    EXPECT_TRUE(IsThere("GAME_STATE_STORY_PREPAER"));
}

}  // namespace
}  // namespace game
