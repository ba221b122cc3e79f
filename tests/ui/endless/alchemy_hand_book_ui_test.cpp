#include "ui/endless/alchemy_hand_book_ui.h"

#include <gtest/gtest.h>
#include <utility>
#include <vector>

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_events.h"

namespace game {
namespace {

class AlchemyHandBookTest : public ScreenTest {};

TEST_F(AlchemyHandBookTest, LevelsFillOneAfterTheOther) {
    // The second and the third: the first has no row.
    const auto reached = [](int32_t exp) {
        const std::vector<AlchemyLevelRow> rows = AlchemyLevelRow::All(exp);
        return std::pair(rows.at(0).reached, rows.at(1).reached);
    };
    EXPECT_EQ(reached(0), std::pair(0.0f, 0.0f));
    EXPECT_EQ(reached(50), std::pair(0.5f, 0.0f)) << "of 100";
    EXPECT_EQ(reached(100), std::pair(1.0f, 0.0f));
    EXPECT_EQ(reached(160), std::pair(1.0f, 0.4f)) << "60 of 150";
    EXPECT_EQ(reached(10'000), std::pair(1.0f, 1.0f));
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
    EXPECT_EQ(handbook.unlock_num->Value(), "已解锁 6");
    EXPECT_TRUE(handbook.current_info_obj.Active());
    EXPECT_NE(handbook.icon_name->Value(), "???");
    handbook.SetCurrentInfo(9002);
    EXPECT_EQ(handbook.icon_name->Value(), "???");
    EVENT_DEFINE::ALCHEMY_SELECT_ID.Raise(9015);
    EXPECT_TRUE(handbook.current_info_obj.Active()) << "what was open stays, as that is locked";
}

}  // namespace
}  // namespace game
