#include "net/chat_socket_manager.h"

#include <utility>

#include "engine/core/guard.h"
#include "engine/core/main_thread.h"
#include "net/connection_events.h"
#include "net/message_trailer.h"
#include "net/messages/chat.h"
#include "net/messages/shared_records.h"
#include "net/udp_net_manager.h"

namespace game {

using tolvi::ByteBuf;

namespace {

bool IsChannel(const std::string& id) {
    return !id.empty() && id != "empty";
}

}  // namespace

ChatSocketManager::ChatSocketManager(Checks checks, Clock now) : ServerConnection("CHAT SERVER", now) {
    if (checks == Checks::OnItsThread) StartChecks("ChatNetWorkCheck");
}

ChatSocketManager::~ChatSocketManager() {
    End();
}

void ChatSocketManager::DoConnect(const std::string& host, int32_t port, std::string_view project_id) {
    project_id_.Set(std::string(project_id));
    Connect({host, port}, {});
}

void ChatSocketManager::QuitClear() {
    CloseConnect();
    {
        const std::lock_guard lock(channels_mutex_);
        channel_map_.Clear();
    }
    const std::lock_guard lock(messages_mutex_);
    message_queue_.clear();
}

bool ChatSocketManager::IsConnected() const {
    const std::lock_guard lock(channels_mutex_);
    return told_connection_ == ConnectionNumber() && ServerConnection::IsConnected();
}

void ChatSocketManager::OnReconnected() {
    EVENT_DEFINE::SOCKET_EVENT_RECONNECT_SUCCEED.Queue();
}

// Nobody else would begin anew once the player's network, or the server, is back.
void ChatSocketManager::OnNetworkTimeout() {
    engine::MainThread::Post([self = engine::Ref(this)] {
        if (self && self->IsWanted()) self->Connect(self->Server(), {});
    });
}

// ---- channels

void ChatSocketManager::JoinChannel(const std::vector<C2S_JoinChannelVO>& channels) {
    const std::lock_guard lock(channels_mutex_);
    std::vector<C2S_JoinChannelVO> joined;
    for (const C2S_JoinChannelVO& channel : channels) {
        if (IsChannel(channel.channel_id) && channel_map_.Add(channel.channel_id, channel))
            joined.push_back(channel);
    }
    TellJoined(joined);
}

void ChatSocketManager::QuitChannel(const std::vector<std::string>& channel_ids) {
    const std::lock_guard lock(channels_mutex_);
    C2S_QuitChannelVOs left;
    for (const std::string& id : channel_ids) {
        if (channel_map_.Remove(id)) left.channel_id.push_back(id);
    }
    if (left.channel_id.size() == 1) {
        Tell(C2S_ChatMessageType::quit_channel, C2S_QuitChannelVO{.channel_id = left.channel_id.front()});
    } else if (!left.channel_id.empty()) {
        Tell(C2S_ChatMessageType::quit_channel_multy, left);
    }
}

std::vector<std::string> ChatSocketManager::Channels() const {
    const std::lock_guard lock(channels_mutex_);
    return channel_map_.Keys();
}

void ChatSocketManager::DoConnectAllChannel() {
    const std::lock_guard lock(channels_mutex_);
    told_connection_ = ConnectionNumber();
    TellJoined(channel_map_.Values());
}

void ChatSocketManager::TellJoined(const std::vector<C2S_JoinChannelVO>& channels) {
    if (channels.size() == 1) {
        Tell(C2S_ChatMessageType::join_channel, channels.front());
    } else if (!channels.empty()) {
        Tell(C2S_ChatMessageType::join_channel_multy, C2S_JoinChannelVOs{.join_vos = channels});
    }
}

void ChatSocketManager::Tell(int32_t type, Payload change) {
    if (told_connection_ == ConnectionNumber()) Send(MessageToBytes(type, std::move(change)));
}

// ---- what is said

bool ChatSocketManager::SendMessage(const C2S_SendMessageVO& message) {
    return IsConnected() && Send(MessageToBytes(C2S_ChatMessageType::send_message, message));
}

ByteBuf ChatSocketManager::MessageToBytes(int32_t type, Payload data) const {
    const C2S_MessageChat_VO message{.type = type, .project_id = *project_id_.Get(), .data = std::move(data)};
    ByteBuf buffer(message.bit_length() + tolvi::MessageTrailer::size);
    message.write(buffer);
    return buffer;
}

ByteBuf ChatSocketManager::Ping() const {
    return MessageToBytes(C2S_ChatMessageType::ping, C2S_EmptyVO());
}

int64_t ChatSocketManager::StampTime() const {
    return UDPNetManager::Instance().server_time();
}

bool ChatSocketManager::DoPressMessage(ByteBuf bytes) {
    S2C_MessageChatVO message;
    message.read(bytes);
    if (message.type == S2C_ChatMessageType::pong) return true;
    const std::lock_guard lock(messages_mutex_);
    message_queue_.push_back(std::move(message));
    return false;
}

void ChatSocketManager::MainThreadUpdate(const Take& take) {
    std::deque<S2C_MessageChatVO> messages;
    {
        const std::lock_guard lock(messages_mutex_);
        messages.swap(message_queue_);
    }
    for (const S2C_MessageChatVO& message : messages) {
        engine::Guard("message of the chat", [&] { take(message); });
    }
}

}  // namespace game

INSTANCE(game::ChatSocketManager)
