#include "ui/rewards/reward_tips.h"

#include <gmock/gmock.h>

#include "app/states/current_state.h"
#include "app/stores/player/held_records.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "net/messages/battle_records.h"
#include "net/messages/mgve_records.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/payment/noble_level_up_ui.h"
#include "ui/payment/vip_shop_ui.h"
#include "ui/rewards/mgve_rank_result_ui.h"
#include "ui/rewards/resources_tip_ui.h"
#include "ui/rewards/reward_events.h"
#include "ui/settlement/settlement_hero_level_up_ui.h"
#include "ui/tips/hero_video_tips_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

const std::vector<S2C_UserResourcesVO> gold = {{.type = 0, .count = 500}};
const std::vector<S2C_ItemReward> tea = {{100001, 3}};

class RewardTipsTest : public ScreenTest {
  protected:
    RewardTipsTest() { Hear(EVENT_DEFINE::RESOURCES_TIPUI_CLOSE, Bind<&RewardTipsTest::Finished>(this)); }
    ~RewardTipsTest() override { RewardTips::Instance().Clear(); }
    void Finished() { told.push_back("finished"); }

    static Widget<ResourcesTipUI> Popup() { return HallScreens::Held<ResourcesTipUI>(); }
    RewardTips::Action Tell(std::string name) {
        return [this, name] { told.push_back(name); };
    }
    // Closes page after page, and answers what stood above them.
    std::vector<std::string> SeeAll() {
        std::vector<std::string> titles;
        while (titles.size() < 9 && Wait([] { return Popup().Active(); })) {
            titles.push_back(Popup()->title_text->Value());
            Press(Popup()->confirm_button);
            runtime.Frame();
            if (!Popup().Active()) break;
        }
        return titles;
    }

    std::vector<std::string> told;
};

TEST_F(RewardTipsTest, ShowsOneAfterTheOtherAndEachOnce) {
    LoadScene("main");
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList(gold, tea), Tell("first"));
    ResourcesTipUI::Open({}, Tell("nothing"));
    RewardTips::Instance().Take({.type = 2, .resources = gold});
    RewardTips::Instance().Take({.type = 3, .resources = gold});  // unknown
    EXPECT_EQ(SeeAll().size(), 2);
    EXPECT_THAT(told, ElementsAre("nothing", "first", "finished"));
    RewardTips::Instance().CloseFirst();  // a second press on a popup that goes
    EXPECT_EQ(told.size(), 3);
}

TEST_F(RewardTipsTest, APressMeantForWhatWasThereBeforeDoesNotCloseThem) {
    constexpr engine::Vec2 beside_it = {20, 20};
    LoadScene("main");
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList(gold, tea));
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    Tap(beside_it);
    EXPECT_TRUE(Popup().Active());
    runtime.Frame(1);
    Tap(beside_it);
    EXPECT_FALSE(Popup().Active());
}

TEST_F(RewardTipsTest, WhatComesInABattleWaitsForTheHall) {
    RewardTips::Instance().Take({.type = 2, .resources = gold});
    EXPECT_FALSE(Popup().Active());
    LoadScene("main");
    MainSceneCanvasUI::Instance()->mainUI->Open();
    EXPECT_EQ(SeeAll().size(), 1);
    // Left before it was closed: it's there again.
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList(gold, tea));
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    MainSceneCanvasUI::Instance()->InitUI();
    EXPECT_FALSE(Popup().Active());
    MainSceneCanvasUI::Instance()->mainUI->Open();
    EXPECT_EQ(SeeAll().size(), 1);
}

TEST_F(RewardTipsTest, WhatComesOnTheMapOfAWarIsShownThere) {
    LoadScene(std::string(GuildWarSceneCanvasUI::scene));
    CurrentState::Set("GAME_STATE_GUILD_WAR");
    RewardTips::Instance().Take({.type = 2, .resources = gold});
    EXPECT_EQ(SeeAll().size(), 1);
    EXPECT_FALSE(Popup().Active());
    CurrentState::Set("");
}

// The result of a battle stands in the hall before anything else is shown there.
TEST_F(RewardTipsTest, WhatWaitsKeepsNothingBack) {
    RewardTips::Instance().Take({.type = 2, .resources = gold});
    LoadScene("main");
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList({}, tea));
    EXPECT_TRUE(Wait([] { return Popup().Active(); }));
    EXPECT_EQ(SeeAll().size(), 2);
}

TEST_F(RewardTipsTest, ABattleHasAPageForEachKindOfReward) {
    const struct {
        S2C_UserReward reward;
        std::vector<std::string> titles;
    } cases[] = {
        {{}, {}},
        {{.items = tea}, {"获得奖励"}},
        {{.offline_resource = gold}, {"获得奖励"}},
        {{.resources = gold, .first_wave_item = tea}, {"首次奖励", "获得奖励"}},
        {{.resources = gold, .damage_item = tea, .first_wave_resource = gold},
         {"首次奖励", "获得奖励", "首领战奖励"}},
        {{.assist_resource = gold}, {"首领战奖励"}},
    };
    LoadScene("main");
    for (const auto& c : cases) {
        told.clear();
        ResourcesTipUI::OpenFirstReward(c.reward, {}, GameMode::gve);
        if (!c.titles.empty()) {
            EXPECT_EQ(SeeAll(), c.titles);
        }
        EXPECT_THAT(told, ElementsAre("finished"));
    }
    EXPECT_EQ(RewardTips::PagesOf({.assist_resource = gold}, GameMode::gve).at(2).note, "") << "no damage";
    // The time away, from ms.
    const auto title = [&](int64_t time) {
        Store<HeldRecords>().getGveBattleResult.offline_sum_time = time;
        return RewardTips::PagesOf({.offline_resource = gold}, GameMode::gve).at(1).extra_title;
    };
    EXPECT_EQ(title(0), "离线奖励 · 没有剩余");
    EXPECT_EQ(title(500), title(1000));
    EXPECT_NE(title(1000), title(2000));
}

TEST_F(RewardTipsTest, HeroesWhoHaveLearnedSomethingComeLast) {
    LoadScene("main");
    ResourcesTipUI::OpenFirstReward({.resources = gold},
                                    {{.hero_id = 600100, .use_exp = 30}, {.hero_id = 600200}}, GameMode::gve);
    EXPECT_THAT(SeeAll(), ElementsAre("获得奖励"));
    const auto heroes = [] { return HallScreens::Held<SettlementHeroLevelUpUI>(); };
    ASSERT_TRUE(Wait([&] { return heroes().Active(); }));
    EXPECT_THAT(told, ElementsAre());
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList(gold, tea));  // comes meanwhile
    EXPECT_FALSE(Popup().Active());
    Press(heroes()->confirm_button);
    EXPECT_FALSE(heroes().Active());
    EXPECT_THAT(SeeAll(), ElementsAre("获得奖励"));
    EXPECT_THAT(told, ElementsAre("finished"));
}

TEST_F(RewardTipsTest, EachPageLiesInFrontOfTheScreenThatBroughtIt) {
    LoadScene("main");
    HallScreens::Open<VipShopUI>([](VipShopUI& shop) { shop.Open(); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<VipShopUI>().Active(); }));
    NobleLevelUpUI::Open(0, 2);
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList(gold, tea));
    EXPECT_THAT(SeeAll(), ElementsAre("贵族 2 级", "获得奖励"));
    NobleLevelUpUI::Open(2, 2);
    EXPECT_FALSE(RewardTips::Instance().HasMore());
}

TEST_F(RewardTipsTest, WhatComesWithANewHeroWaitsUntilHeWasSeen) {
    LoadScene("main");
    HallScreens::Open<HeroVideoTipsUI>([](HeroVideoTipsUI& tip) { tip.ShowUI(604100); });
    ASSERT_TRUE(Wait([] { return HallScreens::Held<HeroVideoTipsUI>().Active(); }));
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList(gold, {}));
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    const auto is_shown = [] { return Popup()->rewardIcons->item_list[0]->root_gob.Active(); };
    for (int frame = 0; frame < 60; ++frame) runtime.Frame();
    EXPECT_FALSE(is_shown());
    HallScreens::Close<HeroVideoTipsUI>();
    EXPECT_TRUE(Wait(is_shown));
}

TEST_F(RewardTipsTest, ASkinIsNoCardOfItsHero) {
    constexpr int32_t hero = 604100, his_skin = 604101;
    LoadScene("main");
    for (const auto& [won, kind] : {std::pair(hero, "英雄卡"), {his_skin, "皮肤"}}) {
        ResourcesTipUI::Open({ItemAnyInfo::OfItem(won, 1)});
        ASSERT_TRUE(Wait([] { return Popup().Active(); }));
        const std::vector<RewardItem*> items = RowsIn<RewardItem>(Popup()->rewardIcons->Object());
        ASSERT_EQ(items.size(), 1u);
        EXPECT_EQ(items[0]->suit_txt->Value(), kind);
        Press(Popup()->confirm_button);
    }
}

TEST_F(RewardTipsTest, ScriptsShowWhatTheyHaveWon) {
    LoadScene("main");
    ResourcesTipUI::OpenYVKItemList();
    EXPECT_FALSE(RewardTips::Instance().HasMore());
    ResourcesTipUI::OpenYVKItemResource(0, 0, 500);
    ResourcesTipUI::OpenYVKItemResource(100001, 1, 2);
    ResourcesTipUI::OpenYVKItemList();
    ResourcesTipUI::ClearYVKItemList();
    ResourcesTipUI::OpenYVKItemList();
    tolvi::Rows<ResourceCountVO> jade;
    jade.Add() = {1, 20};
    EVENT_DEFINE::ACTIVITY_SHOW_REWARD_TIP.Raise(jade, {});
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    EXPECT_EQ(Popup()->rewardIcons->Count, 2);
    Press(Popup()->confirm_button);
    EXPECT_EQ(Popup()->rewardIcons->Count, 1);
}

TEST_F(RewardTipsTest, ARankingBringsWhatCanStillBeWorn) {
    S2C_MGVEAllServerRewards rewards{.rank = 3, .ornaments = {{{401301, now - 1}}}};
    MGVERankResultUI::Open(rewards);
    EXPECT_FALSE(RewardTips::Instance().HasMore());
    // What came elsewhere waits for the hall, and is told once.
    rewards.ornaments.ornaments.push_back({401302, now + 1000});
    UserDBManager::Instance().SaveMGveRankReward(rewards);
    LoadScene("main");
    MainSceneCanvasUI::Instance()->mainUI->Open();
    EXPECT_THAT(SeeAll(), ElementsAre("上周全服第 3 名"));
    MGVERankResultUI::OpenSaved();
    EXPECT_FALSE(RewardTips::Instance().HasMore());
}

// As short messages, a little apart.
TEST_F(RewardTipsTest, SomeAreOnlyToldInPassing) {
    LoadScene("main");
    const auto labels = [] {
        std::vector<std::string> labels;
        for (const SceneObject* label : MainSceneCanvasUI::Instance()->tipUI->Object().Children()) {
            if (label->Active()) labels.push_back(label->GetBelow<Text>(true)->Value());
        }
        return labels;
    };
    RewardTips::Instance().Take({.type = 1, .resources = gold, .item_rewards = {{100999, 1}, {100001, 1}}});
    ASSERT_TRUE(Wait([&] { return labels().size() == 2; }));
    EXPECT_THAT(labels(), ElementsAre("银两: +500", "雾岭茶"));
    EXPECT_FALSE(Popup().Active());
}

}  // namespace
}  // namespace game
