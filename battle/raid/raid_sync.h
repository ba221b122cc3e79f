#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "base/cell.h"
#include "base/concurrent_list.h"
#include "base/published.h"
#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_records.h"
#include "battle/raid/raid_state.h"
#include "battle/raid/raid_vo.h"
#include "battle/statistics/statis_records.h"
#include "engine/core/ref.h"
#include "engine/math/random.h"
#include "net/messages/battle_records.h"

namespace game {

struct PhaseBattleVO;
struct RaidPhase;

// What screens ask about the decisions of all rooms, from any thread. A phase answers what it has; the others
// answer as here.
class RaidSyncQueries {
  public:
    virtual ~RaidSyncQueries() = default;

    // Everybody who is still in the raid, in all rooms, by rising session ids.
    virtual std::vector<int32_t> GetPlayers() const { return {}; }

    // Votes on a challenge: who agrees, who doesn't, and the frames of the vote's end and of the next one.
    virtual std::vector<int32_t> GetCurrentCannonReadySuccessList() const { return {}; }
    virtual std::vector<int32_t> GetCurrentCannonReadyFailList() const { return {}; }
    virtual int32_t GetCurrentMakeCannonReadyFailTimeIndex() const { return -1; }
    virtual int32_t GetNextCannonReadyIndex() const { return -1; }
    // The frame in which the step ends.
    virtual int32_t GetRemainedTimeIndex() const { return -1; }

    // The enemies of a room that have to fall for the cannon, by their ids; and the equation: as it was set,
    // with what was answered, and what each room may choose from.
    virtual std::map<int32_t, CannonReadyBoss> GetCannonReadyBossByRoomIndex(int32_t /*room_index*/) const {
        return {};
    }
    virtual std::vector<int32_t> GetCurrentSymbolTarget() const { return {}; }
    virtual std::vector<int32_t> GetCurrentSymbolValues() const { return {}; }
    virtual std::vector<std::vector<int32_t>> GetCurrentSymbolChoose() const { return {}; }

    // The players who offer to change colours: a black one and a white one, -1 without.
    virtual std::vector<int32_t> GetNeedChangeDragonColorPlayers() const { return {}; }
    virtual std::vector<P3EnemyVO> GetCurrentPhase3EnemyCloneHp() const { return {}; }

    // The wheel: degrees of the pointer, and the winning arc in twelfths.
    virtual int32_t GetCurrentPointerForward() const { return -1; }
    virtual int32_t GetLuckyWheelStart() const { return -1; }
    virtual int32_t GetLuckyWheelLength() const { return -1; }

    // Of level 4. Clones that are still to come, by session id, and their shield.
    virtual std::map<int32_t, engine::BigInt> GetPreviewCloneInitHps() const { return {}; }
    virtual engine::BigInt GetPreviewCloneShield() const { return 0; }
    virtual std::map<int32_t, int32_t> GetPlayerTaskCompleted() const { return {}; }  // by session id
    virtual std::vector<std::vector<int32_t>> GetBuffVoteOptions() const { return {{0, 0}, {0, 0}, {0, 0}}; }
    virtual std::vector<std::vector<int32_t>> GetEnemyVoteOptions() const { return {{0, 0}, {0, 0}}; }
    virtual std::vector<int32_t> GetVotedPerks() const { return {}; }  // of this room, by the last votes
    virtual int32_t GetL4P3PlayerBlueHp(int32_t /*session_id*/) const { return 0; }
    virtual int32_t GetKingRoom() const { return -1; }  // where the king fights now

    // The treasure map. Tiles are packed; -1 is none.
    struct TreasureFragment {
        int32_t packed_correct = -1, decoy_packed = -1;
    };
    virtual std::optional<TreasureFragment> TryGetPlayerTreasureFragment(int32_t /*session_id*/) const {
        return {};
    }
    virtual std::pair<int32_t, int32_t> GetTreasureStartEnd() const { return {-1, -1}; }
    virtual std::vector<int32_t> GetTreasureRoute() const { return {}; }
    virtual std::map<int32_t, int32_t> GetSubmittedFragments() const { return {}; }  // by session id
    virtual bool HasPlayerKilledCloneBoss(int32_t /*player_session_id*/) const { return false; }
};

// What all rooms of a raid decide together: each room has this machine, and comes to the same with it.
class RaidSyncBasicVO : public RaidMachine, public RaidSyncQueries {
  public:
    static constexpr std::string_view STATE_RAID_P_1 = "STATE_RAID_P_1";
    static constexpr std::string_view STATE_RAID_P_2 = "STATE_RAID_P_2";
    static constexpr std::string_view STATE_RAID_L_2_P_2 = "STATE_RAID_L_2_P_2";
    static constexpr std::string_view STATE_RAID_P_3_IDLE = "STATE_RAID_P_3_IDLE";
    static constexpr std::string_view STATE_RAID_P_3_1 = "STATE_RAID_P_3_1";
    static constexpr std::string_view STATE_RAID_P_3_2 = "STATE_RAID_P_3_2";
    static constexpr std::string_view STATE_RAID_P_3_3 = "STATE_RAID_P_3_3";
    static constexpr std::string_view STATE_RAID_L_2_P_3_2 = "STATE_RAID_L_2_P_3_2";
    static constexpr std::string_view STATE_RAID_L_2_P_3_3 = "STATE_RAID_L_2_P_3_3";
    static constexpr std::string_view STATE_RAID_L_3_P_2_1 = "STATE_RAID_L_3_P_2_1";
    static constexpr std::string_view STATE_RAID_L_3_P_2_2 = "STATE_RAID_L_3_P_2_2";
    static constexpr std::string_view STATE_RAID_L_3_P_2_3 = "STATE_RAID_L_3_P_2_3";
    static constexpr std::string_view STATE_RAID_L_3_P_3_IDLE = "STATE_RAID_L_3_P_3_1";
    static constexpr std::string_view STATE_RAID_L_3_P_3_2 = "STATE_RAID_L_3_P_3_2";
    static constexpr std::string_view STATE_RAID_L_3_P_3_4 = "STATE_RAID_L_3_P_3_3";
    static constexpr std::string_view STATE_RAID_L_4_P_1 = "STATE_RAID_L_4_P_1";
    static constexpr std::string_view STATE_RAID_L_4_P_2_1 = "STATE_RAID_L_4_P_2_1";
    static constexpr std::string_view STATE_RAID_L_4_P_2_2 = "STATE_RAID_L_4_P_2_2";
    static constexpr std::string_view STATE_RAID_L_4_P_3_1 = "STATE_RAID_L_4_P_3_1";
    static constexpr std::string_view STATE_RAID_L_4_P_3_2 = "STATE_RAID_L_4_P_3_2";

    // A derived one calls this first, and then fills what it adds.
    void Construct(const RaidRoom& room);

    void Clear() override;
    // For tests, with what a phase adds.
    virtual void AddTo(StateDigest& digest) const;
    // Of any room.
    virtual void QuitGame(int32_t session_id) { players.Remove(session_id); }

    std::vector<int32_t> GetPlayers() const override;
    tolvi::ConcurrentList<int32_t> players;

    int32_t phase_3_index() const { return phase_3_index_; }  // how many steps are over
    int32_t min_player_id() const { return min_player_id_; }  // of all who were there at the start
    const RaidRoom& Room() const { return room_; }
    int32_t room_index() const { return room_.room_index; }
    // The one behind it, of those that take part; -1 when none does.
    int32_t NextLiveRoom(int32_t room) const;
    int64_t Arg(int32_t index) const;  // of the phase (PhaseBattleVO::args); 0 without it
    int32_t IntArg(int32_t index) const { return static_cast<int32_t>(Arg(index)); }

    // Random numbers that are the same in all rooms of the raid, if all draw them in the same order. Drawing
    // them changes nothing in the random numbers of the room's own battle.
    engine::SeededRandom& fakeRandom() { return *fake_random_; }

  protected:
    // Registers the idle state; a derived one adds its own behind it.
    void OnRegister() override;
    // One more step is over, or all begins anew.
    void SetPhase3Index(int32_t index);

    const PhaseBattleVO& phaseBattleVO() const { return *phase_battle_; }

  private:
    RaidRoom room_;
    const PhaseBattleVO* phase_battle_ = nullptr;
    std::optional<engine::SeededRandom> fake_random_;
    tolvi::Cell<int32_t> phase_3_index_ = 0;
    int32_t min_player_id_ = 0;
};

// Between the steps of a phase. Asked for with the frame of the next one, it tells that the dragons have
// left.
class RaidSyncStateP3Idle : public RaidStateOf<RaidSyncBasicVO> {
    using RaidStateOf::RaidStateOf;

    void InitWith(const tolvi::StateData& data) override { next_step_time_index_ = data.Get<int32_t>(0); }
    void OnExit() override { next_step_time_index_ = -1; }
    void Show() const override;

    int32_t next_step_time_index_ = -1;  // frame
};

// Says of a message whether it is the first copy: each client of a room sends what the room has to say, and
// some of it counts. A client may say the same twice in a frame, and then it counts twice.
class RaidCopies {
  public:
    bool IsFirst(const RaidMsg& message);
    void Clear() { told_.clear(); }

  private:
    struct Told {
        int32_t executed = 0;
        std::map<int32_t, int32_t> sent;  // by session id
    };
    std::map<std::vector<int32_t>, Told> told_;  // by kind, room, frame and values
};

// Hears the messages between the rooms, and ends the raid: won when all rooms that take part have won, lost
// with the first that has lost.
class RaidSyncBasicManager {
  public:
    void Init(const RaidPhase& phase, const RaidRoom& room);
    void FrameUpdate();
    // Broken ones change nothing; the log tells.
    void SyncMessage(RaidMsg& message);
    void Clear();
    void AddTo(StateDigest& digest) const;

    const engine::Shared<RaidSyncBasicVO>& Vo() const { return vo_; }
    using Damage = std::map<int32_t, engine::BigInt>;  // by session id
    Damage DamageOf(int32_t room_index) const;

  private:
    // Whether the raid is decided.
    bool CheckGameover();
    void TakeResult(RaidMsg& message);
    void TakeDamage(RaidMsg& message);
    void TakeQuit(RaidMsg& message);

    const RaidPhase* phase_ = nullptr;
    RaidRoom room_;
    engine::Shared<RaidSyncBasicVO> vo_;
    RaidCopies copies_;
    uint32_t current_win_count_ = 0;  // a bit for each room
    uint32_t win_count_ = 0;
    int32_t game_fail_room_index_ = -1;
    tolvi::Published<std::map<int32_t, Damage>> player_damage_dict_;  // by room
};

// The way to all of this.
//
//     RaidSyncMeaasgeManager::Instance().Now()->GetNextCannonReadyIndex()
class RaidSyncMeaasgeManager : public tolvi::WorldSingleton<RaidSyncMeaasgeManager> {
  public:
    void Init(const RaidRoom& room);
    void FrameUpdate();
    // What this room tells the others is kept until it comes back in a frame, perhaps from another client.
    void Keep(D2D_CommondVO message, bool is_sent);
    // False outside a battle.
    bool SyncMessage(int32_t session_id, int32_t message_type, int32_t frame, int32_t room_index,
                     std::span<const int32_t> args);
    void Clear();
    void AddTo(StateDigest& digest) const;

    // From any thread. Never null: outside a battle it answers as a phase that has nothing.
    std::shared_ptr<const RaidSyncQueries> Now() const { return *now_.Get(); }
    // The most first.
    std::vector<StatisVO> GetPlayerTotalDamageSTA(int32_t room_index) const;
    // In the battle, for screens that have just opened (RunInBattle): tells once more how things stand.
    void ShowState() const;

  private:
    struct Told {
        D2D_CommondVO message;
        std::optional<int32_t> sent_in;  // a frame
    };
    void SendWaiting();

    std::vector<Told> told_;
    RaidSyncBasicManager manager_;
    bool is_init_ = false;
    tolvi::Published<std::shared_ptr<const RaidSyncQueries>> now_{std::make_shared<RaidSyncQueries>()};
};

}  // namespace game
