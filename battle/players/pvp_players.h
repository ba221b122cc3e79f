#pragma once

#include <cstdint>
#include <vector>

#include "battle/players/room_players.h"

namespace game {

struct LuckyVO;

// A player who fights others. The heroes of the shop come from a pool that all players draw on, and now and
// then the first one is a lucky find, which suits those on the field.
class PvpPlayerInGameVO : public PlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player);

    tolvi::Cell<int32_t> current_lucky_value = -1;  // chance in percent
    tolvi::Cell<int32_t> next_lucky_need_num = 0;   // draws until the next one may come

    int32_t UpdateLucky(int32_t pop_level) override;
    // Of each kind one (ShopConfigManager::GetFinalShopVO), until the player has chosen.
    tolvi::ConcurrentList<int32_t> final_reward_id_list;
    tolvi::Cell<int32_t> final_reward_until = 0;  // frame
    // Whoever has not chosen in time gets any of them.
    void SetFinalRewardInfo();

    // What the random event of a duel brings: an item that was made for a hero of this colour among the
    // player's cards, or else of a lower one; and a blessing for whoever stands on this pad.
    void RandomEventAddExclusiveEquip(int32_t hero_colour);
    void RandomEventAddDiTaiBuff(int32_t ditai_config_id, int32_t ditai_index);

    // Against robots people are luckier.
    std::vector<int32_t> GetProbabilityCorrection(int32_t pop_level, int32_t orange_num) const override;

    void AddPopExp(int32_t exp) override;
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

  private:
    void ResetLuckyValue();
    void BaseUnderAttack(bool is_blue);

    const LuckyVO* lucky_ = nullptr;  // null: the table has none
};

class PvpPlayerInGameManager : public RoomPlayerInGameManager {
  public:
    PvpPlayerInGameManager();

    // Near the end everybody may choose a reward.
    void PopupFinalReward();
};

}  // namespace game
