#pragma once

#include <string_view>

#include "base/singleton_component.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/reconnect_ui.h"
#include "ui/battle/hud/battle_controls_ui.h"
#include "ui/settlement/battle_result_ui.h"
#include "ui/start/loading_screens.h"

namespace game {

class BattleCleanUI;
class SettlementFinalDamageRankUI;
class StoryDialogueUI;

// What the canvases of all battles share. At most one is loaded. Each mode derives its own, and adds its
// screens to the fields.
class BattleCanvasUI : public tolvi::SingletonOnHierarchy<BattleCanvasUI, engine::View> {
  public:
    void ListFields(engine::FieldList& list) override;

    // Called before the scene changes: hides the canvas, and first the screens that must not be open when
    // it's shown again.
    virtual void StartSwtichScene();
    // Called once the scene is loaded.
    void SuccessSwtichScene();
    // An object by its path below the canvas, as tutorials name it. Null when there is none.
    SceneObject* BattleSceneFind(std::string_view path) const { return Object().Find(path); }
    // Some modes have canvases in front of this one. On the last one lie the windows that open in a battle.
    SceneObject& Foremost() const;

    Widget<SceneObject> battle_camera;  // the scene sets it
    Widget<BattleControlsUI> battleUI;
    Widget<StoryDialogueUI> storyDialogueUI;
    Widget<SettlementFinalDamageRankUI> settlementFinalDamageRankUI;
    Widget<BattleResultUI> battleResultUI;
    Widget<BattleCleanUI> battleCleanUI;
    Widget<ErrorUI> syncErrorUI;
    Widget<ReconnectUI> reconnectUI;
    Widget<LogoChaseFrameUI> logoChaseFrameUI;
    Widget<SceneObject> obj_loading;  // covers a battle that runs on without being watched
};

class TowerBattleSceneCanvasUI : public BattleCanvasUI {};

}  // namespace game
