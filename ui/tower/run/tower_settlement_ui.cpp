#include "ui/tower/run/tower_settlement_ui.h"

#include "engine/templates/fields.h"

namespace game {

FIELDS(TowerSettlementUI, battleCleanUI);

}  // namespace game
