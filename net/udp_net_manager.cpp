/*
 * Sends requests to the game server and brings its messages to handlers on the main thread. The
 * network thread reads each header, decodes the record and queues it; MainThreadUpdate empties the
 * queues, and Call passes each message to the handlers of its type. Messages for scripts stay
 * undecoded and have a queue and a handler of their own. The mutexes guard the queues, the handler
 * lists and the waiting callback, and none is held while a handler runs.
 */
#include "net/udp_net_manager.h"

#include <algorithm>

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "net/connection_events.h"
#include "net/message_trace.h"
#include "net/messages/account.h"
#include "net/messages/message_catalogue.h"
#include "net/socket_utils.h"

namespace game {

using tolvi::ByteBuf;

namespace {

// 40000 to 49999, 140000 to 149999 and so on.
bool IsForScripts(int32_t type) {
    // 145012 / 10000 is 14, whose last digit is 4, so it belongs to the scripts; 50000 gives 5 and
    // doesn't.
    return type > 39999 && type / 10000 % 10 == 4;
}

}  // namespace

UDPNetManager::UDPNetManager(Checks checks, Clock now) : ServerConnection("GAME SERVER", now) {
    if (checks == Checks::OnItsThread) StartChecks("NetWorkCheck");
}

UDPNetManager::~UDPNetManager() {
    // Comes before the members are destroyed, since the check thread and the network's callbacks
    // use them.
    End();
}

// ---- the connection

void UDPNetManager::DoConnect(const std::string& ip, int32_t port, Connected connected) {
    const auto end = [this, connected](bool success) {
        if (success) mustbelocal();
        if (connected) connected(success);
    };
    if (IsConnected() && Server() == Endpoint{ip, port}) {
        engine::LogInfo("网络重复连接？？？？？ ", ip, ":", port);
        // Posted, so that the caller hears of it on the main thread, just as after a real connect.
        engine::MainThread::Post([end] { end(true); });
    } else {
        Connect({ip, port}, end);
    }
}

void UDPNetManager::MustBeConnet(const std::string& ip, int32_t port, Connected connected) {
    {
        const std::lock_guard lock(waiting_mutex_);
        // There is one place to wait: a later call replaces a callback that is still waiting,
        // which then isn't called. A failed attempt leaves it waiting, as mustbelocal only reports
        // success.
        must_be_connected_ = {{ip, port}, std::move(connected)};
    }
    DoConnect(ip, port);
}

// Whoever waits for this server, and for no other.
void UDPNetManager::mustbelocal() {
    const Endpoint server = Server();
    const Connected connected = [&] {
        const std::lock_guard lock(waiting_mutex_);
        return server == must_be_connected_.server ? std::exchange(must_be_connected_.connected, {})
                                                   : Connected();
    }();
    // Taken out under the lock but called without it, so the callback may itself call
    // MustBeConnet.
    if (connected) connected(true);
}

void UDPNetManager::OnStable(const Endpoint& server) {
    EVENT_DEFINE::SOCKET_SATBLE_CONNNETED.Raise(server.ip, server.port);
}

void UDPNetManager::OnRetry(int32_t attempt, int32_t most) {
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_RECONNECT.Raise(attempt, most);
}

void UDPNetManager::OnNetworkTimeout() {
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_ERROR.Raise("UDPNetManager NetWork TimeOut");
}

// ---- requests

void UDPNetManager::SendById(int32_t type, Payload data) {
    // Tables may name requests that the schema doesn't know, or knows with another record.
    if (!MessageCatalogue::requests.Carries(type, data)) {
        engine::LogWarning("by the schema, request ", type, " carries no ",
                           data ? data.RecordType()->name : "empty record");
    }
    MessageTrace::Sent(type, data);
    const C2S_Message_VO message = SocketUtils::CreateC2SMessage(type, std::move(data));
    const bool is_sent = ServerConnection::Send(SocketUtils::MessageToBytes(message));
    if (is_sent) last_send_message_time_ = server_time();
}

// Not what the player does, so it does not count for idle limits.
ByteBuf UDPNetManager::Ping() const {
    return SocketUtils::MessageToBytes(SocketUtils::CreateC2SMessage(C2S_MESSAGE_TYPE::PING, C2S_EmptyVO()));
}

// ---- what the server says

bool UDPNetManager::DoPressMessage(ByteBuf message) {
    int32_t type = 0;
    int64_t time = 0;
    message.Read(type);  // one without a header goes no further
    message.Read(time);
    server_time_ = time;
    // Queued before a PONG is reported, so when OnStable is called for the first answer, that
    // answer is already in the queue.
    Queue(type, time, message);
    return type == S2C_MESSAGE_TYPE::PONG;
}

void UDPNetManager::Queue(int32_t type, int64_t server_time, ByteBuf& message) {
    // Left as bytes, with the reader behind type and time, for the script handler to decode.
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
        // The exception came before the assignment, so decoded is still as constructed. With type
        // and time filled in, the message reaches its handlers without a record.
        decoded.type = type;
        decoded.server_time = server_time;
    }
    const std::lock_guard lock(messages_mutex_);
    messages_.push_back(std::move(decoded));
}

// ---- the main thread

void UDPNetManager::MainThreadUpdate(double step) {
    // Takes the whole queue in one step, so handlers run without the lock and the network thread
    // can go on queueing.
    const auto take = [this](auto& queue) {
        const std::lock_guard lock(messages_mutex_);
        return std::exchange(queue, {});
    };
    // Also what comes meanwhile.
    for (auto messages = take(messages_); !messages.empty(); messages = take(messages_)) {
        for (const S2C_MessageVO& message : messages) Call(message);
    }
    // Script messages come after all the others, so the order between the two kinds isn't kept.
    // Without a handler they are dropped.
    for (auto messages = take(script_messages_); !messages.empty(); messages = take(script_messages_)) {
        for (ScriptEntry& entry : messages) {
            if (!script_handler_) continue;
            engine::Guard("script message",
                          [&] { script_handler_(std::move(entry.message), entry.type, entry.server_time); });
        }
    }
    // Steps count in whole milliseconds; the next message brings the rest.
    server_time_ += static_cast<int32_t>(static_cast<float>(step) * 1000.0f);
}

void UDPNetManager::LocalServerMessageInvoke(const S2C_MessageVO& message) {
    // Handled at once on the caller's thread, ahead of whatever is still queued.
    Call(message);
}

void UDPNetManager::Call(const S2C_MessageVO& message) {
    // Behind all that the server has said before.
    if (message.type == S2C_MESSAGE_TYPE::PONG) {
        ++answered_pings_;
        return;
    }
    // A list is never changed once it is in handlers_, only replaced by a new one. So it can be
    // walked without the lock, and a different pointer means that somebody has registered or
    // unregistered since.
    const auto current = [&]() -> std::shared_ptr<const Handlers> {
        const std::lock_guard lock(handlers_mutex_);
        const auto found = handlers_.find(message.type);
        return found == handlers_.end() ? nullptr : found->second;
    };
    const std::shared_ptr<const Handlers> handlers = current();
    MessageTrace::Received(message, handlers ? handlers->size() : 0);
    // Held until this method returns, and so beyond the last handler.
    const std::shared_ptr<void> witnessed = witness_ ? witness_(message) : nullptr;
    if (!handlers) return;
    for (const Handler& handler : *handlers) {
        // An earlier one may have closed the screen of this one.
        const std::shared_ptr<const Handlers> now = current();
        // If A, called first, unregisters B, the list is a new one without B, and B is skipped. A
        // handler added meanwhile isn't in the list being walked and first hears the next message.
        if (now != handlers && (!now || std::find(now->begin(), now->end(), handler) == now->end())) continue;
        engine::Guard("message handler", [&] { handler(message); });
    }
}

void UDPNetManager::RegCallBack(int32_t type, const Handler& handler) {
    const std::lock_guard lock(handlers_mutex_);
    std::shared_ptr<const Handlers>& handlers = handlers_[type];
    Handlers changed = handlers ? *handlers : Handlers();
    // Duplicates are kept: a handler registered twice is called twice and has to be unregistered
    // twice.
    changed.push_back(handler);
    handlers = std::make_shared<const Handlers>(std::move(changed));
}

size_t UDPNetManager::HandledTypes() const {
    const std::lock_guard lock(handlers_mutex_);
    return handlers_.size();
}

void UDPNetManager::UnRegCallBack(int32_t type, const Handler& handler) {
    const std::lock_guard lock(handlers_mutex_);
    const auto found = handlers_.find(type);
    if (found == handlers_.end()) return;
    Handlers changed = *found->second;
    const auto last = std::find(changed.rbegin(), changed.rend(), handler);
    if (last == changed.rend()) return;
    // Removes the latest equal registration: in A, B, A the reverse search stops at index 2, whose
    // base() is 3, and one step further gives 2, the element to erase. A, B remain.
    changed.erase(std::next(last).base());
    if (changed.empty()) {
        // No empty list stays behind, so HandledTypes counts only types that have a handler.
        handlers_.erase(found);
    } else {
        found->second = std::make_shared<const Handlers>(std::move(changed));
    }
}

}  // namespace game

INSTANCE(game::UDPNetManager)
