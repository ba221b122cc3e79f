// For --screen: a task, and what else guides can say in a battle, all at once.
#include "app/feature.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/hud/battle_ui.h"

namespace game {

namespace {

void ShowHints(BattleUI& hud) {
    TutorialDBManager::is_on = true;
    GuideManager::Instance().RunBattle(2, GuideGameMode::single_prologue);
    for (const char* id : {"showborder_item", "showarrow_card1", "showarrow_full"})
        EVENT_DEFINE::GUIDE_UI_SHOW.Raise(GuideGameMode::single_prologue, 0, id);
    EVENT_DEFINE::GUIDE_SET_TASK.Raise("settask_call");
    // As if the player had taken a hero from the bench whose place is planned.
    const std::span<const BattleField::Pad> pads = BattleField::Instance().Pads();
    if (!pads.empty())
        EVENT_DEFINE::ARROWGUIDE_START_RECTTRANSFORM.Raise(hud.hero_bp_ui->heroBackPackItems[1]->Object(),
                                                           pads.back().place);
}

constexpr TrialRow trials[] = {
    Trial<BattleUI, ShowHints>("test/hints", "single_prologue"),
};

}  // namespace

namespace features {
extern const Feature guides_trials{.trials = trials};
}

}  // namespace game
