#pragma once

#include "ui/settlement/battle_clean_ui.h"
#include "ui/tower/tower_screen.h"

namespace game {

// The result of a battle as a page of the tower. Climbs use TowerBattleResultUI instead.
class TowerSettlementUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<BattleCleanUI> battleCleanUI;
};

}  // namespace game
