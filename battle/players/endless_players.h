#pragma once

#include <cstdint>

#include "battle/players/room_players.h"
#include "net/messages/endless_records.h"

namespace game {

// What players bring into an endless battle beside the rest.
struct EndlessBelongings {
    tolvi::OrderedMap<int32_t, S2C_AlchemyBattleInfo> alchemy;  // by session id
    tolvi::OrderedMap<int32_t, S2C_EndlessGVERoomKeyInfo> keys;
};

// A player of the endless mode, who makes equipment by alchemy. The keys that opened the room, and the level
// itself, put burdens upon everybody.
class EndlessPlayerInGameVO : public CoopPlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player,
                   const EndlessBelongings& belongings);

    // All clients agree that replays and training know no such limits.
    bool MayTakeFromMates(int32_t skin_id) const override {
        return game_mode != GameMode::endless || !IsLimitDispatchHero(skin_id);
    }

    // With which the room was opened. Never changes, so screens may read it.
    tolvi::OrderedMap<int32_t, S2C_EndlessGVERoomKeyInfo> endless_key_info_dict;
    bool HasKey() const;

  private:
    void InitAlchemy(const EndlessBelongings& belongings);
    void AddBurden(int32_t kind, int32_t trigger_id);
};

class EndlessPlayerInGameManager : public RoomPlayerInGameManager {
  public:
    EndlessPlayerInGameManager();

    void InitData(int32_t battle_level, GameMode game_mode,
                  const std::vector<S2C_ReadyFinishPlayerState>& players, EndlessBelongings belongings);

  private:
    EndlessBelongings belongings_;
};

}  // namespace game
