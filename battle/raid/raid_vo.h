#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string_view>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "battle/loop/state_digest.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/raid/raid_records.h"
#include "battle/raid/raid_state.h"

namespace game {

struct PhaseBattleVO;

// Which phase of a raid a room plays. Phases count from 0 here, and from 1 in the names of classes.
struct RaidRoom {
    int32_t level = 0;
    int32_t phase = 0;
    int32_t difficulty = 0;
    int32_t room_index = 0;
    std::vector<int32_t> room_states;  // RaidRoomState by room

    bool IsLive(int32_t room) const {
        return room >= 0 && static_cast<size_t>(room) < room_states.size() &&
               room_states[static_cast<size_t>(room)] == static_cast<int32_t>(RaidRoomState::STARTED);
    }
    int32_t RoomCount() const { return static_cast<int32_t>(room_states.size()); }
};

// The own fight of a room: each phase derives a machine with its states. Lost when too many enemies have been
// alive for too long.
class RaidBasicVO : public RaidMachine {
  public:
    static constexpr std::string_view STATE_RAID_IDLE = "STATE_RAID_IDLE";
    static constexpr std::string_view STATE_RAID_P_1 = "STATE_RAID_P_1";
    static constexpr std::string_view STATE_RAID_L_1_P_2 = "STATE_RAID_L_1_P_2";
    static constexpr std::string_view STATE_RAID_L_2_P_2 = "STATE_RAID_L_2_P_2";
    static constexpr std::string_view STATE_RAID_P_3_DAMAGE_BOSS = "STATE_RAID_P_3_DAMAGE_BOSS";
    static constexpr std::string_view STATE_RAID_BOSS_CLONE = "STATE_RAID_P_3_BOSS_CLONE";
    static constexpr std::string_view STATE_RAID_P_3_2_BOSS = "STATE_RAID_P_3_2_BOSS";
    static constexpr std::string_view STATE_RAID_P_3_3_BOSS = "STATE_RAID_P_3_3_BOSS";
    static constexpr std::string_view STATE_RAID_L_2_P_3_IDLE = "STATE_RAID_L_2_P_3_IDLE";
    static constexpr std::string_view STATE_RAID_L_2_P_3_2_BOSS = "STATE_RAID_L_2_P_3_2_BOSS";
    static constexpr std::string_view STATE_RAID_L_2_P_3_3_BOSS = "STATE_RAID_L_2_P_3_3_BOSS";
    static constexpr std::string_view STATE_RAID_L_3_P_2_BOSS = "STATE_RAID_L_3_P_2_BOSS";
    static constexpr std::string_view STATE_RAID_L_3_P_3_2_BOSS = "STATE_RAID_L_3_P_3_2_BOSS";
    static constexpr std::string_view STATE_RAID_L_3_P_3_2_VOTING = "STATE_RAID_L_3_P_3_2_VOTING";
    static constexpr std::string_view STATE_RAID_L_3_P_3_3_BOSS = "STATE_RAID_L_3_P_3_3_BOSS";
    static constexpr std::string_view STATE_RAID_L_3_P_3_3_BOSS_CLONE = "STATE_RAID_L_3_P_3_3_BOSS_CLONE";
    static constexpr std::string_view STATE_RAID_L_4_P_1_BOSS = "STATE_RAID_L_4_P_1_BOSS";
    static constexpr std::string_view STATE_RAID_VOTE_ENEMY = "STATE_RAID_VOTE_ENEMY";
    static constexpr std::string_view STATE_RAID_VOTE_BUFF = "STATE_RAID_VOTE_BUFF";
    static constexpr std::string_view STATE_RAID_L_4_P_3_BOSS = "STATE_RAID_L_4_P_3_BOSS";
    static constexpr int32_t SINGLE_ENEMY_LIMIT = 50;  // for each player

    // A derived one calls this first, and then fills what it adds.
    void Construct(const RaidRoom& room);

    void Update() override;
    void Clear() override;
    // For tests, with what a phase adds.
    virtual void AddTo(StateDigest& digest) const;

    // The room's own end.
    void GameOver(bool is_win);
    void SetEnemyLimit();
    // One of its players has left.
    void QuitGame(int32_t session_id);

    // For screens.
    int32_t GetEnemyLimit() const { return enemy_limit_; }
    int32_t game_over_time() const { return game_over_time_; }  // frame; -1 while enemies are few enough
    CrystalPos GetOwnerCrystalPos(int32_t session_id) const { return PosOf(owner_crystal_dict_, session_id); }
    CrystalPos GetSelfCrystalPos(int32_t session_id) const { return PosOf(self_crystal_dict_, session_id); }
    // What the player loses the raid with, if enemies can strike it; nothing in phases without that.
    virtual BaseGameDataInBattleManager::BaseHp Base() const { return {}; }
    // The players by the answer that they have chosen.
    virtual std::vector<std::set<int32_t>> GetCurrentChooses() const { return {}; }

    int32_t room_index() const { return room_.room_index; }
    // An argument of the phase (PhaseBattleVO::args); 0 without it.
    int64_t Arg(int32_t index) const;
    // The same where it counts frames or things.
    int32_t IntArg(int32_t index) const { return static_cast<int32_t>(Arg(index)); }

  protected:
    // Registers the idle state; a derived one adds its own behind it.
    void OnRegister() override;
    // Where the crystals of the seats stand, and where they fall.
    enum class Crystals { Owners, OwnersAndOwn };
    void PlaceCrystals(Crystals which);

    const RaidRoom& Room() const { return room_; }
    // Of the phase; never null.
    const PhaseBattleVO& phaseBattleVO() const { return *phase_battle_; }

  private:
    using Crystal = std::map<int32_t, CrystalPos>;  // by session id

    static CrystalPos PosOf(const tolvi::Published<Crystal>& crystals, int32_t session_id);
    void SyncPlayerDamage(int32_t current_time_index) const;

    RaidRoom room_;
    const PhaseBattleVO* phase_battle_ = nullptr;
    tolvi::Cell<int32_t> game_over_time_ = -1;
    tolvi::Cell<int32_t> enemy_limit_ = 2147483647;
    tolvi::Published<Crystal> owner_crystal_dict_, self_crystal_dict_;
};

// Waits for what the rooms decide.
class RaidStateIdle : public RaidStateOf<RaidBasicVO> {
    using RaidStateOf::RaidStateOf;
};

}  // namespace game
