#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/players/player_skill_vo.h"
#include "net/messages/battle_records.h"
#include "ui/battle/skills/skill_slot.h"

namespace game {

struct GvePlayerSkillVO;

// The skill that the player has brought into the battle. How he uses it depends on its kind.
class PlayerSkillSlot : public SkillSlot {
  public:
    // How the player uses the skill.
    enum class Kind : int32_t {
        Aimed,  // pulled onto the field: PlayerSkillOnDragItem
        Used,   // touched: PlayerSkillNOChangeItem
        Given,  // a card or an item is dropped on it: PlayerSkillChangeItem
        Shown,  // works by itself: PlayerSkillShowItem
    };

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Shows the player's skill; hides when he has none.
    void InitData();
    // Sets a skill that the player only has in this battle, such as telling all heroes whom to attack. No
    // mode lends one yet. Such a skill is always aimed, and needs no rest.
    void SetLent(const GvePlayerSkillVO* skill);
    // Whether something that is dropped at this point is for the skill, as that is of this kind.
    bool Takes(const BoardPoint& point, PlayerSkillVO::SKILL_TYPE skill) const;
    // Lights up below a card or an item that the skill takes.
    void ShowTaking(bool is_taking);
    // Whether the skill can't be used yet.
    static bool Rests();
    // Uses the skill on a place of the bench, or on an item.
    static void UseOn(int32_t target);
    static D2D_CommondVO CommandFor(int32_t target);

    Widget<Text> player_skill_name;
    Widget<SceneObject> can_change_gob;
    Widget<Text> tishi;  // what happens if it's dropped there; red while the skill rests

  protected:
    bool IsAimed() const override { return WhatIsAimed().has_value(); }
    void Use() override;
    void Explain() override;
    void Over(const BoardPoint& board) override;
    void Drop(const BoardPoint& board) override;
    void EndDrag() override;

  private:
    struct Aim {
        int32_t damage_type = 0;  // 0 helps heroes
        int32_t range = 0;
    };
    std::optional<Aim> WhatIsAimed() const;

    Kind kind_ = Kind::Shown;
    const GvePlayerSkillVO* gve_player_skill_ = nullptr;
};
using GveConcentrateFireUI = PlayerSkillSlot;
using BattlePlayerSkillItem = PlayerSkillSlot;

}  // namespace game
