// For --screen: what the story says and shows in a battle.
#include "app/feature.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/tutorials/story_dialogue_events.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "ui/story/story_dialogue_ui.h"
#include "ui/story/story_next_level_ui.h"

namespace game {

namespace {

void ShowFirstVictory(StoryBattleSceneCanvasUI& canvas) {
    Store<FunctionOpening>().story_open_max_chapter = 1;
    canvas.OpenNextLevel(1);
}
void ShowSomebodySpeaking(StoryDialogueUI& screen) {
    screen.Object().SetActive(true);
    EVENT_DEFINE::STORYDIALOGUE_UI_SHOW.Raise("dialogue_1_2");
}
void ShowWhatIsMeant(StoryDialogueUI& screen) {
    screen.Object().SetActive(true);
    const auto& config = StoryDialogueConfigManager::Instance();
    if (const auto* border = config.GetShowBorderDataByID("showborder_1_gate")) screen.ShowBorder(*border);
    if (const auto* arrow = config.GetShowArrowDataByID("showarrow_1_gate")) screen.ShowArrow(*arrow);
}

constexpr TrialRow trials[] = {
    Trial<StoryDialogueUI, ShowWhatIsMeant>("story/pointing"),
    Trial<StoryBattleSceneCanvasUI, ShowFirstVictory>("test/story_next_level"),
    Trial<StoryDialogueUI, ShowSomebodySpeaking>("test/story_dialogue"),
};

}  // namespace

namespace features {
extern const Feature story_trials{.trials = trials};
}

}  // namespace game
