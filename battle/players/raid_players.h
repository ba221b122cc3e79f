#pragma once

#include <cstdint>
#include <vector>

#include "battle/players/room_players.h"
#include "battle/raid/raid_records.h"
#include "net/messages/raid_records.h"

namespace game {

struct PhaseBattleVO;

// A player of a raid.
class RaidPlayerInGameVO : public PlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RaidReadyFinishPlayer& player);

    tolvi::Cell<RaidPlayerColor> player_color = RaidPlayerColor::NONE;

    // Buys a debuff for the bosses of the room, now and then: any of them but the last, and the last one,
    // too.
    bool CanAddDebuffToBoss() const;
    int32_t DebuffPrice() const;
    int32_t next_add_debuff_to_boss() const { return next_add_debuff_to_boss_; }  // frame
    void AddDebuffToBoss();

    // Some heroes can't be had from mates: they are spent.
    bool IsPolluteHeroes(int32_t skin_id) const;
    bool MayTakeFromMates(int32_t skin_id) const override { return !IsPolluteHeroes(skin_id); }
    // Whether the player has not brought this hero himself, and is asked before he takes it.
    bool IsNeedConfirmBuyShareHero(int32_t skin_id) const;

    // Bosses with a colour are hurt only by those who have it.
    bool CanMakeDamage(int32_t enemy_type, int32_t enemy_color) override;
    // What a task brings.
    void ApplyRuntimeTriggers(const std::vector<int32_t>& types, const std::vector<int32_t>& ids);
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

  private:
    std::vector<int32_t> pollute_heroes_, battle_heroes_;  // base heroes
    tolvi::Cell<int32_t> next_add_debuff_to_boss_ = 0;
    const PhaseBattleVO* phase_battle_ = nullptr;
};

class RaidPlayerInGameManager : public PlayerInGameManager {
  public:
    RaidPlayerInGameManager();

    void InitData(int32_t battle_level, GameMode game_mode,
                  const std::vector<S2C_RaidReadyFinishPlayer>& players);
    // Whether the player was there and has left.
    bool IsQuitGame(int32_t session_id) const {
        return IsBePlayer(session_id) && !player_session_ids.Contains(session_id);
    }
};

}  // namespace game
