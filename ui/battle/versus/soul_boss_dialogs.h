#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "base/singleton.h"
#include "engine/math/fixed_vector.h"
#include "ui/battle/stage_part.h"

namespace game {

// A bubble with the words of a boss who stands beside the way of a duel. The bubble follows him.
struct SoulBossDialogItemCom {
    float height = 0;  // of the bubble above his feet
    std::string text;  // empty: it's silent
    float seconds = 0;
};

class SoulBossDialogs final : public StagePart, public tolvi::WorldSingleton<SoulBossDialogs> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Exit() override;

  private:
    void CreateSoulBossDialog(int32_t smid, engine::FixedVec3 place, engine::Fixed height);

    std::map<int32_t, SoulBossDialogItemCom> soul_boss_dialog_;  // by the boss
};

}  // namespace game
