#include "app/feature.h"
#include "ui/battle/hud/battle_ui.h"

// The panels of equipment and what is made of it, over a training battle where players have all of it.
namespace game {

namespace {

void ShowSmelting(EquipSynthesisMainUI& screen) {
    screen.SetPage(1);
}

void ShowSouls(EquipAndSoulShopUI& screen) {
    screen.SetChosedUI(1);
}
void ShowTowers(EquipAndSoulShopUI& screen) {
    screen.SetChosedUI(2);
}

constexpr std::string_view workshop = "workshop";
constexpr TrialRow trials[] = {
    Trial<BattleUI>("gve/hud", workshop),
    Trial<EquipSynthesisMainUI>("gve/equipSynthesisMainUI", workshop),
    Trial<EquipSynthesisMainUI, ShowSmelting>("gve/smeltEquipmentPopUI", workshop),
    Trial<EquipAndSoulShopUI>("gve/equipShopUI", workshop),
    Trial<EquipAndSoulShopUI, ShowSouls>("gve/soulShopUI", workshop),
    Trial<EquipAndSoulShopUI, ShowTowers>("gve/goldTowerUI", workshop),
    Trial<SpecialShopUI>("gve/specialShopUI", workshop),
};

}  // namespace

namespace features {
extern const Feature equipment{.trials = trials};
}

}  // namespace game
