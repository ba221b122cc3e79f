#pragma once

#include <cstdint>

#include "ui/battle/skills/skill_slot.h"

namespace game {

class BasicHero;
class HandSkillsUI;

// The skill of a hero who waits for the player. A touch casts it where it helps now; pulling it aims.
class HeroSkillSlot : public SkillSlot {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // The hero whose skill shows a counter also while he casts by himself.
    static constexpr int32_t who_counts = 609700;

    // Shows the skill of a hero; -1 for none.
    void InitData(int32_t hero_smid);
    int32_t HeroSmid() const { return hero_smid_; }

    Widget<SceneObject> silence_gob, freeze_gob;
    Widget<SceneObject> to_hero_gob;  // the hero who was helped last time
    Widget<Picture> to_hero_icon;
    // Which of several skills comes next, or what the skill still needs.
    Widget<Text> state_text;
    Widget<HandSkillsUI> heroSkillUseUI;

  protected:
    bool IsAimed() const override;
    void Use() override;
    void Explain() override;
    BoardPoint AimedAt(engine::Vec2 point) const override;
    void Over(const BoardPoint& board) override;
    void Drop(const BoardPoint& board) override;
    void EndDrag() override;

  private:
    void ShowHelped(const BasicHero& hero);
    void ShowState(const BasicHero& hero);
    void RefreshState();
    // Whether the hero leaves it to the player, and a touch would cast now.
    bool MayCast(const BasicHero& hero) const;

    int32_t hero_smid_ = -1;
    bool is_counting_ = false;  // until then it can't be used
};
using GveHeroSkillUseItem = HeroSkillSlot;
using HeroSpellSkillOnDragItem = HeroSkillSlot;
using CWJUseSkillItem = HeroSkillSlot;
using DWUseSkillItem = HeroSkillSlot;

}  // namespace game
