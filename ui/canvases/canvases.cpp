#include <algorithm>
#include <vector>

#include "engine/templates/fields.h"
#include "engine/ui/canvas.h"
#include "ui/canvases/battle_canvas_ui.h"
#include "ui/canvases/login_scene_canvas_ui.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/settlement/battle_clean_ui.h"
#include "ui/settlement/settlement_final_damage_rank_ui.h"
#include "ui/start/download_apk_ui.h"
#include "ui/start/user_login_ui.h"
#include "ui/story/story_dialogue_ui.h"

namespace game {

// Later fields lie in front of earlier ones.
FIELDS(LogoSceneCanvasUI, company_gob, In(login_gob, userLoginUI), logoProgressUI, updateNoticeUI,
       downloadPromptUI, downloadErrorUI, downloadApkUI, reconnectUI, declareUI, loginErrorUI, common_tips_ui,
       versionUI, memorySizeErrorUI);
FIELDS(LoginSceneCanvasUI, login_gob, logoStateUI);
FIELDS(BattleCleanSceneCanvasUI, logoStateUI, battleCleanUI, error_ui);
FIELDS(BattleCanvasUI, battleUI, storyDialogueUI, logoChaseFrameUI, Hidden(obj_loading),
       settlementFinalDamageRankUI, battleResultUI, battleCleanUI, syncErrorUI, reconnectUI);

void BattleCanvasUI::StartSwtichScene() {
    syncErrorUI.SetActive(false);
    reconnectUI.SetActive(false);
    logoChaseFrameUI.SetActive(false);
    Object().SetActive(false);
}

void BattleCanvasUI::SuccessSwtichScene() {
    battle_camera.SetActive(true);
    Object().SetActive(true);
    logoChaseFrameUI.SetActive(false);
}

SceneObject& BattleCanvasUI::Foremost() const {
    const std::vector<engine::Canvas*>& all = engine::Canvas::All();
    const auto last = std::find_if(all.rbegin(), all.rend(), [this](const engine::Canvas* canvas) {
        return &canvas->Object().Home() == &Object().Home();
    });
    return last != all.rend() ? (*last)->Object() : Object();
}

}  // namespace game
