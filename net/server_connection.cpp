/*
 * Runs a state machine over one replaceable connection: a successful connect leads to CHECK_PING,
 * a ping to CHECK_PONG and its answer back, while silence or a failed connect leads to RETRY and,
 * with no attempts left, to FAILD. The checks, the network's callbacks and the callers share the
 * fields under mutex_. Connections are exchanged in Replace alone, which raises number_, so a late
 * callback can be told from one of the current connection.
 */
#include "net/server_connection.h"

#include <chrono>
#include <thread>

#include "base/thread_worker.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "net/stream_progress.h"

namespace game {

using tolvi::ByteBuf;
using tolvi::NetWorkType;
using tolvi::ThreadPoolUtils;

namespace {

std::string_view NameOf(NetWorkType type) {
    switch (type) {
        case NetWorkType::Kcp:
            return "UDP ";
        case NetWorkType::WebSocket:
            return "WWS ";
        default:
            return "TCP ";
    }
}

// Since the last call. KCP can't tell.
bool HasMoved(tolvi::NetWorkInstance* network) {
    // A cross-cast: null for a transport that isn't a StreamProgress, and for no network at all.
    // Both count as not moved.
    auto* stream = dynamic_cast<tolvi::StreamProgress*>(network);
    return stream && stream->HasMoved();
}

}  // namespace

int64_t ServerConnection::SteadyMilliseconds() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

void ServerConnection::StartChecks(std::string_view thread_name) {
    const auto pass = [this](tolvi::ThreadWorker&) {
        NetWorkCheck();
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
    };
    worker_ = ThreadPoolUtils::AddThread(pass, thread_name, ThreadPoolUtils::Ground::Background);
}

void ServerConnection::End() {
    // The thread ends first, as its pass calls virtual methods of the derived object; then the
    // network is stopped, whose callbacks do the same.
    if (worker_) {
        worker_->RequestStop();
        worker_->WaitForEnd();
    }
    Replace(Lock(mutex_), nullptr);
}

// ---- connecting

void ServerConnection::Connect(const Endpoint& server, Connected connected) {
    Lock lock(mutex_);
    server_ = server;
    wanted_ = true;
    retry_time_ = RETRY_LIMIT;
    ConnectNetwork(std::move(lock), std::move(connected));
}

void ServerConnection::ConnectNetwork(Lock lock, Connected connected) {
    // Replace raises number_ by one under this same lock, so the callbacks made here already carry
    // the number their connection will have.
    const int64_t number = number_ + 1;
    const Endpoint server = server_;
    const Network network = MakeNetwork(number);
    Replace(std::move(lock), network);

    engine::LogInfo("尝试连接  ", server.ip, ":", server.port);
    const auto end = [self = engine::Ref<ServerConnection>(this), number, server, connected](bool success) {
        if (!self) return;
        success = self->TakeResult(number, success);
        if (success) {
            engine::LogInfo("连接成功  ", server.ip, ":", server.port);
        } else {
            engine::LogError("连接失败  ", server.ip, ":", server.port);
        }
        if (connected) connected(success);
    };
    if (network) {
        // Called without the lock. If somebody closes the connection in between, number_ has risen
        // and TakeResult turns the result into false.
        network->Connect(server.ip, server.port, end);
    } else {
        engine::LogError("there is no transport ", static_cast<int32_t>(NETWORK_TYPE.load()));
        // Posted, so that the result comes on the main thread here too. It leads to RETRY, and the
        // next attempt reads NETWORK_TYPE anew.
        engine::MainThread::Post([end] { end(false); });
    }
}

ServerConnection::Network ServerConnection::MakeNetwork(int64_t number) {
    const NetWorkType type = NETWORK_TYPE;
    const auto receive = [this, number](ByteBuf message) {
        // Compared under the lock, but the message is handled without it, since the derived class
        // may call back into this one. OnPong compares again, as the connection may have been
        // replaced meanwhile.
        const bool is_current = [&] {
            const Lock lock(mutex_);
            return number == number_;
        }();
        if (is_current && DoPressMessage(std::move(message))) OnPong(number);
    };
    return tolvi::MakeNetWork(type,
                              {.received = receive,
                               .failed = [](const std::string& problem) { engine::LogError(problem); },
                               .now = [this] { return StampTime(); },
                               .name = engine::Concat(NameOf(type), name_, server_.ip, ":", server_.port)});
}

void ServerConnection::Replace(Lock lock, Network network) {
    ++number_;
    network_.swap(network);
    answered_ = false;
    armed_ = false;
    // Stop waits for a callback that is under way, and that callback may be waiting for mutex_:
    // with the lock held, neither would ever go on.
    lock.unlock();
    if (network) network->Stop();
}

bool ServerConnection::TakeResult(int64_t number, bool success) {
    const Lock lock(mutex_);
    if (number != number_) return false;  // somebody has closed it, or wants another server by now
    step_ = success ? NET_CHECK_STEP::CHECK_PING : NET_CHECK_STEP::RETRY;
    armed_ = true;
    // Asks at once: until the server has answered, nobody counts it as there.
    last_network_check_time_ = now_() - PING_INTERVAL_TIME - 1;
    return success;
}

void ServerConnection::CloseConnect() {
    engine::LogInfo("================= CloseConnect   ==========");
    Lock lock(mutex_);
    wanted_ = false;
    Replace(std::move(lock), nullptr);
}

bool ServerConnection::IsConnected() const {
    const Lock lock(mutex_);
    return answered_ && network_ && network_->IsRunning();
}

int64_t ServerConnection::ConnectionNumber() const {
    const Lock lock(mutex_);
    return number_;
}

bool ServerConnection::IsOpen(int64_t connection_number) const {
    const Lock lock(mutex_);
    return connection_number == number_ && network_ && network_->IsRunning();
}

bool ServerConnection::IsWanted() const {
    const Lock lock(mutex_);
    return wanted_;
}

bool ServerConnection::Send(ByteBuf message) {
    // The copy keeps the network alive through the call, even if another thread replaces it
    // meanwhile.
    const Network network = [&] {
        const Lock lock(mutex_);
        return network_;
    }();
    if (!network || !network->IsRunning()) return false;
    network->Send(std::move(message));
    return true;
}

ServerConnection::Endpoint ServerConnection::Server() const {
    const Lock lock(mutex_);
    return server_;
}

ServerConnection::NET_CHECK_STEP ServerConnection::network_check_state() const {
    const Lock lock(mutex_);
    return step_;
}

// ---- whether the server is there

void ServerConnection::NetWorkCheck() {
    Lock lock(mutex_);
    if (!armed_) return;
    const int64_t now = now_();
    switch (step_) {
        case NET_CHECK_STEP::CHECK_PING:
            if (now - last_network_check_time_ <= PING_INTERVAL_TIME) return;
            step_ = NET_CHECK_STEP::CHECK_PONG;  // before the answer can come
            last_send_ping_time_ = last_moved_time_ = now;
            // The result is dropped: the call only brings the counters up to date, so that what
            // moved before the ping doesn't count.
            HasMoved(network_.get());  // from now on
            lock.unlock();
            Send(Ping());
            return;
        case NET_CHECK_STEP::CHECK_PONG:
            // Over a slow line the answer comes behind all that was said before.
            if (HasMoved(network_.get())) last_moved_time_ = now;
            // Counted from the last movement, not from the ping: with a limit of 2000, a ping at
            // 10000 and movement last seen at 11500, the first look after 13500 gives up.
            if (now - last_moved_time_ > PING_TIMEOUT_TIME) step_ = NET_CHECK_STEP::RETRY;
            return;
        case NET_CHECK_STEP::RETRY:
            if (now - last_retry_time_ <= RETRY_INTERVAL_TIME) return;
            last_retry_time_ = now;
            // The first of 100 attempts leaves 99, which ReConnect reports as attempt 100 - 99 =
            // 1. When 0 are left, the next look gets -1 and sets FAILD, which the look after it
            // carries out.
            if (--retry_time_ < 0) {
                step_ = NET_CHECK_STEP::FAILD;
            } else {
                ReConnect(std::move(lock));
            }
            return;
        case NET_CHECK_STEP::FAILD:
            step_ = NET_CHECK_STEP::NONE;
            // Closed first: whoever hears of it may connect again at once.
            Replace(std::move(lock), nullptr);
            engine::Guard("lost connection", [&] { OnNetworkTimeout(); });
            return;
        case NET_CHECK_STEP::NONE:
            return;
    }
}

void ServerConnection::ReConnect(Lock lock) {
    const int64_t number = number_;
    const int32_t attempt = RETRY_LIMIT - retry_time_;
    lock.unlock();
    engine::Guard("reconnect", [&] { OnRetry(attempt, RETRY_LIMIT); });
    lock.lock();
    if (number != number_) return;  // somebody has closed it, or connects by himself
    ConnectNetwork(std::move(lock), [this](bool success) {
        if (success) OnReconnected();
    });
}

void ServerConnection::OnPong(int64_t number) {
    Endpoint server;
    {
        const Lock lock(mutex_);
        if (number != number_) return;
        const int64_t now = now_();
        // A ping sent at 10000 and answered at 10080 gives 80. An answer that comes when step_ is
        // already RETRY still sets the lag, but doesn't call off the new attempt.
        net_lag_time_ = static_cast<int32_t>(now - last_send_ping_time_);
        if (step_ != NET_CHECK_STEP::CHECK_PONG) return;
        step_ = NET_CHECK_STEP::CHECK_PING;
        // A reconnect alone doesn't give the attempts back, so a server that accepts connections
        // but never answers uses them up in the end.
        retry_time_ = RETRY_LIMIT;
        last_network_check_time_ = now;
        if (std::exchange(answered_, true)) return;
        server = server_;
    }
    OnStable(server);
}

}  // namespace game
