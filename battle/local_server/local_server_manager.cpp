#include "battle/local_server/local_server_manager.h"

#include <chrono>
#include <iterator>
#include <utility>

#include "base/thread_worker.h"
#include "base/utils.h"
#include "battle/local_server/local_replies.h"
#include "net/message_trace.h"
#include "net/messages/battle.h"

namespace game {

void LocalServerManager::Init(Runs runs) {
    // The last battle's thread ends by itself, and clears what is here.
    if (!need_update_ && worker_) {
        worker_->WaitForEnd();
        worker_.reset();
    }
    frame_delay_ = normal_delay;
    {
        const std::lock_guard lock(mutex_);
        frame_index_ = 0;
        battle_actions_.clear();
        company_.reset();
    }
    if (need_update_) return;
    start_sync_ = false;
    need_update_ = true;
    if (runs == Runs::ByHand) return;
    worker_ =
        tolvi::ThreadPoolUtils::AddThread(engine::Bind<&LocalServerManager::RunThread>(this),
                                          "Local Server Manager", tolvi::ThreadPoolUtils::Ground::Foreground);
}

void LocalServerManager::Stop() {
    {
        const std::lock_guard lock(mutex_);
        need_update_ = false;
    }
    stopped_.notify_all();
    if (!worker_) Clear();
}

void LocalServerManager::Clear() {
    messages_.Clear();
    replay_total_frame_ = 0;
    const std::lock_guard lock(mutex_);
    start_sync_ = false;
    company_.reset();
    actions_.clear();
    replay_frames_.clear();
    battle_actions_.clear();
}

void LocalServerManager::InitReplayData(std::vector<D2D_SyncFrameAction> frames, int64_t total_frame) {
    replay_total_frame_ = total_frame;
    const std::lock_guard lock(mutex_);
    std::move(frames.begin(), frames.end(), std::back_inserter(replay_frames_));
}

void LocalServerManager::InitReplayData(const S2C_ReplayData& replay) {
    InitReplayData(replay.replay_data, replay.battle_count_frame);
}

void LocalServerManager::InitReplayData(std::vector<D2D_SyncFrameAction> frames) {
    const int32_t last_frame = frames.empty() ? 0 : frames.back().frame_index;
    InitReplayData(std::move(frames), last_frame);
}

void LocalServerManager::SetFrameDelay(int32_t speed_mult) {
    static constexpr struct {
        int32_t speed, delay;
    } delays[] = {{1, normal_delay}, {2, 16}, {3, 11}, {4, 8}, {8, 4}, {30, 1}};
    for (const auto& [speed, delay] : delays) {
        if (speed == speed_mult) frame_delay_ = delay;
    }
}

void LocalServerManager::SetPause(bool is_pause) {
    const std::lock_guard lock(mutex_);
    start_sync_ = !is_pause;
}

std::vector<D2D_SyncFrameAction> LocalServerManager::GetAction() const {
    const std::lock_guard lock(mutex_);
    return battle_actions_;
}

void LocalServerManager::SendById(int32_t type, Payload data) {
    MessageTrace::Sent(type, data);
    if (type == C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION) {
        const std::lock_guard lock(mutex_);
        // What comes behind the end of its battle is not for the next one.
        if (need_update_) actions_.push_back(data.Get<C2S_SyncAction>().action);
        return;
    }
    const LocalReply* reply = FindLocalReply(type);
    if (!reply) return;
    if (reply->type != 0) {
        if (reply->company) SetCompany(reply->company(prepared_battle()));
        S2C_SendMessage(reply->type, reply->make ? reply->make(data, prepared_battle()) : Payload());
    }
    // After the message, which has to be there before the first frame.
    if (reply->then == LocalReply::Then::StartFrames) SetPause(false);
}

void LocalServerManager::S2C_SendMessage(int32_t message_type, Payload data) {
    S2C_MessageVO message;
    message.type = message_type;
    message.server_time = tolvi::Utils::GetCurrentMillisecond();
    message.data = std::move(data);
    messages_.Put(std::move(message));
}

void LocalServerManager::MainThreadUpdate(const std::function<void(const S2C_MessageVO&)>& deliver) {
    if (!need_update_) return;
    for (S2C_MessageVO message; messages_.Take(message);) deliver(message);
}

void LocalServerManager::RunThread(tolvi::ThreadWorker& worker) {
    if (!need_update_) {
        Clear();
        worker.RequestStop();
        return;
    }
    MakeFrame();
    std::unique_lock lock(mutex_);
    stopped_.wait_for(lock, std::chrono::milliseconds(frame_delay_), [&] { return !need_update_; });
}

void LocalServerManager::SetCompany(std::shared_ptr<BattleCompany> company) {
    const std::lock_guard lock(mutex_);
    company_ = std::move(company);
}

void LocalServerManager::MakeFrame() {
    std::unique_lock lock(mutex_);
    if (!start_sync_) return;
    if (const std::shared_ptr<BattleCompany> company = company_) {
        // Nobody has to wait for it.
        lock.unlock();
        company->Play();
        lock.lock();
        if (!start_sync_ || company_ != company) return;
    }
    D2D_SyncFrameAction frame{.frame_index = ++frame_index_, .actions = std::exchange(actions_, {})};
    if (!replay_frames_.empty() && replay_frames_.front().frame_index == frame_index_) {
        auto& recorded = replay_frames_.front().actions;
        std::move(recorded.begin(), recorded.end(), std::back_inserter(frame.actions));
        replay_frames_.pop_front();
    }
    if (company_) company_->Exchange(frame);
    if (!frame.actions.empty()) battle_actions_.push_back(frame);
    S2C_SendMessage(S2C_MESSAGE_TYPE::SYNC_PLAYER_ACTION, std::move(frame));
}

}  // namespace game

INSTANCE(game::LocalServerManager)
