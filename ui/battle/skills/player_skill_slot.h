#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/players/player_skill_vo.h"
#include "net/messages/battle.h"
#include "ui/battle/skills/skill_slot.h"

namespace game {

struct GvePlayerSkillVO;

// The skill that the player has brought along himself. What he does with it depends on its kind.
class PlayerSkillSlot : public SkillSlot {
  public:
    // How it's used.
    enum class Kind : int32_t {
        Aimed,  // pulled onto the field: PlayerSkillOnDragItem
        Used,   // touched: PlayerSkillNOChangeItem
        Given,  // a card or an item is dropped on it: PlayerSkillChangeItem
        Shown,  // works by itself: PlayerSkillShowItem
    };

    void OnStep() override;

    // Hidden when he has none.
    void InitData();
    // A skill that he has only got for this battle, such as telling all heroes whom to attack. No mode has
    // one yet. It's always aimed, and doesn't rest.
    void SetLent(const GvePlayerSkillVO* skill);
    // Whether something can be given to it there, as it's a skill of this kind.
    bool Takes(const BoardPoint& point, PlayerSkillVO::Kind skill) const;
    // Uses it on a place of the bench, or an item.
    static void UseOn(int32_t target);
    static D2D_CommondVO CommandFor(int32_t target);

  protected:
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
