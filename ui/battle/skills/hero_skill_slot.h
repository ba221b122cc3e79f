#pragma once

#include <cstdint>

#include "ui/battle/skills/skill_slot.h"

namespace game {

class BasicHero;
class HandSkillsUI;

// A hero who waits for the player with his skill. Touched, he casts it where it helps now; pulled, he aims
// it.
class HeroSkillSlot : public SkillSlot {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // His skill has a counter, whoever casts it.
    static constexpr int32_t who_counts = 609700;

    // -1: nobody.
    void InitData(int32_t hero_smid);
    int32_t HeroSmid() const { return hero_smid_; }

    Widget<SceneObject> silence_gob, freeze_gob;
    Widget<SceneObject> to_hero_gob;  // whom he helps since the last time
    Widget<Picture> to_hero_icon;
    // Which of several skills comes next, or what it still waits for.
    Widget<Text> state_text;
    Widget<HandSkillsUI> heroSkillUseUI;

  protected:
    void Use() override;
    void Explain() override;
    void Over(const BoardPoint& board) override;
    void Drop(const BoardPoint& board) override;
    void EndDrag() override;

  private:
    void ShowHelped(const BasicHero& hero);
    void ShowState(const BasicHero& hero);

    int32_t hero_smid_ = -1;
    bool is_counting_ = false;  // until then it can't be used
};
using GveHeroSkillUseItem = HeroSkillSlot;
using HeroSpellSkillOnDragItem = HeroSkillSlot;
using CWJUseSkillItem = HeroSkillSlot;
using DWUseSkillItem = HeroSkillSlot;

}  // namespace game
