#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "base/make.h"
#include "base/published.h"
#include "battle/players/player_in_game_manager.h"
#include "net/messages/battle_records.h"

namespace game {

// Equipment or perks by level, from 0.
using DrawPools = std::vector<std::vector<int32_t>>;

// What modes take from the server's record that leave nothing of it out but formations.
PlayerStart FullStartOf(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player);
// What the level gives him to begin with, and asks for.
void TakeFromLevel(PlayerInGameVO& player);

// The same for who looks at the room.
PlayerRoomInfoVO RoomInfoOf(const S2C_RoomPlayerState& player);

// A player who draws heroes from cards, side by side with others.
class CoopPlayerInGameVO : public PlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player,
                   const S2C_FormationEquipCombineBattleInfo& formations = {});

    // What this player can draw in modes where bonds bring more than the mode has. Else empty.
    DrawPools player_random_equips, player_random_hykes;
    std::vector<int32_t> limit_dispatch_heroes;  // base heroes that mates can't hand over

    const std::vector<int32_t>& GetEquipPool(int32_t item_level) const override;
    std::vector<int32_t>* GetHykesPool(int32_t level) override;
    bool IsLimitDispatchHero(int32_t skin_id) const;
    // For tutorials, whatever the player has earned.
    void TutorialSetPopulationLevel(int32_t level);

  protected:
    void InitPools(const DrawPools& equips, const DrawPools& perks, const S2C_RoomPlayerState& player);
};

// A player of the prologue.
class SingleProloguePlayerInGameVO : public CoopPlayerInGameVO {
  public:
    // Tutorials may leave less than nothing.
    void SetGold(engine::Fixed value) override;
    void SetSoul(engine::Fixed value) override;
    void AddTo(StateDigest& digest) const override;

    IntList guide_add_heros;  // rewards of the guide, to be taken
};

// One who fights for points with many others.
class MGvePlayerInGameVO : public CoopPlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player);

    bool MayTakeFromMates(int32_t skin_id) const override { return !IsLimitDispatchHero(skin_id); }
};

// One who holds out against besiegers. Heroes are free there, but draws are not.
class BSYZPlayerInGameVO : public PlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player);
};

// A player who has all heroes in the hand, and a population that does not grow.
class HandPlayerInGameVO : public PlayerInGameVO {
  public:
    void SetPopulationData() override { SetPopulationLimit(FullPopulationLevelLimit()); }

  protected:
    // All that the player owns but for these base heroes.
    void AddAllHerosToBackpack(const S2C_RoomPlayerState& player, const std::vector<int32_t>& left_out = {});
};

class StoryPlayerInGameVO : public HandPlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player);

    int32_t FullPopulationLevelLimit() override;

  private:
    void AddAllBattleEquips();
};

class PvePlayerInGameVO : public HandPlayerInGameVO {
  public:
    void Construct(int32_t battle_level, GameMode game_mode, const S2C_RoomPlayerState& player);

    int32_t FullPopulationLevelLimit() override;

    // The heroes on the field and their pads, for the settlement.
    tolvi::Published<std::map<int32_t, int32_t>> pve_hero_dic;  // pads by skin
};

// The players of a room, as the server lists them.
class RoomPlayerInGameManager : public PlayerInGameManager {
  public:
    void InitData(int32_t battle_level, GameMode game_mode,
                  const std::vector<S2C_ReadyFinishPlayerState>& players);

  protected:
    using MakePlayer = std::function<engine::Shared<PlayerInGameVO>(int32_t battle_level, GameMode game_mode,
                                                                    const S2C_RoomPlayerState& player)>;
    RoomPlayerInGameManager(const PlayerRules& rules, MakePlayer make_player)
        : PlayerInGameManager(rules), make_player_(std::move(make_player)) {}

    template <class Player>
    static engine::Shared<PlayerInGameVO> MakeOne(int32_t battle_level, GameMode game_mode,
                                                  const S2C_RoomPlayerState& player) {
        return tolvi::Make<Player>(battle_level, game_mode, player);
    }

  private:
    const MakePlayer make_player_;
};

class SingleProloguePlayerInGameManager : public RoomPlayerInGameManager {
  public:
    SingleProloguePlayerInGameManager();
};
class MGvePlayerInGameManager : public RoomPlayerInGameManager {
  public:
    MGvePlayerInGameManager();
};
class BSYZPlayerInGameManager : public RoomPlayerInGameManager {
  public:
    BSYZPlayerInGameManager();
};
class StoryPlayerInGameManager : public RoomPlayerInGameManager {
  public:
    StoryPlayerInGameManager();
};
class PvePlayerInGameManager : public RoomPlayerInGameManager {
  public:
    PvePlayerInGameManager();
};

}  // namespace game
