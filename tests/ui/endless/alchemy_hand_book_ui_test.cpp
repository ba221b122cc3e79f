#include "ui/endless/alchemy_hand_book_ui.h"

#include <gmock/gmock.h>

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"

namespace game {
namespace {

using testing::ElementsAre;

class AlchemyHandBookTest : public ScreenTest {};

TEST_F(AlchemyHandBookTest, LevelsFillOneAfterTheOther) {
    const auto reached = [](int32_t exp) {
        std::vector<float> shares;
        for (const AlchemyLevelRow& row : AlchemyLevelRow::All(exp)) shares.push_back(row.reached);
        return shares;
    };
    EXPECT_THAT(reached(0), ElementsAre(0, 0));
    EXPECT_THAT(reached(160), ElementsAre(0.4f, 0)) << "60 of 150";
    EXPECT_THAT(reached(250), ElementsAre(1, 0));
    EXPECT_THAT(reached(10'000), ElementsAre(1, 1));
}

TEST_F(AlchemyHandBookTest, TellsOnlyOfWhatThePlayerHasHad) {
    LoadScene("main");
    HallScreens::Open<AlchemyHandBookUI>([](AlchemyHandBookUI& handbook) { handbook.Open(); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<AlchemyHandBookUI>().Active(); }));
    AlchemyHandBookUI& handbook = *HallScreens::Held<AlchemyHandBookUI>();
    EXPECT_TRUE(handbook.alchemyLevelInfo.Active()) << "without a level there is nothing else to read";

    S2C_EGVEAlchemyInfo own;
    own.alchemy_level = 2;
    own.alchemy_map = {{9001, 3}};
    Store<CampaignProgress>().SetEndlessInfo(own);
    EVENT_DEFINE::ENDLESS_UPDATA.Raise();
    EXPECT_EQ(handbook.unlock_num->Value(), "6/8");
    EXPECT_TRUE(handbook.current_info_obj.Active());
    EXPECT_NE(handbook.icon_name->Value(), "？？？");
    handbook.SetCurrentInfo(9002);
    EXPECT_EQ(handbook.icon_name->Value(), "？？？");
}

}  // namespace
}  // namespace game
