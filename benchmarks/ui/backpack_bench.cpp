// A full backpack in a battle: 300 items are shown, sorted by their levels and scrolled through. What counts
// is the longest frame.
#include <algorithm>

#include "battle/commands/equipment/equipment.h"
#include "battle/players/player_in_game_manager.h"
#include "benchmarks/battle/battle_scene.h"
#include "benchmarks/ui/hud_battle.h"
#include "config/managers/items/shop_config_manager.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/level_filter.h"

namespace game {
namespace {

void FillBackpack(PlayerInGameVO& player, int items) {
    const std::vector<int32_t>& ids = ShopConfigManager::Instance().GetEquipmentDict().Keys();
    for (size_t i = 0; player.equipment_backpack.Count() < items; ++i) {
        player.equipment_backpack.Add(InGameShopManager::CreatEqipment(ids[i % ids.size()]));
    }
    player.RefreshEquipment();
}

void LongestFrame(benchmark::State& state) {
    HudBattle battle("equipment");
    const BattleHud& hud = *BattleHud::Current();
    FillBackpack(*PlayerInGameManager::GetPlayer(1), 300);
    HeroBigBackPackUI& backpack = *hud.equipment_big_bp_ui;
    for (auto _ : state) {
        double longest = 0;
        const auto frames = [&](int count) {
            for (int i = 0; i < count; ++i) longest = std::max(longest, battle.Frame());
        };
        backpack.Open();
        frames(3);
        for (const int32_t level : {2, 5, 0}) {
            backpack.level_filter->SetLevel(level);
            frames(3);
        }
        for (int i = 100; i >= 0; --i) {
            backpack.gveBigEquipmentGridAdapter->SetNormalizedPosition(i / 100.0);
            frames(1);
        }
        backpack.Close();
        frames(1);
        state.SetIterationTime(longest);
    }
}

BENCHMARK(LongestFrame)->Name("backpack/ours")->UseManualTime()->Iterations(5);
BENCHMARK(MayTake<16'000>)->Name("backpack/peer")->UseManualTime();

}  // namespace
}  // namespace game
