#include "ui/ranks/gve_rank_ui.h"

#include "app/scripts/script_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/trials/hear.h"
#include "net/messages/gve.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/gve/gve_main_ui.h"

namespace game {
namespace {

struct GveRankTest : ScreenTest {
    GveRankTest() {
        LoadScene("main");
        HallScreens::Open<GveRankUI>([](GveRankUI& ranks) { ranks.Open(4); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<GveRankUI>().Active(); }));
    }
    void Take(const S2C_GVERankListInfo& list) {
        ranks().GetedRankList(list);
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    }
    static GveRankUI& ranks() { return *HallScreens::Held<GveRankUI>(); }
};

TEST_F(GveRankTest, WhoIsNotRankedIsShownBelowAnEmptyList) {
    EXPECT_TRUE(ranks().loading_gob.Active());
    Take({});
    EXPECT_FALSE(ranks().loading_gob.Active());
    EXPECT_TRUE(ranks().board->no_rank_gob.Active());
    const GveRankItem& own = *ranks().board->self_rank_item;
    EXPECT_EQ(own.name_text->Value(), "晨星");
    EXPECT_EQ(own.score_text->Value(), "还没有战绩");
    EXPECT_FALSE(own.recommend_button.Active());
}

TEST_F(GveRankTest, ARunLeadsToTheHighestLevelThatIsOpen) {
    const RunningTestScripts scripts;
    Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b11111};
    const S2C_GVERankListInfo list{
        .info_list = {{.session_id = 5,
                       .name = "云归处",
                       .gve_level = 9,
                       .wave_index = 13,
                       .waste_time = 3'723'000,
                       .player_arr = {{.session_id = 5, .damage = engine::BigInt(120'000)}}}}};
    Take(list);
    const GveRankItem* row = RowIn<GveRankItem>(ranks().board->rankListAdapter->Object());
    ASSERT_TRUE(row);
    EXPECT_EQ(row->score_text->Value(), "01:02:03");
    EXPECT_NE(row->facts_text->Value().find("守过第 13 波  最终伤害 12万"), std::string::npos);
    RecommendParams wanted;
    Hear(EVENT_DEFINE::TO_RECOMMENDBATTLE,
         Callback<void(RecommendParams)>([&](const RecommendParams& params) { wanted = params; }));
    Press(row->recommend_button);
    EXPECT_EQ(wanted.level, 5);
    EXPECT_EQ(wanted.session_id, 5);
}

struct SmallGveRankTest : ScreenTest {};

TEST_F(SmallGveRankTest, WhoIsNotRankedStandsBehindTheFirst) {
    LoadScene("main");
    Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b11111};
    HallScreens::Open<GveMainUI>([](GveMainUI& lobby) { lobby.Open(); });
    EXPECT_TRUE(Wait([] { return HallScreens::Held<GveMainUI>().Active(); }));
    const engine::SceneObject& lobby = HallScreens::Held<GveMainUI>()->Object();
    const auto ranks = [&](int32_t own) {
        EVENT_DEFINE::GVE_RANK_OPEN_TYPE.Raise(GVE_Rank_Type::SMALL);
        const Widget<Text>& text = lobby.GetBelow<GveRankSmallUI>()->no_rank_text;
        EXPECT_NE(text->Value(), "") << "it's never empty";
        while (Question::OnTheirWay(C2S_MESSAGE_TYPE::GVE_SMALLRANK_LIST) > 0) {
            game::Hear(
                S2C_MESSAGE_TYPE::GVE_SMALLRANK_LIST,
                {.info_list = {{.session_id = 5, .name = "云归处", .cur_rank = 1}}, .self_ranking = own});
        }
        std::string names;
        for (const GveRankSmallItem* item : RowsIn<GveRankSmallItem>(lobby))
            names += item->rank_text->Value() + item->player_name->Value();
        return names;
    };
    EXPECT_EQ(ranks(GveRankSmallItem::unranked), "1云归处-晨星");
    EXPECT_EQ(ranks(1), "1云归处");
}

}  // namespace
}  // namespace game
