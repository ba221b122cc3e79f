#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/constants/game_mode.h"

namespace game {

struct ItemInfo;
struct PlayerSkillConfigVO;
struct PlayerSkillLvUpVO;
struct S2C_BattleSkillShow;

// A skill that the player himself uses in battles. Some are learned for ever, others cost a card for each
// battle.
class BattleSkill {
  public:
    explicit BattleSkill(int32_t id);

    // Id of the skill for battles of this mode; -1 for none.
    static int32_t GetPlayerSkillID(GameMode mode);
    // Ids of all skills that can be chosen: the one in use first, then the best.
    static std::vector<int32_t> GetSkillList(GameMode mode);

    bool IsKnown() const { return config_ != nullptr; }
    bool IsCard() const;
    int32_t Cards() const;
    bool IsOwned() const;  // learned, or there is a card
    bool IsUsedIn(GameMode mode) const;
    int32_t Level() const;  // from 1
    bool IsOfHighestLevel() const;
    bool IsAwake() const;
    int32_t StepNow() const;  // the part of its table that its level has reached, from 0
    int32_t Rest() const;     // seconds between two uses

    std::string Name() const;
    std::string Kind() const;
    std::string Description() const;
    std::string Icon() const;  // address
    std::string Way() const;   // where it comes from; empty for one that he has, or when no table tells

  private:
    const PlayerSkillLvUpVO* Step(int32_t level, bool is_break) const;
    int32_t Rank() const;

    int32_t id_;
    const PlayerSkillConfigVO* config_;
    const S2C_BattleSkillShow* learned_;  // null for one that isn't, and for cards
    const ItemInfo* item_;
};

}  // namespace game
