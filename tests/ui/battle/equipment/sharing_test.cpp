#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/wearing.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/mates.h"

namespace game {
namespace {

TEST_F(WorkshopTest, AnItemIsPulledToTheMates) {
    Give({101});
    Hud().OpenEquipment(Wearing::Sort::usual);
    GoOn();
    ASSERT_TRUE(Seen("bigpackequip101"));
    Drag(PixelOf("bigpackequip101"), PixelOf(*Hud().shareButton));
    EXPECT_THAT(Backpack(), ::testing::IsEmpty());
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    EXPECT_EQ(players.GetShareEquipemntList(Me().is_blue_team).size(), 1u);
}

TEST_F(WorkshopTest, WhatAMateLeavesIsTakenOnce) {
    const Equipment item = Player().equipment_backpack[0];
    Mates::Share({item});
    GoOn();
    EXPECT_FALSE(Me().equipment_backpack.Contains(item));
    Press(Hud().shareButton->share_equip_button);
    GoOn();
    const EquipShareUI& panel = *Hud().equipShareUI;
    EXPECT_FALSE(panel.receive_button->Interactable());
    Tap(PixelOf(*panel.equipShareItems[0]->face));
    Press(panel.receive_button);
    GoOn();
    EXPECT_TRUE(Me().equipment_backpack.Contains(item));
    EXPECT_FALSE(panel.receive_button->Interactable()) << "it's gone";
    Tap(PixelOf(*panel.heroShareItems[0]->player_icon));  // which lies on his card
    Press(panel.receive_button);
    GoOn();
    EXPECT_THAT(Bench(), ::testing::Contains(602800));
    const int32_t slot = Me().hero_backpack.GetReadOnlyArray().IndexOf(602800);
    Tap(PixelOf(*Hud().hero_bp_ui->heroBackPackItems[static_cast<size_t>(slot)]->face));
    GoOn();
    EXPECT_THAT(Bench(), ::testing::Not(::testing::Contains(602800))) << "with a touch, as long as it's open";
}

TEST_F(WorkshopTest, WhoPlaysOnAloneTakesWhatLiesThere) {
    Mates::Share({Me().equipment_backpack[0]});
    GoOn();
    PlayerInGameManager::Instance()->PlayerQuitGame(PlayerInGameManager::Instance()->player_session_ids[1]);
    Player().RefreshScreen();
    GoOn();
    ASSERT_FALSE(Mates::CanShare());
    const size_t before = Backpack().size();
    Press(Hud().shareButton->share_equip_button);
    GoOn();
    Tap(PixelOf(*Hud().equipShareUI->equipShareItems[0]->face));
    Press(Hud().equipShareUI->receive_button);
    GoOn();
    EXPECT_EQ(Backpack().size(), before + 1);
}

TEST_F(DuelTest, OpponentsAreNoMatesInTrainingEither) {
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::pvp_train;
    EXPECT_FALSE(Mates::CanShare());
}

TEST_F(BondsTest, OfLeftHeroesThoseAreMarkedWhoMakeOneOnTheFieldStronger) {
    PlayerInGameManager& players = *PlayerInGameManager::Instance();
    const engine::Shared<BasicHero> hero =
        BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID.GetReadOnlyArray()[0]);
    constexpr int32_t of_nobody = 604800;
    for (const int32_t skin : {hero->skin_id, of_nobody}) players.AddShareHero(skin, Me().session_id);
    Hud().equipShareUI->Open();
    GoOn();
    const auto& left = Hud().equipShareUI->heroShareItems;
    EXPECT_TRUE(left[0]->face->raise_gob.Active());
    EXPECT_FALSE(left[1]->face->raise_gob.Active());
    EXPECT_FALSE(Hud().equipShareUI->equipShareItems[0]->marks.Active()) << "only of heroes";
}

}  // namespace
}  // namespace game
