#pragma once

#include "base/singleton_component.h"
#include "ui/base/message_dialogs.h"
#include "ui/start/loading_screens.h"

namespace game {

class BattleCleanUI;

// The canvas of the scene to which players come when they log out in the hall.
class LoginSceneCanvasUI : public tolvi::SingletonOnHierarchy<LoginSceneCanvasUI, engine::View> {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<SceneObject> login_gob;
    Widget<LogoStateUI> logoStateUI;
};

// The canvas of the scene between the hall and a battle.
class BattleCleanSceneCanvasUI : public tolvi::SingletonOnHierarchy<BattleCleanSceneCanvasUI, engine::View> {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<LogoStateUI> logoStateUI;
    Widget<BattleCleanUI> battleCleanUI;  // on the way back
    Widget<ErrorUI> error_ui;
};

}  // namespace game
