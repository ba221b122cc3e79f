#include "ui/battle_pass/unfilled_popups.h"

#include "engine/templates/fields.h"

namespace game {

FIELDS(BattlePassSeasonChallengeUI, txt_season_num, season_progress, battle_pass_level, current_exp, exp_bar,
       btn_close);
FIELDS(BattlePassGiftInfoUI, In(reward_parent, reward_template));

void BattlePassSeasonChallengeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&BattlePassSeasonChallengeUI::Close>(this));
}

}  // namespace game
