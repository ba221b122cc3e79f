#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "ui/battle/hud/own_player_view.h"
#include "ui/battle/skills/hero_skill_slot.h"
#include "ui/battle/skills/player_skill_slot.h"

namespace game {

class BasicHero;
struct BoardPoint;

// All skills that the player uses by hand, at the right edge: his own, and those of heroes who don't cast by
// themselves.
class HandSkillsUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // For skills that are cast on another hero: the next touch on a pad says on whom. Called again for the
    // same hero, he finds his target himself.
    void Choose(int32_t hero_smid);

    Widget<PlayerSkillSlot> player_skill_item;
    Widget<GveConcentrateFireUI> concentrateFireUI;  // appears when the battle lends the player this skill
    std::array<Widget<HeroSkillSlot>, 9> heroSkillUseItems;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Arrange();
    // Shows the tip, and lets the next touch on the field choose who gets the skill.
    void AwaitTarget(const BasicHero& hero, std::string_view tip);
    bool CastAt(const BoardPoint& point);

    std::vector<int32_t> heroes_;
    int32_t use_skill_hero_smid_ = -1;  // the latest
};
using GveHeroSkillUseUI = HandSkillsUI;
using HeroUseSKillUI = HandSkillsUI;

}  // namespace game
