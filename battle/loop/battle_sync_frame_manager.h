#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <thread>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/mailbox.h"
#include "net/i_net_manager.h"
#include "net/messages/battle_records.h"

namespace tolvi {
class ThreadWorker;
}

namespace game {

enum class SyncFrameState : int32_t {
    INIT = 0,                   // no battle, or none of its frames yet
    CHASE_FRAME = 1,            // catches up on a block of frames
    NORMAL = 2,                 // plays frames as they come
    WAIT_CHASE_FRAME_DATA = 3,  // frames are missing, and asked for
};

// What a battle does with its frames.
struct BattleCalls {
    using Actions = std::vector<D2D_PlayerActionsVO>;

    std::function<void()> init;  // at once, before the first frame
    std::function<void(int32_t frame, const Actions& actions)> message_progress;
    std::function<void()> update;
    std::function<void()> clear;  // once, after the last frame
};

// Plays numbered frames in order: the players' commands of each, then one tick. It sends the commands of the
// own player, asks for frames that are missing, catches up, and tells the server after each frame which
// numbers all clients should agree on.
//
// One battle after another, on the main thread: Stop, Init, AddChaseFrame with the frames so far, InitData,
// and Stop. From InitData on the battle belongs to its thread, which takes everything else from mailboxes.
class BattleSyncFrameManager : public tolvi::WorldSingleton<BattleSyncFrameManager> {
  public:
    enum class Runs { OnItsThread, ByHand };  // by calls of ProgressFrame

    void Init();
    // Frames that were played without this client, up to the server's current one.
    void AddChaseFrame(std::vector<D2D_SyncFrameAction> frames, int32_t server_current_frame);
    void InitData(bool is_local_server, INetManager& net_manager, int32_t session_id, BattleCalls calls,
                  Runs runs = Runs::OnItsThread);
    void AddBattleFrame(D2D_SyncFrameAction frame);
    void BattleFrameSupplement(const S2C_GzipCompressedData& packed);
    // When another connection has taken the place of a broken one: asks for what was missed.
    void Reconnected();
    // Once a frame of the screen: what IsChaseFrame answers does not change in between.
    void MainThreadSync();
    // Comes back when the last frame is over and everything is cleared. It may always be called.
    void Stop();

    // From both threads. False, and it's dropped, unless frames are played as they come.
    bool SendPlayerAction(D2D_CommondVO commonVO);
    SyncFrameState state() const { return state_; }
    // Whether the battle is behind that of the others, or has just asked if it is.
    bool MissesFrames() const;
    // In which frame it has last asked for others that are missing; -1: in none.
    int32_t asked_in() const { return asked_in_; }
    // Nobody watches: no effects, sounds, tips or models. It differs between clients, so it decides nothing.
    bool IsChaseFrame() const { return main_thread_state_ != SyncFrameState::NORMAL; }

    // One pass of the battle, at this time in ms of a clock that never goes back. False once it has ended.
    bool ProgressFrame(int64_t now);

  private:
    friend void RunInBattle(std::function<void()> call);

    struct Block {
        std::vector<D2D_SyncFrameAction> frames;
        int32_t target = 0;
    };

    void RunThread(tolvi::ThreadWorker& worker);
    // Runs what the main thread has asked for, and takes the commands of the own player.
    void HearMainThread();
    void TakeBlocks();
    void ChaseFrames();
    void PlayFrames();
    void PlayFrame(const D2D_SyncFrameAction& frame);
    void AskForFrames(int64_t now);
    void AskForFrames();
    void SendAction(D2D_PlayerActionsVO action);
    void RecordVerify(int32_t frame);
    C2S_FrameVerifys TakeVerifys();
    void Clear();

    static constexpr int32_t MAX_CHASE_FRAME_STEP = 100;  // in one pass
    static constexpr int32_t verify_interval = 31;        // frames
    static constexpr int64_t ask_again_after = 2000;      // ms
    static constexpr int64_t least_pass = 4;              // ms

    std::atomic<bool> is_init_{false};
    std::atomic<bool> thread_need_update_{false};
    std::atomic<SyncFrameState> state_{SyncFrameState::INIT};  // only the battle changes it
    std::atomic<SyncFrameState> main_thread_state_{SyncFrameState::INIT};
    Mailbox<D2D_SyncFrameAction> frame_queue_;
    Mailbox<Block> blocks_;
    Mailbox<D2D_PlayerActionsVO> player_do_commond_queue_;
    Mailbox<std::function<void()>> jobs_;

    // The main thread's.
    std::shared_ptr<tolvi::ThreadWorker> worker_;
    bool is_clear_ = true;

    // Written before the thread starts.
    bool is_local_server_ = false;
    INetManager* net_manager_ = nullptr;
    std::atomic<int32_t> user_session_id_{0};
    BattleCalls calls_;
    std::atomic<bool> has_thread_{false};

    // The battle's.
    std::atomic<std::thread::id> thread_{};  // once the first pass has begun
    std::map<int32_t, D2D_SyncFrameAction> chase_frames_;
    int32_t chase_target_ = 0;
    std::optional<int64_t> asked_at_;  // for missing frames
    std::atomic<int32_t> asked_in_{-1};
    bool asks_after_break_ = false;
    std::vector<C2S_FrameVerify> verify_queue_;
    int32_t last_send_frame_verify_time_ = 0;  // a frame
};

}  // namespace game
