#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/battle/hud/own_player_view.h"
#include "ui/battle/skills/hero_skill_slot.h"
#include "ui/battle/skills/player_skill_slot.h"

namespace game {

// All skills that the player uses by hand, at the right edge: his own, and those of heroes who don't cast by
// themselves.
class HandSkillsUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // Whose skill the player wants to use next. -1 nobody's.
    void Choose(int32_t hero_smid);

    Widget<PlayerSkillSlot> player_skill_item;
    Widget<GveConcentrateFireUI> concentrateFireUI;  // appears when the battle lends the player this skill
    std::array<Widget<HeroSkillSlot>, 9> heroSkillUseItems;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Arrange();

    std::vector<int32_t> heroes_;
    int32_t use_skill_hero_smid_ = -1;  // the latest
    bool is_below_vote_ = false;
};
using GveHeroSkillUseUI = HandSkillsUI;
using HeroUseSKillUI = HandSkillsUI;

}  // namespace game
