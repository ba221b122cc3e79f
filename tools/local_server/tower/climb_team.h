#pragma once

#include <cstdint>
#include <vector>

#include "tools/local_server/players.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

class ServerTables;

// The heroes of a climb: who can join, who has joined, and what they wear.
class ClimbTeam {
  public:
    static constexpr int32_t colours = 4;  // of heroes

    ClimbTeam(TowerRecord& record, const Player& player, const ServerTables& tables);

    // ---- what the player does with them
    Played<S2C_TowerHeroSubstitution> Substitute(const C2S_TowerHeroSubstitution& heroes);
    // Sets which of the heroes fight.
    Played<S2C_IntArrHolder> SetLineUp(const C2S_TowerBattleArraySetting& wanted);
    Played<S2C_TowerEquipsSync> Wear(const C2S_TowerWear& piece);
    Played<S2C_TowerEquipsSync> TakeOff(const C2S_TowerUnwear& piece);
    Played<S2C_TowerEquipsSync> MovePiece(const C2S_TowerTransformEquip& piece);
    Played<S2C_TowerEquipsSync> Synthesise(const C2S_TowerEquipSynthesis& pieces);

    // ---- what the climb does
    void Meet();
    void Add(int32_t hero);
    void SetStars();
    // The bonuses of a hero's accessories, souls and skin in battles.
    std::vector<S2C_GveEquipBattle> AccessoriesOf(const S2C_TowerOwnedHeroInfo& hero) const;
    S2C_HeroSoulBattleItem SoulsOf(int32_t id, const S2C_TowerOwnedHeroInfo& hero) const;
    std::vector<int32_t> TriggersOf(const S2C_TowerOwnedHeroInfo& hero) const;
    int32_t ColourOf(int32_t hero) const;
    bool HasStyle(int32_t hero, int32_t style) const;
    std::vector<int32_t> FreeHeroes(int32_t colour) const;  // heroes of this colour who could still join

  private:
    bool StaysAway(int32_t hero) const;
    S2C_TowerEquipsSync Equipment() const { return {climb_.equips, climb_.choosed_heroes}; }

    TowerRecord& record_;
    S2C_TowerInfo& climb_;
    const Player& player_;
    const ServerTables& tables_;
};

}  // namespace game
