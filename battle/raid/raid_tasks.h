#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "battle/loop/state_digest.h"

namespace game {

struct RaidTaskConfigVO;

enum class RaidTaskStatus : int32_t { Idle = 0, InProgress = 1, Success = 2, Failed = 3 };

// What a task asks for (RaidTaskConfigVO::task_type).
enum class RaidTaskType : int32_t {
    KillMonsters = 0,
    SpendGold = 1,
    EarnGold = 2,
    UpgradeHeroesToStar = 3,
    ShareHeroes = 4,
    ActivateBonds = 5,
    EquipOrangeGear = 6,
    MaintainGold = 7,
    SellHighStarHeroes = 8,
    MultiFactionsOnField = 9,
    count,
};

// A task that a player has taken. Each kind measures its progress in its own way. Only the battle changes it.
class RaidTaskBase {
  public:
    virtual ~RaidTaskBase() = default;

    void Accept(int32_t session_id, const RaidTaskConfigVO& config);
    void FrameUpdate();
    // The task is over, however it went.
    virtual void Clear() {}

    // For screens, too.
    int32_t TaskId() const { return task_id_; }
    int32_t SessionId() const { return session_id_; }
    int32_t TargetValue() const { return target_value_; }
    int32_t CurrentProgress() const { return current_progress_; }
    RaidTaskStatus Status() const { return status_; }
    int32_t GetRemainingFrames() const;  // 2147483647 without a limit

  protected:
    // From its beginning on.
    virtual void OnAccept() {}
    virtual void UpdateProgress() {}
    int32_t Param(int32_t index, int32_t otherwise = 0) const;
    const RaidTaskConfigVO& Config() const { return *config_; }

    tolvi::Cell<int32_t> target_value_ = 0;
    tolvi::Cell<int32_t> current_progress_ = 0;

  private:
    const RaidTaskConfigVO* config_ = nullptr;
    int32_t task_id_ = 0;
    int32_t session_id_ = 0;
    int32_t time_limit_frames_ = 0;  // below 1: none
    int32_t accept_frame_ = 0;
    tolvi::Cell<RaidTaskStatus> status_ = RaidTaskStatus::Idle;
};

// Tasks for the players of a room: one is offered to each, and a player has up to three at a time.
class RaidTaskInBattleManager {
  public:
    static constexpr int32_t MAX_TASK_PER_PLAYER = 3;

    using Task = std::shared_ptr<RaidTaskBase>;
    struct Finished {
        int32_t session_id;
        int32_t task_id;
        bool is_done;
    };

    // Whether it's done by who only fights. Robots are offered nothing else.
    static bool SuitsRobots(const RaidTaskConfigVO& task);

    void Init(const std::vector<int32_t>& session_ids);
    // Offers are drawn from these from now on; without any there are none.
    void RegisterTaskPool(const std::vector<int32_t>& pool_ids) { task_pool_ids_ = pool_ids; }
    bool IsTaskPoolActive() const { return !task_pool_ids_.empty(); }

    // False when the player has it already, or as many as one can have.
    bool AcceptTask(int32_t session_id, const RaidTaskConfigVO& config);
    // Draws an offer.
    void InitAvailableTask(int32_t session_id) { RollAvailableTask(session_id, no_task); }
    // Draws another one, for souls.
    bool RefreshAvailableTask(int32_t session_id);
    // One tick of all tasks. Answers those that have ended in it: first those that were done.
    std::vector<Finished> FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // For screens, too.
    std::vector<std::shared_ptr<const RaidTaskBase>> GetPlayerTasks(int32_t session_id) const;
    const RaidTaskConfigVO* GetAvailableTask(int32_t session_id) const;  // null without one
    int32_t GetCurrentRefreshCost(int32_t session_id) const;

  private:
    static constexpr int32_t no_task = -1;

    // What a player has.
    struct OfPlayer {
        std::vector<Task> tasks;  // in the order in which they were taken
        const RaidTaskConfigVO* available = nullptr;
        int32_t refresh_count = 0;  // since the last one was taken
    };

    void RollAvailableTask(int32_t session_id, int32_t exclude_task_id);

    tolvi::Published<std::map<int32_t, OfPlayer>> players_;  // by session id
    std::vector<int32_t> task_pool_ids_;
};

}  // namespace game
