#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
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

    const auto& levels = StoryLevelCampaignConfigManager::Instance().GetLevelInfos();
    const StoryLevelInfo& last = levels[levels.Count() - 1];
    story.unlocked_infos.back().levels.push_back(last.level + 1);
    EVENT_DEFINE::STORY_REFRESH_DATA.Raise();
    EXPECT_EQ(HallScreens::Held<HostedScreenUI>()->name_text->Value(),
              TextOf("STORY_LEVEL", {std::to_string(last.level), TextOf(last.name)}))
        << "he has won them all";
}

// The result of a battle leads back to its level.
TEST_F(StoryStaminaTest, TheHallLeadsToTheNextLevelAgain) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const auto shows = [this](size_t place) {
        const auto& level = StoryLevelCampaignConfigManager::Instance().GetLevelInfos()[place];
        return Await([&] {
            const Widget<HostedScreenUI> page = HallScreens::Held<HostedScreenUI>();
            return page.Active() &&
                   page->name_text->Value() ==
                       TextOf("STORY_LEVEL", {std::to_string(level.level), TextOf(level.name)});
        });
    };
    Game::Instance()->SetState("GAME_STATE_STORY_PREPAER", {2});
    EXPECT_TRUE(shows(1));
    Game::Instance()->SetState("GAME_STATE_MAIN");
    ASSERT_TRUE(Await([this] { return IsThere("GAME_STATE_MAIN"); }));
    Game::Instance()->SetState("GAME_STATE_STORY_PREPAER");
    EXPECT_TRUE(shows(0));
}

}  // namespace
}  // namespace game
