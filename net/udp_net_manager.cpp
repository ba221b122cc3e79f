#include "net/udp_net_manager.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "base/game_event_manager.h"
#include "base/thread_worker.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "net/messages/account.h"
#include "net/socket_utils.h"

namespace game {

using tolvi::ByteBuf;
using tolvi::GameEventManager;
using tolvi::NetWorkType;

namespace {

std::string_view NameOf(NetWorkType type) {
    switch (type) {
        case NetWorkType::Kcp:
            return "UDP GAME SERVER";
        case NetWorkType::WebSocket:
            return "WWS GAME SERVER";
        default:
            return "TCP GAME SERVER";
    }
}

}  // namespace

int64_t UDPNetManager::SteadyMilliseconds() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

UDPNetManager::UDPNetManager(Checks checks, Clock now) : now_(now) {
    if (checks == Checks::ByHand) return;
    const auto pass = [this](tolvi::ThreadWorker&) {
        NetWorkCheck();
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
    };
    worker_ =
        tolvi::ThreadPoolUtils::AddThread(pass, "NetWorkCheck", tolvi::ThreadPoolUtils::Ground::Background);
}

UDPNetManager::~UDPNetManager() {
    if (worker_) {
        worker_->RequestStop();
        worker_->WaitForEnd();
    }
    if (network_) network_->Stop();
}

void UDPNetManager::DoConnect(const std::string& ip, int32_t port, Connected connected) {
    const Endpoint endpoint{ip, port};
    {
        std::unique_lock lock(mutex_);
        if (endpoint_ == endpoint && answered_ && network_ && network_->IsRunning()) {
            lock.unlock();
            engine::LogWarning("网络重复连接？？？？？ ", ip, ":", port);
            if (connected) engine::MainThread::Post([connected] { connected(true); });
            return;
        }
        endpoint_ = endpoint;
        retry_time_ = RETRY_LIMIT;
    }
    ConnectNetwork(std::move(connected));
}

void UDPNetManager::MustBeConnet(const std::string& ip, int32_t port, Connected connected) {
    {
        const std::lock_guard lock(mutex_);
        must_be_connected_ = {{ip, port}, std::move(connected)};
    }
    // After a failure the next attempt may do it.
    DoConnect(ip, port, [this](bool success) {
        if (success) TellWaiting();
    });
}

void UDPNetManager::TellWaiting() {
    Connected connected;
    {
        const std::lock_guard lock(mutex_);
        if (must_be_connected_.endpoint == endpoint_)
            connected = std::exchange(must_be_connected_.connected, {});
    }
    if (connected) connected(true);
}

void UDPNetManager::ConnectNetwork(Connected connected) {
    Network network, earlier;
    Endpoint endpoint;
    {
        const std::lock_guard lock(mutex_);
        const int64_t number = ++network_number_;
        endpoint = endpoint_;
        const NetWorkType type = NETWORK_TYPE;
        network = tolvi::MakeNetWork(
            type,
            {.received = [this, number](ByteBuf message) { DoPressMessage(number, std::move(message)); },
             .failed = [](const std::string& problem) { engine::LogError(problem); },
             .now = [this] { return server_time(); },
             .name = engine::Concat(NameOf(type), endpoint.ip, ":", endpoint.port)});
        earlier = std::exchange(network_, network);
        answered_ = false;
        armed_ = false;
    }
    if (earlier) earlier->Stop();
    engine::LogInfo("尝试连接  ", endpoint.ip, ":", endpoint.port);
    const auto end = [this, network, endpoint, connected](bool success) {
        OnConnectEnd(network, endpoint, success, connected);
    };
    if (network) {
        network->Connect(endpoint.ip, endpoint.port, end);
    } else {
        engine::LogError("there is no transport ", static_cast<int32_t>(NETWORK_TYPE.load()));
        engine::MainThread::Post([end] { end(false); });
    }
}

void UDPNetManager::OnConnectEnd(const Network& network, const Endpoint& endpoint, bool success,
                                 const Connected& connected) {
    bool is_current = false;
    {
        const std::lock_guard lock(mutex_);
        is_current = network == network_ && endpoint == endpoint_;
        if (is_current) {
            step_ = success ? NET_CHECK_STEP::CHECK_PING : NET_CHECK_STEP::RETRY;
            armed_ = true;
            if (success) {
                last_network_check_time_ = now_();
                need_load_cache_ = true;
            }
        }
    }
    // Somebody has closed it, or wants another server by now.
    if (!is_current) {
        if (network) network->Stop();
        success = false;
    }
    engine::LogInfo(success ? "连接成功  " : "连接失败  ", endpoint.ip, ":", endpoint.port);
    if (connected) connected(success);
}

void UDPNetManager::CloseConnect() {
    engine::LogInfo("================= CloseConnect   ==========");
    Network network;
    {
        const std::lock_guard lock(mutex_);
        network = std::exchange(network_, nullptr);
        ++network_number_;
        answered_ = false;
        armed_ = false;
    }
    if (network) network->Stop();
}

UDPNetManager::Network UDPNetManager::Current() const {
    const std::lock_guard lock(mutex_);
    return network_ && network_->IsRunning() ? network_ : nullptr;
}

bool UDPNetManager::IsConnected() const {
    const std::lock_guard lock(mutex_);
    return answered_ && network_ && network_->IsRunning();
}

UDPNetManager::NET_CHECK_STEP UDPNetManager::network_check_state() const {
    const std::lock_guard lock(mutex_);
    return step_;
}

void UDPNetManager::Send(int32_t type, Payload data) {
    Send(SocketUtils::CreateC2SMessage(type, std::move(data)));
}

void UDPNetManager::Send(const C2S_Message_VO& message) {
    const Network network = Current();
    if (!network) return;
    network->Send(SocketUtils::MessageToBytes(message));
    last_send_message_time_ = server_time();
}

// ---- whether the server is there

void UDPNetManager::NetWorkCheck() {
    std::unique_lock lock(mutex_);
    if (!armed_) return;
    const int64_t now = now_();
    switch (step_) {
        case NET_CHECK_STEP::CHECK_PING:
            if (now - last_network_check_time_ <= PING_INTERVAL_TIME) return;
            step_ = NET_CHECK_STEP::CHECK_PONG;
            last_send_ping_time_ = now;
            lock.unlock();
            SendPing();
            return;
        case NET_CHECK_STEP::CHECK_PONG:
            if (now - last_send_ping_time_ > PING_TIMEOUT_TIME) step_ = NET_CHECK_STEP::RETRY;
            return;
        case NET_CHECK_STEP::RETRY:
            if (now - last_retry_time_ <= RETRY_INTERVAL_TIME) return;
            if (--retry_time_ < 0) {
                step_ = NET_CHECK_STEP::FAILD;
                return;
            }
            last_retry_time_ = now;
            lock.unlock();
            ReConnect();
            return;
        case NET_CHECK_STEP::FAILD:
            step_ = NET_CHECK_STEP::NONE;
            lock.unlock();
            GiveUp();
            return;
        case NET_CHECK_STEP::NONE:
            return;
    }
}

// Not what the player does, so it does not count for idle limits.
void UDPNetManager::SendPing() {
    if (const Network network = Current()) {
        network->Send(SocketUtils::MessageToBytes(
            SocketUtils::CreateC2SMessage(C2S_MESSAGE_TYPE::PING, C2S_EmptyVO())));
    }
}

void UDPNetManager::ReConnect() {
    int32_t attempt = 0;
    {
        const std::lock_guard lock(mutex_);
        attempt = RETRY_LIMIT - retry_time_;
    }
    GameEventManager::Instance().DispatchEvent("SOCKET_EVENT_NET_WORK_RECONNECT", attempt, RETRY_LIMIT);
    ConnectNetwork([this](bool success) {
        if (success) TellWaiting();
    });
}

void UDPNetManager::GiveUp() {
    GameEventManager::Instance().DispatchEvent("SOCKET_EVENT_NET_WORK_ERROR",
                                               std::string("UDPNetManager NetWork TimeOut"));
    CloseConnect();
}

// ---- what the server says

void UDPNetManager::DoPressMessage(int64_t number, ByteBuf message) {
    int32_t type = 0;
    int64_t time = 0;
    message.Read(type);  // one without a header goes no further
    message.Read(time);
    {
        const std::lock_guard lock(mutex_);
        if (number != network_number_) return;
    }
    server_time_ = time;
    if (type == S2C_MESSAGE_TYPE::PONG) {
        OnPong(number);
    } else {
        Queue(type, time, message);
    }
}

void UDPNetManager::OnPong(int64_t number) {
    Endpoint endpoint;
    bool is_stable = false;
    {
        const std::lock_guard lock(mutex_);
        const int64_t now = now_();
        net_lag_time_ = static_cast<int32_t>(now - last_send_ping_time_);
        if (number != network_number_ || step_ != NET_CHECK_STEP::CHECK_PONG) return;
        answered_ = true;
        step_ = NET_CHECK_STEP::CHECK_PING;
        retry_time_ = RETRY_LIMIT;
        last_network_check_time_ = now;
        is_stable = std::exchange(need_load_cache_, false);
        endpoint = endpoint_;
    }
    if (is_stable) {
        GameEventManager::Instance().DispatchEvent("SOCKET_SATBLE_CONNNETED", endpoint.ip, endpoint.port);
    }
}

void UDPNetManager::Queue(int32_t type, int64_t server_time, ByteBuf& message) {
    if (IsForScripts(type)) {
        const std::lock_guard lock(messages_mutex_);
        script_messages_.push_back({type, server_time, std::move(message)});
        return;
    }
    S2C_MessageVO decoded;
    // One that cannot be read costs its record, not the connection.
    const bool is_whole =
        engine::Guard("server message", [&] { decoded = S2C_MessageVO(type, server_time, message); });
    if (!is_whole) {
        engine::LogError("a message of type ", type, " cannot be read");
        decoded.type = type;
        decoded.server_time = server_time;
    }
    const std::lock_guard lock(messages_mutex_);
    messages_.push_back(std::move(decoded));
}

// ---- the main thread

void UDPNetManager::MainThreadUpdate(double step) {
    const auto take = [this](auto& queue) {
        const std::lock_guard lock(messages_mutex_);
        return std::exchange(queue, {});
    };
    // Also what comes meanwhile.
    for (auto messages = take(messages_); !messages.empty(); messages = take(messages_)) {
        for (const S2C_MessageVO& message : messages) Call(message);
    }
    for (auto messages = take(script_messages_); !messages.empty(); messages = take(script_messages_)) {
        for (ScriptEntry& entry : messages) {
            if (!script_handler_) continue;
            engine::Guard("script message",
                          [&] { script_handler_(std::move(entry.message), entry.type, entry.server_time); });
        }
    }
    server_time_ += static_cast<int32_t>(static_cast<float>(step) * 1000.0f);
}

void UDPNetManager::LocalServerMessageInvoke(const S2C_MessageVO& message) {
    Call(message);
}

void UDPNetManager::Call(const S2C_MessageVO& message) {
    const auto current = [&]() -> std::shared_ptr<const Handlers> {
        const std::lock_guard lock(handlers_mutex_);
        const auto found = handlers_.find(message.type);
        return found == handlers_.end() ? nullptr : found->second;
    };
    const std::shared_ptr<const Handlers> handlers = current();
    if (!handlers) return;
    for (const Handler& handler : *handlers) {
        // An earlier one may have closed the screen of this one.
        const std::shared_ptr<const Handlers> now = current();
        if (now != handlers && (!now || std::find(now->begin(), now->end(), handler) == now->end())) continue;
        engine::Guard("message handler", [&] { handler(message); });
    }
}

void UDPNetManager::RegCallBack(int32_t type, const Handler& handler) {
    const std::lock_guard lock(handlers_mutex_);
    std::shared_ptr<const Handlers>& handlers = handlers_[type];
    Handlers changed = handlers ? *handlers : Handlers();
    changed.push_back(handler);
    handlers = std::make_shared<const Handlers>(std::move(changed));
}

void UDPNetManager::UnRegCallBack(int32_t type, const Handler& handler) {
    const std::lock_guard lock(handlers_mutex_);
    const auto found = handlers_.find(type);
    if (found == handlers_.end()) return;
    Handlers changed = *found->second;
    const auto last = std::find(changed.rbegin(), changed.rend(), handler);
    if (last == changed.rend()) return;
    changed.erase(std::next(last).base());
    if (changed.empty()) {
        handlers_.erase(found);
    } else {
        found->second = std::make_shared<const Handlers>(std::move(changed));
    }
}

}  // namespace game
