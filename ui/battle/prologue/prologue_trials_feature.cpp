// For --screen: each panel of a battle alone, over the recorded one.
#include "app/feature.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/shops/shop_ui.h"

namespace game {

namespace {

void ShowFetters(GveFetterUI& screen) {
    screen.OpenFetterUI();
}
void ShowPerks(HykesSelectUI& screen) {
    constexpr int32_t perks[] = {1, 2, 3};
    screen.Open(tolvi::FixedArray<int32_t>(perks));
    screen.OnSelectHykes(1);
}

constexpr TrialRow trials[] = {
    Trial<ShopUI>("single_prologue/shop_new_ui"),
    Trial<HeroBackPackUI>("single_prologue/hero_bp_ui"),
    Trial<EnemyIconUI>("single_prologue/enemyIconUI"),
    Trial<GveFetterUI, ShowFetters>("single_prologue/fetter_ui", "gve_won"),
    Trial<HykesSelectUI, ShowPerks>("single_prologue/hykesSelectUI"),
};

}  // namespace

namespace features {
extern const Feature prologue_trials{.trials = trials};
}

}  // namespace game
