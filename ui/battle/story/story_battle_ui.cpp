#include "ui/battle/story/story_battle_ui.h"

#include <utility>

#include "app/stores/progress/story_db_manager.h"
#include "app/text/text_of.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/story/enemies_to_come.h"
#include "ui/battle/story/story_maps.h"
#include "ui/story/story_next_level_ui.h"

namespace game {

void StoryBattleUI::ListFields(engine::FieldList& list) {
    BenchBattleUI::ListFields(list);
    list.Add(NAMED_FIELDS(storyEnemyBarUI, storyHerosBasicListAdapter, btn_next_reward, smallmapUI,
                          Hidden(button_open_smallmap), mapUI));
}

void StoryBattleUI::OnShow() {
    bench = storyHerosBasicListAdapter;
    BenchBattleUI::OnShow();
    Listen(btn_next_reward, Bind<&StoryBattleUI::OpenNextReward>());
    Listen(button_open_smallmap, Bind<&StoryBattleUI::OnOpenSmallMap>(this));
    using namespace EVENT_DEFINE;
    Listen(STORYBATTLE_OPEN_MAP, Bind<&StoryBattleUI::OnOpenMap>(this));
    Listen(STORYBATTLE_OPEN_SMALLMAP, Bind<&StoryBattleUI::OnOpenSmallMap>(this));
    Listen(STORYBATTLE_CLOSE_SMALLMAP, Bind<&StoryBattleUI::OnCloseSmallMap>(this));
}

// The small map makes room for panels of heroes, which open in the same place.
void StoryBattleUI::OnStep() {
    BenchBattleUI::OnStep();
    if (HasSidePanel()) {
        is_map_aside_ |= smallmapUI.Active();
        smallmapUI.SetActive(false);
    } else if (std::exchange(is_map_aside_, false)) {
        smallmapUI.SetActive(true);
    }
}

// What the player still reads of his heroes' things makes room for the fight.
void StoryBattleUI::OnBegin() {
    BenchBattleUI::OnBegin();
    if (HasBackpackOpen()) equipment_big_bp_ui->Close();
    battleAllTipsUI->Close();
    operationUI->take_back_button.SetActive(false);
}

void StoryBattleUI::SetSpeed(int32_t speed) {
    const bool may_hurry = StoryDBManager::Instance().IsCanSpeed() || !StoryDBManager::IsSpeedSold();
    if (speed > 1 && !may_hurry) return UIUtils::ShowError(TextOf("SYSTEM_TIPS_1004"));
    BenchBattleUI::SetSpeed(speed);
    EVENT_DEFINE::STORYDIALOGUE_SET_FRAME_RATE.Raise(speed);
}

void StoryBattleUI::OpenNextReward() {
    if (const auto* canvas = StoryBattleSceneCanvasUI::Instance()) canvas->storyNextRewardUI->Open();
}

// ---- the maps: one of them is seen, or the button for the small one

void StoryBattleUI::OnOpenMap() {
    mapUI->Open();
}

void StoryBattleUI::OnOpenSmallMap() {
    smallmapUI->Open();
    button_open_smallmap.SetActive(false);
}

void StoryBattleUI::OnCloseSmallMap() {
    button_open_smallmap.SetActive(true);
}

}  // namespace game
