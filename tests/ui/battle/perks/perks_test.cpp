#include <gmock/gmock.h>

#include "battle/commands/equipment/equipment.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/pvp_players.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/perks/hykes_chosed_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/perks/option_vote.h"

namespace game {
namespace {

TEST_F(WorkshopTest, WhatAPerkBringsWaitsForThePlayer) {
    Player().hykes_equip.Add(InGameShopManager::CreatEqipment(303));
    const Equipment item = InGameShopManager::CreatEqipment(303);
    Player().hykes_equip.Add(item);
    Player().RefreshScreen();
    GoOn();
    Press(Hud().hykes_ui->fetter_button);
    GoOn();
    const auto* row = RowIn<HykesEquipItem>(Hud().fetter_ui->gveFetterBasicListAdapter->Object());
    ASSERT_TRUE(row);
    Press(row->receive_button);
    GoOn();
    EXPECT_TRUE(Me().equipment_backpack.Contains(item)) << "the latest stands first";
    EXPECT_EQ(Me().hykes_equip.Count(), 1);
}

TEST_F(WorkshopTest, AllVoteOnABlessingAndOneOfThemComes) {
    PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();
    constexpr int32_t players[] = {1, 2};
    events.Init(1, tolvi::FixedArray<int32_t>(players), GameRandomEventType::god_bless);
    const std::vector<int32_t> offer = events.GetCurrentGodBlessList();
    ASSERT_GT(offer.size(), 1u);
    events.ChooseGodBless(2, offer[1]);
    GoOn();
    const OptionVote& vote = *Hud().optionVote;
    ASSERT_TRUE(vote.window_gob.Active()) << "it opens by itself";
    EXPECT_FALSE(vote.btn_choose->Interactable()) << "nobody votes by accident";
    EXPECT_THAT(vote.VotersFor(offer[1]), ::testing::ElementsAre(2)) << "before there was anything to see";
    events.ChooseGodBless(2, offer[0]);
    GoOn();
    EXPECT_THAT(vote.VotersFor(offer[0]), ::testing::ElementsAre(2));
    EXPECT_EQ(vote.items[0]->voters[0]->name_text->Value(), "晚舟");
    // A vote that never gets to the battle can be given again. This one doesn't know the command.
    Press(vote.items[0]->btn_choose);
    Press(vote.btn_choose);
    GoOn();
    EXPECT_TRUE(vote.btn_choose->Interactable());
    events.ChooseGodBless(1, offer[0]);
    GoOn();
    EXPECT_EQ(vote.Decision(), offer[0]) << "as soon as all have voted";
    GoOn(70);
    EXPECT_FALSE(vote.window_gob.Active());
}

TEST_F(DuelTest, NearTheEndThePlayerTakesOneOfThreeRewards) {
    const BattleHud& hud = *BattleHud::Current();
    const HykesSelectUI& panel = *hud.hykesSelectUI;
    auto& players = *PlayerInGameManager::GetInstance<PvpPlayerInGameManager>();
    for (const size_t reward : {0u, 1u, 2u}) {
        const int32_t gold = Me().gold().ToInt(), drops = Me().equipment_key.Count();
        const int32_t perks = HykesInGameManager::Instance().HykesCount(Me().session_id);
        players.PopupFinalReward();
        GoOn();
        ASSERT_TRUE(panel.Object().Active()) << "it opens by itself";
        EXPECT_FALSE(panel.choose_button->Interactable()) << "nothing is left of the last choice";
        EXPECT_FALSE(panel.hykes_items[3].Active());
        Press(panel.hykes_items[reward]->choose_button);
        Press(panel.choose_button);
        GoOn(120);  // until what falls has landed
        EXPECT_EQ(Me().gold().ToInt() >= gold + 160, reward == 0);
        EXPECT_EQ(Me().equipment_key.Count() > drops, reward == 1);
        EXPECT_EQ(HykesInGameManager::Instance().HykesCount(Me().session_id), perks + (reward == 2 ? 1 : 0));
        EXPECT_EQ(hud.hykesChosedUI.Active(), reward == 2) << "nobody has chosen which perk";
        EXPECT_FALSE(panel.Object().Active());
    }
}

}  // namespace
}  // namespace game
