#include <gmock/gmock.h>

#include "app/trials/hear.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/profile/individual_main_page_ui.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t self = 812, collector = 90001;

class BadgesTest : public ScreenTest {
  protected:
    BadgesTest() { LoadScene("main"); }

    void Draw() {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    }
    // Of somebody who has three trophies.
    const BadgeListUI& OpenPage(int32_t player, const std::vector<D2D_Decoration>& worn) {
        HallScreens::Open<IndividualMainPageUI>([player](IndividualMainPageUI& page) { page.Open(player); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<IndividualMainPageUI>().Active(); }));
        Draw();
        game::Hear(answer::USER_PANNEL, {.simple_pannel = {.session_id = player}, .decorations = worn});
        game::Hear(answer::BATTLE_HONOR, trophies);
        Draw();
        return *HallScreens::Held<IndividualMainPageUI>()->homeUI->badgeListUI;
    }
    static std::vector<std::string> Seen(const BadgeListUI& list) {
        std::vector<std::string> names;
        for (const auto* badge : RowsIn<GameUserAchieveItem>(list.Object()))
            names.push_back(badge->lvText->Value());
        return names;
    }

    const S2C_HonorInfos trophies{.honors = {{.honor_id = 1, .count = 10, .level = 1},
                                             {.honor_id = 2, .count = 50, .level = 3},
                                             {.honor_id = 3},
                                             {.honor_id = 4, .count = 5, .level = 2}}};
};

TEST_F(BadgesTest, WhatIsWornComesBeforeTheBestOfTheOthers) {
    const BadgeListUI& list = OpenPage(collector, {{.type = 1, .id = 1}, {.type = 2, .id = 3}});
    EXPECT_THAT(Seen(list), ElementsAre("守关人", "守将之路", "同袍"));
    EXPECT_TRUE(list.honor_gob->Visible());
    EXPECT_FALSE(list.change_honor_button->Visible()) << "it's another player's";

    OpenPage(collector, {{.type = 1, .id = 77}});
    EXPECT_THAT(Seen(list), ElementsAre("守将之路", "同袍", "守关人"));
    EXPECT_FALSE(list.honor_slot->Visible());
    EXPECT_FALSE(list.achievement_slot->Visible()) << "he has no such trophy";
}

TEST_F(BadgesTest, ABadgeIsChosenAndTakenOffOnTheOwnPage) {
    const BadgeListUI& list = OpenPage(self, {{.type = 1, .id = 4}});
    EXPECT_TRUE(list.honor_add_gob->Visible());
    Press(list.change_achievement_button);
    ASSERT_TRUE(Wait([] { return HallScreens::Held<BadgeUI>().Active(); }));
    BadgeUI& window = *HallScreens::Held<BadgeUI>();
    Draw();
    game::Hear(answer::BATTLE_HONOR, trophies);
    Draw();
    const auto badges = RowsIn<BadgeItem>(window.badgeGridAdapter->Object());
    ASSERT_EQ(badges.size(), 3u) << "one isn't his yet";
    EXPECT_FALSE(badges[0]->btn_clear->Visible());
    EXPECT_TRUE(badges[2]->btn_clear->Visible()) << "he wears it";

    sent.clear();
    WaitForNextTap();
    Press(badges[2]->btn_clear);
    EXPECT_THAT(sent, ElementsAre(ask::SETTING_DECORATION.id));
    EXPECT_TRUE(window.Visible()) << "until the server has answered";
    game::Hear(answer::SETTING_DECORATION, {.type = 1});
    EXPECT_FALSE(window.Visible());
}

// The window with all of them lies over the page, where the way to it is marked as long as a reward waits.
TEST_F(BadgesTest, ThePageHearsOfARewardThatIsTaken) {
    const SceneObject& way = OpenPage(self, {}).open_button->Object();
    ASSERT_TRUE(way.Find("_yvk_red_dot")) << "also for a trophy that has no room here";
    EXPECT_TRUE(way.Find("_yvk_red_dot")->Active());
    sent.clear();
    game::Hear(answer::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, {.honor_id = 1, .level = 1, .receive_record = {1}});
    EXPECT_THAT(sent, ElementsAre(ask::BATTLE_HONOR.id));
}

TEST_F(BadgesTest, SeasonsTakeThePlaceOfTrophies) {
    HallScreens::Open<BadgeUI>(
        [](BadgeUI& window) { window.Open(BadgeUI::achievements, {{.type = 2, .id = 2}}); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<BadgeUI>().Active(); }));
    BadgeUI& window = *HallScreens::Held<BadgeUI>();
    Draw();
    game::Hear(answer::BATTLE_HONOR, trophies);
    Draw();
    sent.clear();
    Press(window.btn_honor);
    EXPECT_THAT(sent, ElementsAre(ask::HISTORY_SEASON_NOT_CONTAIN_CURRENT.id));
    game::Hear(answer::HISTORY_SEASON_NOT_CONTAIN_CURRENT,
               {.season_infos = {{.season_id = 1}, {.season_id = 2}}});
    game::Hear(answer::BATTLE_HONOR, trophies);  // came late
    Draw();
    const auto seasons = RowsIn<BadgeItem>(window.badgeGridAdapter->Object());
    ASSERT_EQ(seasons.size(), 2u);
    EXPECT_FALSE(seasons[0]->achivement_gob->Visible());
    EXPECT_TRUE(seasons[1]->use_gob->Visible());
}

// Some of them this client doesn't know.
TEST_F(BadgesTest, NewTrophiesAreToldOneAfterTheOther) {
    const AchieveTipsUI& tips = *MainSceneCanvasUI::Instance()->achieveTipsUI;
    constexpr std::pair<int32_t, int32_t> reached[] = {{2, 2}, {77, 1}, {1, 4}, {1, 0}, {4, 1}};
    for (const auto& [trophy, tier] : reached) EVENT_DEFINE::SHOW_ACHIEVE_TIPS.Raise(trophy, tier, 0);
    std::vector<std::string> told;
    for (int frame = 0; frame < 330; ++frame) {
        runtime.Frame();
        const std::string name = tips.m_bg.Active() ? tips.m_bg->m_name->Value() : "";
        if (told.empty() || told.back() != name) told.push_back(name);
    }
    EXPECT_THAT(told, ElementsAre("守将之路", "", "同袍", ""));
    EXPECT_THAT(Store<AchieveTips>().msgQueue, IsEmpty());
}

TEST_F(BadgesTest, ATipIsNotInTheWay) {
    HallScreens::Open<BadgeUI>([](BadgeUI& window) { window.Open(BadgeUI::achievements, {}); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<BadgeUI>().Active(); }));
    AchieveTips::Add(2, 1, 5);
    Draw();
    const AchieveTipItem& tip = *MainSceneCanvasUI::Instance()->achieveTipsUI->m_bg;
    ASSERT_TRUE(tip.Visible());
    const auto hits = engine::Pointer::HitsAt(engine::Area::Of(tip.Object())->ScreenRect().Center());
    ASSERT_FALSE(hits.empty());
    EXPECT_TRUE(hits.front()->IsBelow(HallScreens::Held<BadgeUI>()->Object()));

    const FriendApplyTipUI& request = *MainSceneCanvasUI::Instance()->friendApplyTipUI;
    MainSceneCanvasUI::Instance()->friendApplyTipUI->Open({.session_id = 5, .name = "ben"});
    Draw();
    const engine::Area& place = *engine::Area::Of(tip.Object());
    EXPECT_LT(place.ScreenRect().Max().y + place.Shift().y, engine::Area::Of(*request.card)->ScreenRect().y);
}

}  // namespace
}  // namespace game
