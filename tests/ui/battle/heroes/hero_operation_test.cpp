#include "battle/commands/equipment/equipment.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/heroes/hero_operation_ui.h"

namespace game {
namespace {

TEST_F(WorkshopTest, SixPlacesOfAHeroHaveRoomInHisPanel) {
    const int32_t smid = Me().heroInBattleSMID[0];
    InGameShopManager::UpdateHeroEquipMax(Me().session_id, smid, 2);
    HeroOperationUI& panel = *Hud().operationUI;
    panel.Open(smid);
    GoOn();
    const auto area = [](const auto& widget) { return engine::Area::Of(widget->Object())->ScreenRect(); };
    for (const auto& place : panel.operationEquipItems) {
        ASSERT_TRUE(place.Active());
        EXPECT_TRUE(area(panel.face).x <= area(place).x &&
                    engine::Area::Of(*panel.card_gob)->ScreenRect().Contains(area(place).Center()));
        EXPECT_FALSE(area(place).Overlaps(area(panel.btn_show_buff)));
    }
}

}  // namespace
}  // namespace game
