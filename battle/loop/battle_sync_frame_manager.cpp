#include "battle/loop/battle_sync_frame_manager.h"

#include <algorithm>
#include <chrono>
#include <future>
#include <utility>

#include "base/draw_guard.h"
#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "base/serialization/byte_buf.h"
#include "base/thread_worker.h"
#include "base/utils.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/run_in_battle.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "net/message_trailer.h"
#include "net/messages/battle.h"

namespace game {

namespace {

S2C_FrameSupplement ReadSupplement(const S2C_GzipCompressedData& packed) {
    S2C_FrameSupplement frames;
    const auto bytes = tolvi::Utils::GZipToByteArray(packed.data, tolvi::longest_message);
    if (!bytes) engine::Throw(engine::ErrorKind::Format, "missing frames came as no gzip stream");
    tolvi::ByteBuf buffer(*bytes, tolvi::ByteBuf::Content::Borrowed);
    frames.read(buffer);
    return frames;
}

}  // namespace

void BattleSyncFrameManager::Init() {
    is_clear_ = false;
    is_init_ = true;
}

void BattleSyncFrameManager::AddChaseFrame(std::vector<D2D_SyncFrameAction> frames,
                                           int32_t server_current_frame) {
    if (is_init_) blocks_.Put({std::move(frames), server_current_frame});
}

void BattleSyncFrameManager::InitData(bool is_local_server, INetManager& net_manager, int32_t session_id,
                                      BattleCalls calls, Runs runs) {
    is_clear_ = false;
    is_local_server_ = is_local_server;
    net_manager_ = &net_manager;
    user_session_id_ = session_id;
    calls_ = std::move(calls);
    net_manager.RegCallBack(S2C_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT,
                            engine::Bind<&BattleSyncFrameManager::BattleFrameSupplement>(this));
    thread_need_update_ = true;
    if (calls_.init) calls_.init();
    if (runs == Runs::ByHand) return;
    has_thread_ = true;
    worker_ = tolvi::ThreadPoolUtils::AddThread(engine::Bind<&BattleSyncFrameManager::RunThread>(this),
                                                "BattleSyncFrameManager",
                                                tolvi::ThreadPoolUtils::Ground::Foreground);
}

void BattleSyncFrameManager::AddBattleFrame(D2D_SyncFrameAction frame) {
    if (is_init_) frame_queue_.Put(std::move(frame));
}

void BattleSyncFrameManager::BattleFrameSupplement(const S2C_GzipCompressedData& packed) {
    engine::Guard("missing frames", [&] {
        S2C_FrameSupplement supplement = ReadSupplement(packed);
        engine::LogError("BattleFrameSupplement  ", supplement.current_frame);
        AddChaseFrame(std::move(supplement.frames), supplement.current_frame);
    });
}

void BattleSyncFrameManager::Reconnected() {
    RunInBattle([this] {
        if (!net_manager_) return;
        asks_after_break_ = true;
        AskForFrames();
    });
}

bool BattleSyncFrameManager::MissesFrames() const {
    return state_ != SyncFrameState::NORMAL || asked_in_ == TimeUtils::GetCurrentTimeIndex();
}

void BattleSyncFrameManager::MainThreadSync() {
    if (is_init_) main_thread_state_ = state_.load();
}

void BattleSyncFrameManager::Stop() {
    is_init_ = false;
    thread_need_update_ = false;
    if (worker_) {
        worker_->WaitForEnd();
        worker_.reset();
    }
    // A battle that was never entered has no thread that could have done it.
    if (!is_clear_) Clear();
    has_thread_ = false;
    jobs_.Clear();
}

bool BattleSyncFrameManager::SendPlayerAction(D2D_CommondVO commonVO) {
    if (!is_init_ || state_ != SyncFrameState::NORMAL) return false;
    player_do_commond_queue_.Put({.session_id = user_session_id_, .cmds = std::move(commonVO)});
    return true;
}

void RunInBattle(std::function<void()> call) {
    BattleSyncFrameManager& battle = BattleSyncFrameManager::Instance();
    if (battle.has_thread_ && battle.thread_ != std::this_thread::get_id()) {
        battle.jobs_.Put(std::move(call));
    } else {
        call();
    }
}

bool RunInPause(std::function<void()> call) {
    constexpr std::chrono::seconds longest(2);
    // Whoever sets it first decides: the battle, that it's done, or the waiting thread, that it's too late.
    const auto is_decided = std::make_shared<std::atomic<bool>>(false);
    const auto done = std::make_shared<std::promise<void>>();
    const std::future<void> is_done = done->get_future();
    RunInBattle([call = std::move(call), is_decided, done] {
        if (is_decided->exchange(true)) return;
        engine::Guard("change of the battle", call);
        done->set_value();
    });
    if (is_done.wait_for(longest) == std::future_status::timeout && !is_decided->exchange(true)) return false;
    is_done.wait();
    return true;
}

void BattleSyncFrameManager::RunThread(tolvi::ThreadWorker& worker) {
    using namespace std::chrono;
    const auto start = steady_clock::now();
    if (ProgressFrame(duration_cast<milliseconds>(start.time_since_epoch()).count())) {
        std::this_thread::sleep_until(start + milliseconds(least_pass));
    } else {
        worker.RequestStop();
    }
}

bool BattleSyncFrameManager::ProgressFrame(int64_t now) {
    if (!thread_need_update_) {
        if (!is_clear_) Clear();
        return false;
    }
    if (thread_.load() == std::thread::id()) {
        thread_ = std::this_thread::get_id();
        tolvi::DrawGuard::Claim();
    }
    HearMainThread();
    TakeBlocks();
    switch (state_) {
        case SyncFrameState::INIT:
            break;
        case SyncFrameState::CHASE_FRAME:
            ChaseFrames();
            break;
        case SyncFrameState::NORMAL:
            PlayFrames();
            break;
        case SyncFrameState::WAIT_CHASE_FRAME_DATA:
            AskForFrames(now);
            break;
    }
    return true;
}

void BattleSyncFrameManager::HearMainThread() {
    for (std::function<void()> job; jobs_.Take(job);) engine::Guard("call into the battle", job);
    for (D2D_PlayerActionsVO action; player_do_commond_queue_.Take(action);) SendAction(std::move(action));
}

void BattleSyncFrameManager::SendAction(D2D_PlayerActionsVO action) {
    net_manager_->Send(C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION,
                       C2S_SyncAction{.action = std::move(action), .verifys = TakeVerifys()});
}

// The first block starts the battle. Later ones are answers, which may come late, twice, or while another one
// is played: those that lead nowhere are left out, and the frames are asked for again.
void BattleSyncFrameManager::TakeBlocks() {
    for (Block block; blocks_.Take(block);) {
        asks_after_break_ = false;
        if (state_ == SyncFrameState::CHASE_FRAME) continue;
        const int32_t current = TimeUtils::GetCurrentTimeIndex();
        if (state_ != SyncFrameState::INIT && block.target <= current) continue;
        chase_target_ = std::max(block.target, current);
        for (D2D_SyncFrameAction& frame : block.frames) {
            const int32_t frame_index = frame.frame_index;
            chase_frames_.insert_or_assign(frame_index, std::move(frame));
        }
        state_ = SyncFrameState::CHASE_FRAME;
    }
}

void BattleSyncFrameManager::ChaseFrames() {
    const int32_t start = TimeUtils::GetCurrentTimeIndex();
    const float progress =
        chase_target_ == 0 ? 1.0F : static_cast<float>(start) / static_cast<float>(chase_target_);
    EVENT_DEFINE::SYNC_CHASE_FRAME.Queue(progress);  // before the news of these frames
    for (int32_t step = 0; step < MAX_CHASE_FRAME_STEP && thread_need_update_; ++step) {
        const int32_t frame = start + step + 1;
        if (frame > chase_target_) break;
        // Whatever the block leaves out was a frame without commands.
        const auto found = chase_frames_.extract(frame);
        PlayFrame(found ? found.mapped() : D2D_SyncFrameAction{.frame_index = frame});
    }
    if (start < chase_target_) return;

    // The local server begins some battles with commands for a frame that is still to come.
    if (!is_local_server_) chase_frames_.clear();
    state_ = SyncFrameState::NORMAL;
    EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH.Queue();
}

void BattleSyncFrameManager::PlayFrames() {
    for (D2D_SyncFrameAction frame; thread_need_update_ && frame_queue_.Take(frame);) {
        const int32_t current = TimeUtils::GetCurrentTimeIndex();
        const int32_t frame_index = frame.frame_index;
        if (frame_index <= current) continue;
        if (frame_index != current + 1) {
            engine::LogError("frame error =============================", current, "  :", frame_index);
            asked_at_.reset();
            state_ = SyncFrameState::WAIT_CHASE_FRAME_DATA;
            return;
        }
        if (const auto early = chase_frames_.extract(frame_index)) {
            BattleCalls::Actions& actions = early.mapped().actions;
            frame.actions.insert(frame.actions.begin(), actions.begin(), actions.end());
        }
        PlayFrame(frame);
        RecordVerify(frame_index);
        // Frames may come faster than they are played, so that this never ends.
        HearMainThread();
    }
}

void BattleSyncFrameManager::PlayFrame(const D2D_SyncFrameAction& frame) {
    TimeUtils::SetCurrentTimeIndex(frame.frame_index);
    const engine::LogFrame in_log(frame.frame_index);
    if (calls_.message_progress && !frame.actions.empty()) {
        engine::Guard("battle commands", [&] { calls_.message_progress(frame.frame_index, frame.actions); });
    }
    if (calls_.update) engine::Guard("battle tick", calls_.update);
}

void BattleSyncFrameManager::AskForFrames(int64_t now) {
    if (asks_after_break_ && !asked_at_) asked_at_ = now;  // only just
    if (asked_at_ && now - *asked_at_ <= ask_again_after) return;
    asked_at_ = now;
    AskForFrames();
}

void BattleSyncFrameManager::AskForFrames() {
    asked_in_ = TimeUtils::GetCurrentTimeIndex();
    net_manager_->Send(C2S_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT,
                       C2S_FrameSupplement{.start_frame = asked_in_});
}

// On this machine there is nobody to compare with.
void BattleSyncFrameManager::RecordVerify(int32_t frame) {
    if (is_local_server_) return;
    C2S_FrameVerify verify{.frame = frame};
    verify.values = {tolvi::FakeRandom::index(), tolvi::LazyStateMachineGuidUtils::CurrentGuid()};
    const auto categories = tolvi::LazyStateMachineGuidUtils::CurrentTypeSave();
    verify.values.insert(verify.values.end(), categories.begin(), categories.end());
    verify_queue_.push_back(std::move(verify));

    if (frame - last_send_frame_verify_time_ < verify_interval) return;
    last_send_frame_verify_time_ = frame;
    net_manager_->Send(C2S_MESSAGE_TYPE::FRAME_VERIFY, TakeVerifys());
}

C2S_FrameVerifys BattleSyncFrameManager::TakeVerifys() {
    return {.verify_infos = std::exchange(verify_queue_, {})};
}

void BattleSyncFrameManager::Clear() {
    if (net_manager_) {
        net_manager_->UnRegCallBack(S2C_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT,
                                    engine::Bind<&BattleSyncFrameManager::BattleFrameSupplement>(this));
    }
    net_manager_ = nullptr;
    state_ = SyncFrameState::INIT;
    main_thread_state_ = SyncFrameState::INIT;
    thread_need_update_ = false;
    is_local_server_ = false;
    last_send_frame_verify_time_ = 0;
    asked_at_.reset();
    asked_in_ = -1;
    chase_target_ = 0;
    TimeUtils::SetCurrentTimeIndex(0);
    user_session_id_ = 0;
    frame_queue_.Clear();
    blocks_.Clear();
    player_do_commond_queue_.Clear();
    chase_frames_.clear();
    asks_after_break_ = false;
    verify_queue_.clear();
    LastingNews::Instance().Clear();
    if (const BattleCalls calls = std::exchange(calls_, {}); calls.clear) {
        engine::Guard("end of the battle", calls.clear);
    } else {
        // The battle was prepared and never entered.
        engine::Guard("players", &PlayerInGameManager::ClearCurrent);
        engine::Guard("triggers", [] { TriggerGameManager::Instance().Clear(); });
    }
    tolvi::DrawGuard::Release();
    thread_ = std::thread::id();
    is_clear_ = true;
}

}  // namespace game

INSTANCE(game::BattleSyncFrameManager)
