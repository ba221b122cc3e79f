#pragma once

#include <cstdint>

#include "battle/players/room_players.h"

namespace game {

struct VipPrivilegeVO;

// A player of the co-operative mode. Whoever has no VIP card sees what it would have brought by now, and gets
// it with the card.
class GvePlayerInGameVO : public CoopPlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player);

    tolvi::Cell<engine::Fixed> vip_preview_gold, vip_preview_soul;
    tolvi::Published<Equipment> vip_preview_equipment;

    bool MayTakeFromMates(int32_t skin_id) const override;
    void UpdateSoul() override;
    void UpdateWave(int32_t wave) override;
    void UpdateVipResourcePreviewByEnemyDead(engine::Fixed gold);
    void VipResourceReceive();
    void AddTo(StateDigest& digest) const override;

  private:
    // Calls it with each privilege of this kind that the first VIP card has and the player lacks.
    template <class Use>
    void ForEachPreview(VIP_PRIVILEGE_TYPE type, const Use& use) const;
};

class GvePlayerInGameManager : public RoomPlayerInGameManager {
  public:
    GvePlayerInGameManager();
};

}  // namespace game
