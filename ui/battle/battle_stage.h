#pragma once

#include "base/singleton.h"
#include "engine/core/ref.h"
#include "engine/render/paint_list.h"
#include "ui/battle/stage_part.h"
#include "ui/battle/stage_texts.h"

namespace engine {
class SceneObject;
}

namespace game {

// All that is seen of a battle in its scene, but for the screens. Main thread only:
//
//     BattleStage::Instance().Enter({.battle = start, .cameras = map->camera});
//     BattleStage::Instance().Update();  // in every frame of the battle
//     BattleStage::Instance().Exit();    // the picture stays
//     BattleStage::Instance().Clear();   // and is gone
class BattleStage : public tolvi::WorldSingleton<BattleStage>, public engine::Referable {
  public:
    void Enter(const StageStart& start);
    void Update();
    void Exit();
    void Clear();

  private:
    friend class StageDrawer;

    void Draw();
    void TakeGap() { has_missed_some_ = true; }

    engine::Ref<engine::SceneObject> root_;
    engine::PaintList above_;
    StageTexts texts_;
    bool is_entered_ = false;
    bool has_missed_some_ = false;  // of the battle, while nobody watched
};

}  // namespace game
