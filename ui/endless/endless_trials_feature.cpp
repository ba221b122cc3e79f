// For --screen: the handbook of alchemy, half of it known, and the enemies of a battle.
#include "app/feature.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "battle/loop/battle_user_db_manager.h"
#include "ui/endless/alchemy_hand_book_ui.h"
#include "ui/endless/endless_enemy_ui.h"

namespace game {

namespace {

void ShowHalfOfIt(AlchemyHandBookUI&) {
    S2C_EGVEAlchemyInfo own;
    own.alchemy_level = 2;
    own.alchemy_exp = 160;
    own.alchemy_map = {{9001, 12}, {9002, 5}, {9004, 1}};
    Store<CampaignProgress>().SetEndlessInfo(own);
    EVENT_DEFINE::ENDLESS_UPDATA.Raise();
}
void ShowLevels(AlchemyHandBookUI& handbook) {
    ShowHalfOfIt(handbook);
    handbook.level_button->clicked.Raise();
}

void ShowEnemies(EndlessEnemyUI& screen) {
    screen.Open(BattleUserDBManager::Instance().userDB.battle_level);
}

constexpr TrialRow trials[] = {
    Trial<AlchemyHandBookUI, ShowHalfOfIt>("test/alchemy_handbook"),
    Trial<AlchemyHandBookUI, ShowLevels>("test/alchemy_levels"),
    Trial<EndlessEnemyUI, ShowEnemies>("gve/enemies", "gve_won"),
};

}  // namespace

namespace features {
extern const Feature endless_trials{.trials = trials};
}

}  // namespace game
