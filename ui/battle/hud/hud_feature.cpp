#include "app/feature.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/hud/scene_animator.h"
#include "ui/battle/shops/battle_buy_vip_ui.h"

namespace game {

namespace {

constexpr double long_enough = 3600;  // seconds, to look at it

void ShowExp(SceneAnimator& message) {
    message.Init("", "show", "+2", long_enough);
}
void ShowLevelUp(PopLevelUpSceneAnimator& message) {
    message.SetSteps({80, 20, 0, 0}, {60, 30, 10, 0});
    message.Init("", "show", "+2", long_enough);
}

void ShowCharging(EnergyBarUI& bar) {
    bar.energy_gob.SetActive(true);
    bar.own_shandian.SetActive(true);
}

constexpr HallScreenRow screens[] = {HallScreen<BattleBuyVipUI>("battle/buy_vip", "battleBuyVipUIRoot")};
constexpr TrialRow trials[] = {
    // Modes that share the hud. Those with one of their own have such an address by their canvas.
    Trial<BattleUI>("pvp/hud"),
    Trial<BattleUI>("angle_and_demon/hud", "angels_won"),
    Trial<EnergyBarUI, ShowCharging>("pvp/energy", "pvp_won"),
    Trial<BattleUI>("mgve/hud"),
    Trial<BattleUI>("endless/hud"),
    Trial<BattleUI>("bsyz/hud"),
    // By these addresses the PopulationBlock takes them from the pool.
    Trial<SceneAnimator, ShowExp>("FX/UI_texiao/song_ge_tan_zi2"),
    Trial<PopLevelUpSceneAnimator, ShowLevelUp>("FX/UI_texiao/song_ge_tan_zi"),
};

}  // namespace

namespace features {
extern const Feature hud{.screens = screens, .trials = trials};
}

}  // namespace game
