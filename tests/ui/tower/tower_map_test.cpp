#include <gmock/gmock.h>
#include <set>
#include <vector>

#include "app/states/state_events.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/records/shared.h"
#include "engine/core/text.h"
#include "net/messages/tower.h"
#include "tests/ui/seen_rows.h"
#include "tests/ui/tower/tower_screen_test.h"

namespace game {
namespace {

class TowerMapTest : public TowerScreenTest {
  protected:
    // A climb that has come so far: one knows what waits on the next floor.
    void Open(std::vector<int32_t> history, bool passed, int32_t chapter = 1) {
        S2C_TowerInfo info{.hp = 20, .chapter = chapter, .level = 1, .difficulty = 1, .start_sign = true};
        for (int32_t of = 1; of <= chapter; ++of) {
            const int32_t known = of == 1 ? static_cast<int32_t>(history.size()) + 1 : 1;
            for (const TowerNextStepPathVO* node :
                 TowerConfigManager::Instance().GetTowerNextStepPath(1, of)) {
                if (node->level <= known)
                    info.all_step_events[of].chapter_all_step_events[node->choose_id] = 4;
            }
        }
        info.step_choose_history[1].int_arr = history;
        info.chapter_level = chapter == 1 ? static_cast<int32_t>(history.size()) : 0;
        info.current_event = {.event_type = 4, .passed = passed};
        TowerDBManager::Instance().UpdateTowerInfo(info);
        screen->mapUI->Open(false);
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    }
    template <class Is>
    std::set<int32_t> Nodes(Is is) {
        std::set<int32_t> found;
        for (const TowerNextStepPathVO* node :
             TowerConfigManager::Instance().GetTowerNextStepPath(1, screen->mapUI->ShownChapter())) {
            const Widget<TowerMapNodeItem> item = screen->mapUI->GetMapNodeItem(node->choose_id);
            if (item && is(*item)) found.insert(node->choose_id);
        }
        return found;
    }
};

TEST_F(TowerMapTest, ShowsWhereOneCanGo) {
    const struct {
        std::vector<int32_t> history;
        bool passed;
        std::set<int32_t> open, missed;
    } rows[] = {
        {{}, true, {111, 112}, {}},
        {{111}, false, {111}, {112}},      // what waits there comes first
        {{111}, true, {121, 122}, {112}},  // only where it leads
        {{112, 123}, true, {132}, {111, 121, 122}},
        {{111, 121, 131, 141, 151}, true, {}, {112, 122, 123, 132, 142, 143}},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.history.size());
        Open(row.history, row.passed);
        EXPECT_EQ(Nodes([](const auto& node) { return node.next_step_gob.Active(); }), row.open);
        EXPECT_EQ(Nodes([](const auto& node) { return node.IsNoPass(); }), row.missed);
    }
}

// The last node of a chapter may still be played when the climb is in the next one already.
TEST_F(TowerMapTest, StaysUntilTheNodeIsLeft) {
    Open({111, 121, 131, 141, 151}, false, 2);
    EXPECT_EQ(screen->mapUI->ShownChapter(), 1);
    EXPECT_EQ(Nodes([](const auto& node) { return node.next_step_gob.Active(); }), std::set<int32_t>{151});
    screen->mapUI->LeaveNode();
    for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    EXPECT_EQ(screen->mapUI->ShownChapter(), 2);
    EXPECT_EQ(screen->mapUI->ShownLevel(), 0);
    EXPECT_TRUE(screen->mapUI->chapterChangeUI.Active());
    EXPECT_EQ(Nodes([](const auto& node) { return node.next_step_gob.Active(); }),
              (std::set<int32_t>{211, 212}));
}

TEST_F(TowerMapTest, LinesReachAsFarAsTheyAreDrawn) {
    const int32_t slots[] = {-1, 3, 1, 0, 2, 4, -1};
    for (int32_t difference = -3; difference <= 3; ++difference)
        EXPECT_EQ(TowerMapFloorItem::GetLineIndex(difference), slots[difference + 3]) << difference;
}

TEST_F(TowerMapTest, WhoLeavesAfterAnEventComesHome) {
    screen->Open(TowerUI::HOME);
    Open({111}, false);
    screen->mapUI->eventUI.SetActive(true);
    screen->mapUI->eventUI->resultUI->Open("title", "desc", "");
    for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    sent.clear();
    Press(screen->mapUI->eventUI->resultUI->leave_button);
    EXPECT_FALSE(screen->mapUI.Active());
    EXPECT_EQ(sent, std::vector<int32_t>{1817}) << "which asks how he stands";
}

// Answers don't tell what was bought.
TEST_F(TowerMapTest, MarksWhatWasBought) {
    const std::vector<int32_t> goods = {1, 2};
    Open({111}, false);
    TowerDBManager::Instance().towerInfo.current_event.shop_event = {.goods_ids = goods};
    TowerShopUI& shop = *screen->mapUI->shopUI;
    shop.Open();
    shop.ChooseGoods(goods[0]);
    Press(shop.buyUI->buy_button);
    Press(shop.buyUI->leave_button);
    shop.ChooseGoods(goods[1]);
    Press(shop.buyUI->buy_button);
    game::Hear(S2C_MESSAGE_TYPE::TOWER_SHOP_BUY, {});
    EXPECT_THAT(TowerDBManager::Instance().towerInfo.current_event.shop_event.bought_ids,
                testing::ElementsAre(goods[0]));

    shop.leave_button->clicked.Raise();
    shop.ChooseGoods(goods[1]);
    EXPECT_FALSE(shop.buyUI->buy_button->Interactable()) << "he's leaving";

    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_FALSE(shop.Object().Active()) << "nothing is bought before the climb is there again";
}

TEST_F(TowerMapTest, ARecruitIsNamedAmongTheRewards) {
    screen->battleResultUI->Open();
    S2C_TowerBattleRewards rewards;
    rewards.rewards = {{.rewards = {{.resource_type = 3, .resource_id = 604100, .num = 1}}}};
    screen->battleResultUI->BattleResult(rewards);
    for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    const auto rows = RowsIn<TowerRewardItem>(screen->battleResultUI->Object());
    ASSERT_FALSE(rows.empty());
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_FALSE(rows[0]->get_button->Interactable()) << "one may have been taken";
    EXPECT_TRUE(rows[0]->rewardHeroItem.Active());
    EXPECT_NE(rows[0]->name_text->Value(), "");
}

TEST_F(TowerMapTest, WhatAnEventBringsIsSeenOverTheMap) {
    Open({111}, false);
    TowerInfo::AddItem(TowerItemType::resource, 1, 45);
    EXPECT_EQ(screen->itemChangeUI->desc_text->Value(), "+45");
    EXPECT_GT(screen->itemChangeUI->Object().SiblingIndex(), screen->mapUI->Object().SiblingIndex());
}

TEST_F(TowerMapTest, SpoilsTellWhatTheBattleHasBroughtAtOnce) {
    Open({111}, false);
    S2C_TowerBattleRewards rewards{.is_win = true, .archive_index = TowerDBManager::alone, .gold = 45};
    for (const std::string& gain : {engine::Concat(TextOf("TOWER_GOLD"), " +45"), std::string()}) {
        screen->battleResultUI->BattleResult(rewards);
        EXPECT_EQ(screen->battleResultUI->gain_text->Value(), gain) << "once";
    }
}

TEST_F(TowerMapTest, ALevelBringsAStarUntilHeroesHaveAll) {
    for (const int32_t level : {5, 6}) {
        const int32_t exp = TowerConfigManager::Instance().GetBattleExpVO(level)->battle_exp;
        screen->battleResultUI->Open();
        screen->battleResultUI->BattleResult(
            {.current_level = level,
             .current_exp = exp,
             .exp_reward = {.resource_type = 1, .resource_id = 4, .num = 1}});
        EXPECT_TRUE(screen->battleResultUI->lvup_gob.Active());
        EXPECT_EQ(screen->battleResultUI->lvup_what_text->Value(),
                  TextOf(level == 5 ? "TOWER_LEVEL_UP" : "TOWER_LEVEL_UP_FULL"));
    }
}

}  // namespace
}  // namespace game
