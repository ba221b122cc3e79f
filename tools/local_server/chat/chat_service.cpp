#include "tools/local_server/chat/chat_service.h"

#include <utility>

#include "base/serialization/byte_buf.h"
#include "base/storage/json_manager.h"
#include "base/utils.h"
#include "config/constants/chat_channel_type.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "net/messages/chat_envelopes.h"

namespace game {

namespace {

// What has been said to a player alone stays with him.
constexpr Kept<S2C_SendMessages> private_lines{"chat"};

Said SayInChat(int32_t type, const Payload& data = {}, ChatRefusal refusal = ChatRefusal::None) {
    const S2C_MessageChatVO message{.type = type,
                                    .code = static_cast<int32_t>(refusal),
                                    .server_time = tolvi::Utils::GetCurrentMillisecond(),
                                    .data = data};
    tolvi::ByteBuf buffer(message.bit_length());
    message.write(buffer);
    const engine::ByteView bytes = buffer.GetRaw();
    return {bytes.begin(), bytes.end()};
}

void Add(S2C_SendMessages& lines, const S2C_SendMessageVO& line) {
    constexpr size_t most = 50;
    if (lines.messages.size() >= most) lines.messages.erase(lines.messages.begin());
    lines.messages.push_back(line);
}

S2C_SendMessageVO LineOf(const std::string& channel, const std::string& text, ChatVO sender,
                         int32_t seconds_ago) {
    if (sender.channel_id.empty()) sender.channel_id = channel;
    return {.project_id = std::string(DEFINE::CHAT_PROJECT_ID),
            .channel_id = channel,
            .message = text,
            .parameter = tolvi::JsonManager::JsonVoToString(sender),
            .server_time = static_cast<int32_t>(tolvi::Utils::GetCurrentSecond()) - seconds_ago,
            .session_id = sender.session_id};
}

}  // namespace

int32_t ChatService::OwnerOf(std::string_view channel) {
    constexpr std::string_view own = "private_";
    const size_t at = channel.find(own);
    int32_t player = 0;
    if (at == channel.npos || !engine::ParseNumber(channel.substr(at + own.size()), player)) return 0;
    return player;
}

Messages ChatService::Answer(const far_end::GameServer::Message& message) {
    C2S_MessageChat_VO request;
    tolvi::ByteBuf bytes(message.content, tolvi::ByteBuf::Content::Borrowed);
    if (!engine::Guard("request to the chat", [&] { request.read(bytes); })) return {};
    Messages answers;
    switch (request.type) {
        case C2S_ChatMessageType::ping.id:
            return {SayInChat(S2C_ChatMessageType::pong)};
        case C2S_ChatMessageType::join_channel.id:
            return {Join(message.connection, request.data.Get<C2S_JoinChannelVO>())};
        case C2S_ChatMessageType::join_channel_multy.id:
            for (const C2S_JoinChannelVO& wanted : request.data.Get<C2S_JoinChannelVOs>().join_vos)
                answers.push_back(Join(message.connection, wanted));
            return answers;
        case C2S_ChatMessageType::quit_channel.id:
            Quit(message.connection, request.data.Get<C2S_QuitChannelVO>().channel_id);
            return {};
        case C2S_ChatMessageType::quit_channel_multy.id:
            for (const std::string& id : request.data.Get<C2S_QuitChannelVOs>().channel_id)
                Quit(message.connection, id);
            return {};
        case C2S_ChatMessageType::send_message.id: {
            const ChatRefusal refusal = Take(message.connection, request.data.Get<C2S_SendMessageVO>());
            if (refusal == ChatRefusal::None) return {};
            return {SayInChat(S2C_ChatMessageType::send_message, S2C_SendMessageVO(), refusal)};
        }
        default:
            return {};
    }
}

Said ChatService::Join(int connection, const C2S_JoinChannelVO& wanted) {
    constexpr int32_t reply = S2C_ChatMessageType::join_channel;
    const int32_t owner = OwnerOf(wanted.channel_id);
    // Nobody hears what is said to others.
    if (owner != 0 && speakers_.try_emplace(connection, owner).first->second != owner)
        return SayInChat(reply, S2C_SendMessages(), ChatRefusal::NotHimself);
    const auto [place, is_new] = channels_.try_emplace(wanted.channel_id);
    Channel& channel = place->second;
    if (is_new) {
        channel.is_lasting = wanted.is_auto_release == 0;
        opened(wanted.channel_id);
    }
    channel.members.insert(connection);
    return SayInChat(reply, owner == 0 ? channel.lines : players_.Find(owner, private_lines));
}

void ChatService::Quit(int connection, const std::string& id) {
    const auto channel = channels_.find(id);
    if (channel == channels_.end()) return;
    channel->second.members.erase(connection);
    if (channel->second.members.empty() && !channel->second.is_lasting) channels_.erase(channel);
}

void ChatService::Part(int connection) {
    speakers_.erase(connection);
    std::vector<std::string> joined;
    for (const auto& [id, channel] : channels_) {
        if (channel.members.contains(connection)) joined.push_back(id);
    }
    for (const std::string& id : joined) Quit(connection, id);
}

ChatRefusal ChatService::Take(int connection, const C2S_SendMessageVO& line) {
    const auto sender = tolvi::JsonManager::ReadVO<ChatVO>("a line of the chat", line.parameter);
    if (!sender) return ChatRefusal::NoLine;
    if (!MaySay(connection, line, *sender)) return ChatRefusal::NotHimself;
    const S2C_SendMessageVO said{.project_id = std::string(DEFINE::CHAT_PROJECT_ID),
                                 .channel_id = line.channel_id,
                                 .message = line.message,
                                 .parameter = line.parameter,
                                 .server_time = static_cast<int32_t>(tolvi::Utils::GetCurrentSecond()),
                                 .session_id = line.session_id};
    Spread(said);
    heard(said, *sender);
    return ChatRefusal::None;
}

// Everybody speaks for himself. Clients also tell for the system that somebody leaves, but only where he is.
bool ChatService::MaySay(int connection, const C2S_SendMessageVO& line, const ChatVO& sender) const {
    if (sender.session_id != line.session_id) return false;
    const bool is_of_system = sender.chat_message_type == static_cast<int32_t>(CHAT_MESSAGE_TYPE::SYSTEM) ||
                              sender.parameter == DEFINE::SYSTEM;
    if (is_of_system) {
        const auto channel = channels_.find(line.channel_id);
        return line.session_id == 0 && channel != channels_.end() && !channel->second.is_lasting &&
               channel->second.members.contains(connection) && OwnerOf(line.channel_id) == 0;
    }
    const auto speaker = speakers_.find(connection);
    return speaker != speakers_.end() && speaker->second == line.session_id;
}

void ChatService::Spread(const S2C_SendMessageVO& line) {
    Keep(line);
    const auto channel = channels_.find(line.channel_id);
    if (channel == channels_.end()) return;
    const Said message = SayInChat(S2C_ChatMessageType::send_message, line);
    for (const int member : channel->second.members) push_(member, message);
}

void ChatService::Keep(const S2C_SendMessageVO& line) {
    if (const int32_t owner = OwnerOf(line.channel_id); owner != 0) {
        players_.Change(owner, private_lines, [&](S2C_SendMessages& lines, Player&) { Add(lines, line); });
    } else if (const auto channel = channels_.find(line.channel_id); channel != channels_.end()) {
        Add(channel->second.lines, line);
    }
}

void ChatService::Say(const std::string& channel, const std::string& text, ChatVO sender) {
    Spread(LineOf(channel, text, std::move(sender), 0));
}
void ChatService::Remember(const std::string& channel, const std::string& text, ChatVO sender,
                           int32_t seconds_ago) {
    Keep(LineOf(channel, text, std::move(sender), seconds_ago));
}
bool ChatService::IsHeard(const std::string& channel) const {
    const auto found = channels_.find(channel);
    return found != channels_.end() && !found->second.members.empty();
}

}  // namespace game
