#pragma once

#include <cstdint>

#include "battle/players/player_skill_vo.h"
#include "ui/battle/skills/skill_slot.h"

namespace game {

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
    // Whether something can be given to it there, as it's a skill of this kind.
    bool Takes(const BoardPoint& point, PlayerSkillVO::Kind skill) const;
    // Uses it on a place of the bench, or an item.
    static void UseOn(int32_t target);
    static std::vector<int32_t> CommandFor(int32_t target);

  protected:
    void Use() override;
    void Explain() override;
    void Over(const BoardPoint& board) override;
    void Drop(const BoardPoint& board) override;
    void EndDrag() override;

  private:
    Kind kind_ = Kind::Shown;
};

}  // namespace game
