#pragma once

#include <vector>

#include "battle/commands/equipment/equipment.h"
#include "tests/ui/battle/hud_test.h"

// Battles that the tests of several folders play on.
namespace game {

// A training battle with gold, souls, three formulas and four heroes; enemies wait.
class WorkshopTest : public HudTest {
  protected:
    WorkshopTest() : WorkshopTest(Recorded("workshop")) {}

    static BattleHud& Hud() { return *BattleHud::Current(); }
    static PlayerInGameVO& Player() { return *PlayerInGameManager::GetPlayer(Me().session_id); }
    // Nothing else is in the backpack.
    void Give(const std::vector<int32_t>& ids) {
        Player().equipment_backpack.Clear();
        for (const int32_t id : ids) Player().equipment_backpack.Add(InGameShopManager::CreatEqipment(id));
        Player().RefreshEquipment();
        GoOn();
    }
    static std::vector<int32_t> Backpack() {
        std::vector<int32_t> ids;
        for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray())
            ids.push_back(item->equipment_config_id);
        return ids;
    }

    explicit WorkshopTest(const RecordedBattle& battle) : HudTest(battle, battle.frames - 1) {}
};

// Training with six heroes: three of them are a whole bond, others miss somebody.
class BondsTest : public WorkshopTest {
  protected:
    BondsTest() : WorkshopTest(Recorded("bonds")) {}
};

class DuelTest : public HudTest {
  protected:
    DuelTest() : HudTest(Recorded("pvp_won"), 900) {}
};

class SiegeTest : public HudTest {
  protected:
    SiegeTest() : HudTest(Recorded("bsyz_won"), 600) {}
};

}  // namespace game
