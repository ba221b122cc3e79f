#pragma once

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "base/singleton.h"
#include "battle/local_server/battle_company.h"
#include "battle/local_server/prepared_battle.h"
#include "battle/loop/mailbox.h"
#include "net/i_net_manager.h"
#include "net/messages/battle_records.h"

namespace tolvi {
class ThreadWorker;
}

namespace game {

// The battle server inside the client: it stands in for the game server where one player fights on this
// machine. It answers requests with the same messages, and turns the player's commands into numbered frames,
// at the speed of the battle. Messages wait until the main thread asks for them, so they reach their handlers
// as if they came from the network:
//
//     server.Init();
//     server.Send(C2S_MESSAGE_TYPE::TOWER_START_BATTLE, C2S_StartBattle{.room_id = -999});
//     server.MainThreadUpdate([](const S2C_MessageVO& message) { ... });  // in each fixed step
//
// All but Send() and GetAction() belong to the main thread. The game's server itself is tools/local_server.
class LocalServerManager : public tolvi::WorldSingleton<LocalServerManager>, public INetManager {
  public:
    enum class Runs { OnItsThread, ByHand };  // by calls of MakeFrame

    // Asked at each request for the battle to come. What it throws goes back to whoever has sent the request.
    std::function<PreparedBattle()> prepared_battle = [] { return PreparedBattle(); };

    // Frames count from 1 again. A server that did not run is paused until somebody is ready.
    void Init(Runs runs = Runs::OnItsThread);
    // Nothing is delivered any more, and what was waiting is dropped.
    void Stop();

    // Recorded commands, each for the frame of its number. After the last one the battle goes on without.
    void InitReplayData(std::vector<D2D_SyncFrameAction> frames, int64_t total_frame);
    void InitReplayData(const S2C_ReplayData& replay);
    // A replay that ends with its last frame.
    void InitReplayData(std::vector<D2D_SyncFrameAction> frames);
    int64_t RePlayerTotalFrame() const { return replay_total_frame_; }

    // 1, 2, 3, 4, 8 or 30 times as fast as the battle's clock. Others change nothing.
    void SetFrameDelay(int32_t speed_mult);
    // Commands wait for the end of the pause. Once it has begun, GetAction() has all that the battle will
    // have played.
    void SetPause(bool is_pause);
    bool IsPause() const { return !start_sync_; }
    // All frames since Init that had commands.
    std::vector<D2D_SyncFrameAction> GetAction() const;

    void SendById(int32_t type, Payload data) override;
    // Answers go to the handlers of the connection to the game server.
    void RegCallBack(int32_t, const Handler&) override {}
    void UnRegCallBack(int32_t, const Handler&) override {}

    void MainThreadUpdate(const std::function<void(const S2C_MessageVO&)>& deliver);
    // Unless there is a pause.
    void MakeFrame();

  private:
    void RunThread(tolvi::ThreadWorker& worker);
    void SetCompany(std::shared_ptr<BattleCompany> company);
    void S2C_SendMessage(int32_t message_type, Payload data);
    void Clear();

    static constexpr int32_t normal_delay = 33;  // ms

    std::shared_ptr<tolvi::ThreadWorker> worker_;
    std::atomic<bool> need_update_{false};
    std::atomic<bool> start_sync_{false};
    std::atomic<int32_t> frame_delay_{normal_delay};
    std::atomic<int64_t> replay_total_frame_{0};
    Mailbox<S2C_MessageVO> messages_;

    mutable std::mutex mutex_;
    std::condition_variable stopped_;
    int32_t frame_index_ = 0;
    std::vector<D2D_PlayerActionsVO> actions_;  // for the next frame
    std::deque<D2D_SyncFrameAction> replay_frames_;
    std::vector<D2D_SyncFrameAction> battle_actions_;
    std::shared_ptr<BattleCompany> company_;  // null: nobody fights beside the battle
};

}  // namespace game
