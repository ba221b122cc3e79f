#pragma once

#include <cstdint>
#include <optional>

#include "battle/loop/state_digest.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/robots/robot.h"
#include "engine/core/callback.h"

namespace game {

// Plays where two sides fight. At times it weighs all that it could do with its money and its cards, by the
// scores of `robot_config`, and does the best of it. It merges heroes and cares for their equipment all the
// while. Whatever is refused it tries again: it never hears of it.
class PvpBasicRobot final : public Robot {
  public:
    // Seats from 0, as the battle has them.
    PvpBasicRobot(const PlayerInGameVO& player, int32_t site);
    ~PvpBasicRobot();

    void Update();
    void AddTo(StateDigest& digest) const;

  private:
    struct View;  // what it sees of its own side

    int32_t ReactionTime() const;

    // The best that it could do; without arguments when that is nothing.
    D2D_CommondVO UpdateCurrentScore(const PlayerInGameVO& player) const;
    std::optional<int32_t> FreePad(const View& view) const;
    void HeroLevelUp(const PlayerInGameVO& player) const;
    void HeroInBattleGround(engine::Ref<BasicHero> hero);
    void AllHeroLoadEquipment(PlayerInGameVO& player);
    void ChooseEquip(const PlayerInGameVO& player) const;
    void LoadEquipment(const PlayerInGameVO& player);
    bool Accepts(int32_t equipment_config_id, const HeroDataVO& hero);
    void Vote() const;

    const int32_t robot_level_, site_;
    const GameMode mode_;
    // Frames. What is due in one that is over is never done.
    int32_t next_do_action_, votes_at_ = -1;
    bool all_hero_need_load_equipment_ = false;
    // Once an item has suited a hero, all take all, until one is worn by LoadEquipment.
    bool load_equip_score_ = false;
};

}  // namespace game
