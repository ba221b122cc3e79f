#include <gmock/gmock.h>

#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"

namespace game {
namespace {

TEST_F(WorkshopTest, AnItemIsPulledToTheMates) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Give({101});
    backpack.Open();
    GoOn();
    const auto* cell = RowIn<BigEquipBackPackItem>(backpack.gveBigEquipmentGridAdapter->Object());
    ASSERT_TRUE(cell);
    Drag(PixelOf(*cell), PixelOf(*Hud().shareButton));
    EXPECT_THAT(Backpack(), ::testing::IsEmpty());
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    EXPECT_EQ(players.GetShareEquipemntList(Me().is_blue_team).size(), 1u);
}

TEST_F(WorkshopTest, WhatAMateLeavesIsTakenOnce) {
    const Equipment item = Player().equipment_backpack[0];
    EquipShareUI::Share({item});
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
    Tap(PixelOf(*panel.heroShareItems[0]->face));
    Press(panel.receive_button);
    GoOn();
    EXPECT_THAT(Bench(), ::testing::Contains(602800));
}

}  // namespace
}  // namespace game
