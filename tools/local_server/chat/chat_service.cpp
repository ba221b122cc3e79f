#include "tools/local_server/chat/chat_service.h"

#include <algorithm>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <span>
#include <utility>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "base/storage/json_manager.h"
#include "base/utils.h"
#include "config/constants/chat_channel_type.h"
#include "config/constants/define.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "net/messages/chat.h"
#include "net/messages/chat_envelopes.h"
#include "tools/local_server/chat/small_talk.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/social/social.h"

namespace game {

namespace {

constexpr size_t longest_channel = 200;  // bytes of its name
// Part of the names of the channels that all clients of a version join: the horn's and the world's.
constexpr std::string_view everybody = "lobby_channel_id_";

// Private messages, which are saved with the player who gets them.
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

// Separates a channel's name from the ticket behind it (ChatService::TicketFor).
constexpr char before_ticket = '~';
std::string_view TicketIn(std::string_view channel) {
    return channel.substr(std::min(channel.find(before_ticket), channel.size()));
}
std::string_view NameOf(std::string_view channel) {
    return channel.substr(0, channel.find(before_ticket));
}

// Of a duel, in which each side has a channel; empty for all others.
std::string OtherSideOf(std::string_view channel) {
    constexpr std::string_view blue = "_blue", red = "_red";
    if (channel.ends_with(blue)) return engine::Concat(channel.substr(0, channel.size() - blue.size()), red);
    if (channel.ends_with(red)) return engine::Concat(channel.substr(0, channel.size() - red.size()), blue);
    return {};
}

void Erase(std::string& text, std::string_view part) {
    for (size_t at = text.find(part); !part.empty() && at != text.npos; at = text.find(part, at))
        text.erase(at, part.size());
}

}  // namespace

std::string ChatService::TicketFor(const Players& players, int32_t player) {
    constexpr uint8_t purpose[] = {'c', 'h', 'a', 't'};
    const std::string pass = players.PassFor(player);
    uint8_t proof[EVP_MAX_MD_SIZE];
    HMAC(EVP_sha256(), pass.data(), static_cast<int>(pass.size()), purpose, sizeof purpose, proof, nullptr);
    std::string ticket = engine::Concat(before_ticket, player, '-');
    for (const uint8_t byte : std::span(proof, 16)) {
        ticket += static_cast<char>('a' + (byte >> 4));
        ticket += static_cast<char>('a' + (byte & 15));
    }
    return ticket;
}

void ChatService::Know(int connection, std::string_view channel) {
    const std::string_view ticket = TicketIn(channel);
    int32_t player = 0;
    if (ticket.empty() || !engine::ParseNumber(ticket.substr(1, ticket.find('-') - 1), player)) return;
    if (ticket == TicketFor(players_, player))
        speakers_.try_emplace(connection, Speaker{player, std::string(ticket)});
}
int32_t ChatService::SpeakerOf(int connection) const {
    const auto speaker = speakers_.find(connection);
    if (speaker == speakers_.end()) return 0;
    const auto& [player, ticket] = speaker->second;
    return ticket == TicketFor(players_, player) ? player : 0;  // a new password ends it
}

int32_t ChatService::OwnerOf(std::string_view channel) {
    constexpr std::string_view own = "private_";
    const size_t at = channel.find(own);
    int32_t player = 0;
    if (at == channel.npos || !engine::ParseNumber(channel.substr(at + own.size()), player)) return 0;
    return player;
}

std::string_view ChatService::PlaceOf(std::string_view channel) {
    for (const std::string_view kind :
         {"gve_", "pvp_", "endless_", "bsyz_", "raid_", "tower_", "ylqy_", "pvpcommon_"}) {
        const size_t at = channel.find(kind);
        if (at == channel.npos) continue;
        const std::string_view place = channel.substr(at + kind.size());
        std::string_view number = place;
        for (const std::string_view side : {"_blue", "_red"}) {
            if (number.ends_with(side)) number.remove_suffix(side.size());
        }
        if (!number.empty() && number.find_first_not_of("0123456789-") == number.npos) return place;
    }
    return {};
}

int32_t ChatService::GuildOf(std::string_view channel) {
    constexpr std::string_view of_guild = "guild_";
    const size_t at = channel.find(of_guild);
    if (at == channel.npos || channel.ends_with("_dispatch_channel")) return 0;
    const std::string_view rest = channel.substr(at + of_guild.size());
    int32_t guild = 0;
    return engine::ParseNumber(rest.substr(0, rest.find('_')), guild) ? guild : 0;
}
std::vector<int32_t> ChatService::MembersOfGuild(int32_t guild) const {
    const Guilds all = players_.Find(guilds);
    std::vector<int32_t> members;
    if (const GuildRecord* record = all.Find(guild)) {
        for (const GuildSeat& seat : record->seats) members.push_back(seat.player);
    }
    return members;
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
            Know(message.connection, request.data.Get<C2S_JoinChannelVO>().channel_id);
            return {Join(message.connection, request.data.Get<C2S_JoinChannelVO>())};
        case C2S_ChatMessageType::join_channel_multy.id: {
            const auto& wanted = request.data.Get<C2S_JoinChannelVOs>().join_vos;
            for (const C2S_JoinChannelVO& one : wanted) Know(message.connection, one.channel_id);
            for (const C2S_JoinChannelVO& one : wanted) answers.push_back(Join(message.connection, one));
            return answers;
        }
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
    constexpr size_t most = 200, most_lasting = 1000;  // of a connection, and of all
    const std::string name(NameOf(wanted.channel_id));
    const int32_t owner = OwnerOf(name);
    std::set<std::string, std::less<>>& joined = joined_[connection];
    if (wanted.channel_id.size() > longest_channel || joined.size() >= most || !IsOpenTo(connection, name) ||
        (owner != 0 && SpeakerOf(connection) != owner))
        return SayInChat(reply, S2C_SendMessages(), ChatRefusal::NotHimself);
    joined.insert(name);
    const auto [place, is_new] = channels_.try_emplace(name);
    Channel& channel = place->second;
    if (is_new) {
        channel.is_lasting = wanted.is_auto_release == 0 && channels_.size() <= most_lasting;
        opened(name);
    }
    channel.members[connection] = wanted.channel_id;
    S2C_SendMessages lines = owner == 0 ? channel.lines : players_.Find(owner, private_lines);
    // What was said in a room ends with it: whoever comes then wasn't there.
    if (const std::string_view place = PlaceOf(name); !place.empty() && is_in_room(0, place)) lines = {};
    for (S2C_SendMessageVO& line : lines.messages) line.channel_id = wanted.channel_id;
    return SayInChat(reply, lines);
}

void ChatService::Quit(int connection, std::string_view id) {
    const auto channel = channels_.find(NameOf(id));
    if (channel == channels_.end() || channel->second.members.erase(connection) == 0) return;
    if (const auto joined = joined_.find(connection); joined != joined_.end())
        joined->second.erase(channel->first);
    if (channel->second.members.empty() && !channel->second.is_lasting) channels_.erase(channel);
}

void ChatService::Part(int connection) {
    speakers_.erase(connection);
    const auto joined = joined_.extract(connection);
    if (!joined) return;
    for (const std::string& id : joined.mapped()) Quit(connection, id);
}

ChatRefusal ChatService::Take(int connection, C2S_SendMessageVO line) {
    // Far more than clients allow, which is 60. The text is counted in UTF-16 units, the signature in bytes.
    constexpr size_t longest = 200, longest_signature = 2000;
    if (line.channel_id.size() > longest_channel || line.parameter.size() > longest_signature ||
        engine::Utf16Units(line.message) > longest)
        return ChatRefusal::NoLine;
    line.channel_id = NameOf(line.channel_id);
    const int32_t speaker = SpeakerOf(connection);
    if (speaker == 0) return ChatRefusal::NotHimself;
    if (!paces_.Take(speaker, Pace::Clock::now())) return ChatRefusal::NoLine;
    for (std::string* const text : {&line.message, &line.parameter})
        Erase(*text, speakers_[connection].ticket);
    auto sender = tolvi::JsonManager::ReadVO<ChatVO>("a line of the chat", line.parameter);
    if (!sender) return ChatRefusal::NoLine;
    if (!MaySay(connection, line, *sender)) return ChatRefusal::NotHimself;
    sender->is_trumpet = false;  // he would have to pay for it
    if (Sign(*sender)) line.parameter = tolvi::JsonManager::JsonVoToString(*sender);
    const int32_t owner = OwnerOf(line.channel_id);
    if (owner != 0 && HasBlocked(players_, owner, line.session_id)) return ChatRefusal::Blocked;
    S2C_SendMessageVO said{.project_id = std::string(DEFINE::CHAT_PROJECT_ID),
                           .channel_id = line.channel_id,
                           .message = line.message,
                           .parameter = line.parameter,
                           .server_time = static_cast<int32_t>(tolvi::Utils::GetCurrentSecond()),
                           .session_id = line.session_id};
    Spread(said);
    heard(said, *sender);
    // Friends who fight each other hear all, each on the channel of his own side.
    said.channel_id = OtherSideOf(line.channel_id);
    const std::string_view other = PlaceOf(said.channel_id);
    if (!other.empty() && !is_in_room(0, other) && is_in_room(speaker, other)) Spread(said);
    return ChatRefusal::None;
}

bool ChatService::Sign(ChatVO& sender) const {
    const FoundPlayer self = players_.Find(sender.session_id);
    if (!self) return false;
    const Guilds all = players_.Find(guilds);
    const GuildRecord* guild = all.Of(self->id);
    sender.name = self->character.name;
    sender.level = self->character.level;
    sender.vip_level = self->ShownPeerage().peerage_level;
    sender.guildName = guild ? guild->info.guild_name : std::string();
    sender.guildIcon = guild ? guild->info.icon : std::string();
    sender.image = self->character.image;
    sender.ornament_map = {};
    for (const auto& [kind, worn] : WornBy(*self)) sender.ornament_map[kind] = worn.id;
    if (sender.wing_chat_info) {
        ChatWingLevelUpVO wing = *sender.wing_chat_info;
        wing.name = sender.name;
        sender.wing_chat_info.Create() = std::move(wing);
    }
    return true;
}

bool ChatService::IsOpenTo(int connection, std::string_view channel) const {
    const int32_t player = SpeakerOf(connection);
    if (const std::string_view place = PlaceOf(channel); !place.empty()) return is_in_room(player, place);
    constexpr std::string_view of_climb = "towercommon_channel_id_", of_guild = "guild_",
                               of_war = "guildwar_";
    if (const size_t climb = channel.find(of_climb); climb != channel.npos) {
        // The id of a climb begins with its two players.
        const std::string pair = engine::Concat('-', channel.substr(climb + of_climb.size()));
        return pair.find(engine::Concat('-', player, '-')) != pair.npos;
    }
    const size_t at = channel.find(of_guild);
    const bool is_of_war = channel.find(of_war) != channel.npos;
    if (at == channel.npos && !is_of_war) return true;
    const Guilds all = players_.Find(guilds);
    const GuildRecord* own = all.Of(player);
    if (own && is_of_war) return channel.find(engine::Concat('_', own->info.guild_id, '_')) != channel.npos;
    return own && channel.rfind(of_guild) == at &&
           channel.substr(at).starts_with(engine::Concat(of_guild, own->info.guild_id, '_'));
}

// Whether a client may send this message. Everybody speaks for himself, and only the server blows the horn.
// Clients also send the system's notice that somebody leaves, but only to his own room.
bool ChatService::MaySay(int connection, const C2S_SendMessageVO& line, const ChatVO& sender) const {
    if (sender.session_id != line.session_id || !IsOpenTo(connection, line.channel_id)) return false;
    // Else whoever comes into a room later would read it.
    if (const std::string_view place = PlaceOf(line.channel_id); !place.empty() && is_in_room(0, place))
        return false;
    if (line.channel_id.find(everybody) != line.channel_id.npos &&
        !line.channel_id.ends_with(SmallTalk::world))
        return false;
    const bool is_of_system = sender.chat_message_type == static_cast<int32_t>(CHAT_MESSAGE_TYPE::SYSTEM) ||
                              sender.parameter == DEFINE::SYSTEM;
    if (is_of_system) {
        const auto channel = channels_.find(line.channel_id);
        return line.session_id == 0 && channel != channels_.end() && !PlaceOf(line.channel_id).empty() &&
               channel->second.members.contains(connection);
    }
    return line.session_id != 0 && SpeakerOf(connection) == line.session_id;
}

void ChatService::Spread(const S2C_SendMessageVO& line) {
    Keep(line);
    const auto channel = channels_.find(line.channel_id);
    if (channel == channels_.end()) return;
    S2C_SendMessageVO heard_line = line;
    for (const auto& [member, name] : channel->second.members) {
        if (!IsOpenTo(member, line.channel_id)) continue;  // has left the guild, but not the channel
        heard_line.channel_id = name;
        push_(member, SayInChat(S2C_ChatMessageType::send_message, heard_line));
    }
}

void ChatService::Keep(const S2C_SendMessageVO& line) {
    if (const int32_t owner = OwnerOf(line.channel_id); owner != 0) {
        players_.Change(owner, private_lines, [&](S2C_SendMessages& lines, Player&) { Add(lines, line); });
    } else if (const auto channel = channels_.find(line.channel_id); channel != channels_.end()) {
        Add(channel->second.lines, line);
    }
}

void ChatService::Say(const std::string& channel, const std::string& text, ChatVO sender) {
    Sign(sender);
    Spread(LineOf(std::string(NameOf(channel)), text, std::move(sender), 0));
}
void ChatService::SayWhere(std::string_view name, std::string_view but_with, const std::string& text,
                           const ChatVO& sender) {
    std::vector<std::string> meant;
    for (const auto& [id, channel] : channels_) {
        if (id.find(name) != id.npos && !id.ends_with(but_with)) meant.push_back(id);
    }
    for (const std::string& id : meant) Say(id, text, sender);
}
void ChatService::Blow(const std::string& text, const ChatVO& sender) {
    SayWhere(everybody, SmallTalk::world, text, sender);
}
void ChatService::SayInGuild(int32_t guild, const std::string& text, const ChatVO& sender) {
    SayWhere(engine::Concat("guild_", guild, '_'), "_dispatch_channel", text, sender);
}
void ChatService::Remember(const std::string& channel, const std::string& text, ChatVO sender,
                           int32_t seconds_ago) {
    Sign(sender);
    Keep(LineOf(channel, text, std::move(sender), seconds_ago));
}
bool ChatService::IsHeard(const std::string& channel) const {
    const auto found = channels_.find(NameOf(channel));
    return found != channels_.end() && !found->second.members.empty();
}

}  // namespace game
