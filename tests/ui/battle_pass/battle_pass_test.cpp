/*
 * Drives the battle pass page in the loaded main scene, with server messages played in by hand.
 * Each message runs through the registered handlers into the store, the page redraws from there,
 * and the tests then press buttons and compare what the rows show with the requests that went out.
 * The page fills over several frames, so a row has to be waited for before it is used.
 */
#include <gmock/gmock.h>

#include "app/handlers/message_handler.h"
#include "app/states/state_events.h"
#include "app/trials/hear.h"
#include "config/managers/lobby/pass_rules.h"
#include "net/messages/recharge.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/battle_pass/battle_pass_ui.h"
#include "ui/battle_pass/passes.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/tips/hero_tips_ui.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {
namespace {

using testing::Contains;
using testing::Not;

// What the server tells reaches the store, as in the game.
template <class Screen>
class WithStore : public Screen {
  protected:
    // Runs after the Screen base is built and before the body of any derived fixture. That order
    // lets BattlePassTest tell its first message in its own constructor: a message heard before
    // this loop would find none of these handlers.
    WithStore() {
        for (const Feature* feature : Features())
            RegisterHandlers(UDPNetManager::Instance(), feature->handlers, owner_);
    }

  private:
    struct Owner : engine::Referable {
    } owner_;
};

using BattlePassRowTest = WithStore<RowTest>;

TEST_F(BattlePassRowTest, ForgetsTheLevelBefore) {
    game::Hear(S2C_MESSAGE_TYPE::BATTLEPASS_PUSH,
               {.exp = 940, .receive_states = {1}, .self_selected_hero = -1});
    // Taken, where the player stands, with a hero to be chosen, and still to come.
    std::vector<BattlePassInfo> levels;
    // With 940 exp these are four different looks of one row; bit 0 of receive_states is what
    // makes level 0 a taken one.
    for (const int32_t level : {0, 9, 10, 39}) levels.push_back(*RowAt(PassOfSeason().battlepass, level));
    // A row shows one level after another, so UpadteData has to set everything anew. A taken mark
    // kept from level 0 would be wrong on level 39.
    ExpectNothingLeft<BattlePassRewardItem, BattlePassInfo>(
        levels, [](BattlePassRewardItem& row, const BattlePassInfo& level) { row.UpadteData(level); });
}

class BattlePassTest : public WithStore<ScreenTest> {
  protected:
    // The scene comes first, then the exp, then the screen, so that the page opens with 150 exp
    // already known. The wait includes Row(1) because the tests use that row without a null check.
    // It is EXPECT because gtest's ASSERT can't be used in a constructor.
    BattlePassTest() {
        LoadScene("main");
        Tell({.exp = 150});
        HallScreens::Open<BattlePassUI>([](BattlePassUI& screen) { screen.Open(); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<BattlePassUI>().Active() && Row(1); }));
    }

    static void Tell(S2C_BattlePassSimpleInfo info) { game::Hear(S2C_MESSAGE_TYPE::BATTLEPASS_PUSH, info); }
    static BattlePassRewardUI& Page() { return *HallScreens::Held<BattlePassUI>()->rewardUI; }
    // Finds a row by the exp threshold it displays, not by its place in the list, and gives null
    // while no such row is there. The level itself must exist in the season's pass, since RowAt is
    // dereferenced unchecked.
    static BattlePassRewardItem* Row(int32_t level) {
        const std::string threshold =
            GameUtils::GetFullValue(RowAt(PassOfSeason().battlepass, level)->exp_level_up);
        return RowIn<BattlePassRewardItem>(*Page().way_root, [&](const BattlePassRewardItem& row) {
            return row.battle_pass_level->Value() == threshold;
        });
    }
    // Counts from the start of the test, as nothing here clears what was sent. An unchanged count
    // therefore means that the last press sent nothing.
    int Sent(int32_t request) const { return static_cast<int>(std::ranges::count(sent, request)); }
};

TEST_F(BattlePassTest, WhatWaitsIsTakenAndTheRestExplained) {
    constexpr int32_t receive = C2S_MESSAGE_TYPE::BATTLEPASS_RECEIVE.id;
    EXPECT_EQ(Page().waiting_text->Value(), "2");
    Press(Row(1)->free->take_button);
    Press(Row(1)->free->take_button);
    EXPECT_EQ(Sent(receive), 1) << "once, until it's answered";
    // Bit 2 stands for the free reward of level 1, so its icon turns to taken and the number
    // waiting falls from 2 to 1.
    game::Hear(S2C_MESSAGE_TYPE::BATTLEPASS_RECEIVE, {.exp = 150, .receive_states = {0b100}});
    EXPECT_TRUE(Row(1)->free->taken_icon->Visible());
    EXPECT_EQ(Page().waiting_text->Value(), "1");
    // Level 2 can't be taken with 150 exp. The press leaves the count at 1 and opens the item's
    // tips instead.
    Press(Row(2)->free->take_button);
    EXPECT_EQ(Sent(receive), 1);
    EXPECT_TRUE(Wait([] { return HallScreens::Held<ItemInfoTipsUI>().Active(); }));
}

TEST_F(BattlePassTest, OpensWhenItIsPaid) {
    EXPECT_TRUE(Row(1)->senior->lock->Visible());
    EXPECT_THAT(Page().highlights.back()->name_text->Value(), testing::HasSubstr("旅人行囊"))
        << "what he gets at once, not the last of the way";
    Press(Page().btn_senior);
    // Asserted, because the check below that the shop has closed would pass for a shop that never
    // opened.
    ASSERT_TRUE(Page().battlePassShopUI->Visible());
    // No purchase is pressed here: the server's word alone has to close the shop, hide the button
    // and remove the lock.
    game::Hear(S2C_MESSAGE_TYPE::BATTLEPASS_BUY, {.is_senior = true, .exp = 150});
    EXPECT_FALSE(Page().battlePassShopUI->Visible());
    EXPECT_FALSE(Page().btn_senior->Visible());
    EXPECT_FALSE(Row(1)->senior->lock.Active());
    // The paid side adds its own rewards for the levels already reached, which takes the number
    // from 2 to 4.
    EXPECT_EQ(Page().waiting_text->Value(), "4");
}

TEST_F(BattlePassTest, IsntPaidTwiceWhenTheAnswerWasLost) {
    // No answer to a purchase is ever told in this test. Reconnecting asks for the whole state
    // again, and that answer must be enough to take the buy button away.
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Sent(C2S_MESSAGE_TYPE::BATTLEPASS_INFO.id), 1);
    game::Hear(S2C_MESSAGE_TYPE::BATTLEPASS_INFO, {.simple_info = {.is_senior = true, .exp = 150}});
    EXPECT_FALSE(Page().btn_senior->Visible());
}

TEST_F(BattlePassTest, CrownsAreAskedForOnceTheirPriceIsKnown) {
    constexpr int32_t buy = C2S_MESSAGE_TYPE::BATTLEPASS_LEVEL_BUY.id;
    const MainConfirmUI& question = *MainSceneCanvasUI::Instance()->confirmUI;
    // This press only raises the question on the main canvas; the request leaves with the
    // confirmation.
    Press(Page().btn_buy_gold_crown);
    ASSERT_TRUE(question.Visible());
    EXPECT_EQ(Sent(buy), 0);
    Press(question.btn_confirm);
    EXPECT_EQ(Sent(buy), 1);
}

TEST_F(BattlePassTest, AHeroIsChosenBeforeHeIsConfirmed) {
    constexpr int32_t choose = C2S_MESSAGE_TYPE::BATTLEPASS_SELF_SELECTED_HERO.id;
    Tell({.exp = 900, .self_selected_hero = -1});
    // The place where the way starts is settled on opening, so the screen is opened again after
    // the exp has jumped from 150 to 900.
    HallScreens::Held<BattlePassUI>()->Close();
    HallScreens::Held<BattlePassUI>()->Open();
    ASSERT_TRUE(Wait([] { return Row(9) != nullptr; })) << "it opens where the player stands";
    EXPECT_TRUE(Row(9)->lock_senior->Visible()) << "he may choose, but has to pay";
    Press(Row(9)->btn_addhero);
    BattlePassSelectHeroUI& choice = *Page().selectHeroUI;
    ASSERT_TRUE(Wait([&] { return RowsIn<BattlePassSelectHeroItem>(choice.Object()).size() == 3; }));
    // Nothing is selected yet, so there is nothing to confirm until one of the three heroes is
    // pressed.
    EXPECT_FALSE(choice.btn_sure->Interactable());
    Press(RowsIn<BattlePassSelectHeroItem>(choice.Object())[1]->hero_item_button);
    Press(choice.btn_sure);
    EXPECT_EQ(Sent(choose), 1);
    EXPECT_FALSE(choice.Visible());
    // The choice has closed on sending, without waiting. The row gets its hero from this answer,
    // where -1 gives way to 1.
    game::Hear(S2C_MESSAGE_TYPE::BATTLEPASS_UPDATE_INFO,
               {.simple_info = {.exp = 900, .self_selected_hero = 1}});
    EXPECT_FALSE(Row(9)->btn_addhero.Active());
    ASSERT_TRUE(Row(9)->senior->Visible());
    // The pass is still unpaid, so the button explains the hero instead of taking him.
    Press(Row(9)->senior->take_button);
    EXPECT_TRUE(Wait([] { return HallScreens::Held<HeroTipsUI>().Active(); })) << "who he is";
}

}  // namespace
}  // namespace game
