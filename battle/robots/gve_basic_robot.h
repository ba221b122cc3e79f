#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "battle/loop/state_digest.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/robots/robot.h"
#include "config/records/robots.h"

namespace game {

// Plays side by side with people, after a plan from `robot_config`: it collects the heroes of the plan on
// their pads, merges them, and spends what is left on equipment, challenges and whatever helps the others. In
// each frame it looks at one thing, so a round takes it a second.
class GveBasicRobot final : public Robot {
  public:
    // The heroes of its plan stand on the pads from this one on.
    GveBasicRobot(const PlayerInGameVO& player, const GveBotConfigVO& plan, int32_t first_pad);

    void Update();
    void AddTo(StateDigest& digest) const;

  private:
    struct View;  // what it sees of its own side

    // What it does only at times.
    enum Habit : size_t {
        draw_heroes,
        raise_population,
        sort_equipment,
        choose_perk,
        buy_shared_hero,
        wish_heroes,
        raise_soul_shop,
        challenge_gold,
        challenge_soul,
        challenge_equipment,
        buy_soul_buff,
        buy_box,
        buy_gold_tower,
        habits
    };
    static constexpr int32_t never = -1;
    // Whether it's time for it. Then it is only after so many frames again.
    bool IsTimeFor(Habit habit, int32_t interval);

    // In the order of a round.
    void CheckPopLevelUp(const View& view);
    void CheckRefreshHeroShop(const View& view);
    void CheckEquipBackpack(const View& view);
    void CheckHykes(const View& view);
    void CheckBuyShareHero(const View& view);
    void CheckNeedHero(const View& view);
    void CheckSoulLevelUp(const View& view);
    void CheckChanllenge(const View& view);
    void CheckSoulBuff(const View& view);
    void CheckBuyEquipBox(const View& view);
    void CheckBuyGoldTower(const View& view);
    void CheckBuyHero(const View& view);
    void CheckBackpackHero(const View& view);
    int32_t PadFor(const View& view, const GveBotHeroConfigVO& planned) const;
    void CheckLoadEquip(const View& view);
    void CheckEquipSynthesis(const View& view);
    void CheckShareHero(const View& view);
    void CheckShareEquip(const View& view);

    bool IsShareStoppedByWave(const View& view) const;
    // Of its own offers, the one to leave to this player; nothing when he has no use for any.
    std::optional<int32_t> OfferFor(const View& view, const PlayerInGameVO& mate, int32_t offer) const;
    void TryShareEquipmentForPlayer(const View& view) const;

    const GveBotConfigVO& plan_;
    const int32_t first_pad_;
    std::array<int32_t, habits> next_{};  // frames
    int32_t special_hero_;                // until it has this one it buys no other; -1 none
    std::vector<int32_t> equips_;         // kinds to be worn, the last one first
    bool merges_equips_ = false;
    int32_t share_wait_ = 0;  // frames until new heroes are drawn, after an offer to the others
    int32_t next_share_ = 0;  // of equipment; 0: not yet
};

}  // namespace game
