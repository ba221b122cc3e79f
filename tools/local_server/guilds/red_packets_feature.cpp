#include <algorithm>
#include <chrono>
#include <iterator>
#include <numeric>
#include <optional>
#include <set>
#include <span>
#include <utility>

#include "base/utils.h"
#include "config/constants/chat_channel_type.h"
#include "config/constants/resources.h"
#include "config/managers/lookup.h"
#include "config/records/guild.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "net/messages/account.h"
#include "net/messages/chat_records.h"
#include "net/messages/guild.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guild_war/war_watch.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/guilds/red_packets.h"
#include "tools/local_server/guilds/refusals.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/people.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/system_settings.h"

namespace game {

RECORD(RedPacketShare, player, jade);
RECORD(RedPacket, id, guild, sender, order, expires, shares, taken, answered, is_returned);
RECORD(RedPackets, ordered, waiting, sent);

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

}  // namespace

// ---- one

bool RedPacket::IsFor(int32_t player) const {
    return !order.exclusive || Has(order.target_session_ids, player);
}
const RedPacketShare* RedPacket::ShareOf(int32_t player) const {
    const auto share = std::ranges::find(taken, player, &RedPacketShare::player);
    return share == taken.end() ? nullptr : &*share;
}
REDPACK_STATE RedPacket::StateFor(int32_t player) const {
    if (!IsEmpty() && expires <= tolvi::Utils::GetCurrentMillisecond()) return REDPACK_STATE::TIMEOUT;
    if (ShareOf(player)) return REDPACK_STATE::SELF_RECEIVED;
    return IsEmpty() ? REDPACK_STATE::FINISH : REDPACK_STATE::CANGET;
}

std::vector<int32_t> DrawShares(REDPACK_TYPE type, int32_t total, int32_t count, int32_t least,
                                std::mt19937& random) {
    if (count < 1 || total < 0) return {};
    std::vector<int32_t> shares(static_cast<size_t>(count), total / count);
    if (type == REDPACK_TYPE::NORMAL) {
        for (size_t i = 0; i < static_cast<size_t>(total % count); ++i) ++shares[i];
        return shares;
    }
    // Each share gets the least amount; the rest is cut at random places.
    least = std::clamp(least, 0, total / count);
    const int32_t rest = total - least * count;
    std::vector<int32_t> cuts = {rest};
    for (int32_t i = 1; i < count; ++i)
        cuts.push_back(std::uniform_int_distribution<int32_t>(0, rest)(random));
    std::ranges::sort(cuts);
    int32_t before = 0;
    for (size_t i = 0; i < shares.size(); ++i) shares[i] = least + cuts[i] - std::exchange(before, cuts[i]);
    return shares;
}

namespace {

std::vector<int32_t> SharesOf(const GuildRedPackVO& package, const C2S_RedPacketPreorder& order) {
    static std::mt19937 random{std::random_device()()};
    return DrawShares(static_cast<REDPACK_TYPE>(order.type), package.diamonds_num, order.num, package.minimum,
                      random);
}

RedPacket* FindIn(std::vector<RedPacket>& packets, const std::string& id) {
    const auto packet = std::ranges::find(packets, id, &RedPacket::id);
    return packet == packets.end() ? nullptr : &*packet;
}
// A packet of the player's own guild; null for those of others.
RedPacket* FindFor(int32_t player, const Guilds& all, RedPackets& packets, const std::string& id) {
    RedPacket* packet = FindIn(packets.sent, id);
    const GuildRecord* guild = all.Of(player);
    return packet && guild && guild->info.guild_id == packet->guild ? packet : nullptr;
}

int32_t SettingOf(const Asked& asked, SYSTEMCONFIG_ID id) {
    return FieldOf(Setting(asked.service.tables, id), &SystemVO::intvalue);
}

// ---- what players see

S2C_RedPacketSimpleInfo PacketSummaryOf(const Asked& asked, const RedPacket& packet) {
    const S2C_SimplePannel sender = PageOf(asked, packet.sender);
    return {.id = packet.id,
            .config_id = packet.order.id,
            .content = packet.order.content,
            .image = sender.image,
            .ornament_map = sender.ornament_map,
            .name = sender.name,
            .session_id = packet.sender,
            .state = static_cast<int32_t>(packet.StateFor(asked.player)),
            .expire_time = packet.expires,
            .total_count = static_cast<int32_t>(packet.shares.size()),
            .received_count = static_cast<int32_t>(packet.taken.size()),
            .exclusive = packet.order.exclusive,
            .is_exclusive_target_player = packet.order.exclusive && packet.IsFor(asked.player)};
}

// Lists who has taken a share. For a packet for certain players all of them are listed.
S2C_RedPacketInfo InfoOf(const Asked& asked, const RedPacket& packet) {
    S2C_RedPacketInfo info{.simple_info = PacketSummaryOf(asked, packet),
                           .tucaoed = Has(packet.answered, asked.player)};
    const auto add = [&](int32_t player, const RedPacketShare* share) {
        const S2C_SimplePannel page = PageOf(asked, player);
        info.receive_infos.push_back({.name = page.name,
                                      .session_id = player,
                                      .ingot_count = share ? share->jade : 0,
                                      .image = page.image,
                                      .claim_status = share != nullptr,
                                      .ornament_map = page.ornament_map});
    };
    for (const RedPacketShare& share : packet.taken) add(share.player, &share);
    if (!packet.order.exclusive) return info;
    for (const int32_t player : packet.order.target_session_ids) {
        if (!packet.ShareOf(player)) add(player, nullptr);
    }
    return info;
}

// ---- sample players

// Sample players who will soon take a share, one after the other.
struct RedPacketErrands {
    struct Errand {
        GameService::Clock::time_point due;
        int32_t player = 0;
        std::string packet;
    };
    std::vector<Errand> all;
};

// Of the sample players in a guild, those who are in the game.
std::vector<int32_t> SamplesIn(const GuildRecord& guild) {
    std::vector<int32_t> players;
    for (const GuildSeat& seat : guild.seats) {
        const Person* sample = FindPerson(seat.player);
        if (sample && sample->minutes_away == 0) players.push_back(seat.player);
    }
    return players;
}

size_t RealMembersOf(const GuildRecord& guild) {
    return static_cast<size_t>(
        std::ranges::count_if(guild.seats, [](const GuildSeat& seat) { return !IsSample(seat.player); }));
}

// Lets sample players take shares, but leaves one for each real member.
void SendTakers(GameService& service, const GuildRecord& guild, const RedPacket& packet) {
    std::vector<int32_t> samples = SamplesIn(guild);
    size_t left = packet.shares.size();
    left -= std::min(left, RealMembersOf(guild));
    std::erase_if(samples, [&](int32_t player) { return !packet.IsFor(player); });
    auto due = service.Now();
    for (size_t i = 0; i < std::min(left, samples.size()); ++i) {
        constexpr std::chrono::milliseconds pause(1700);
        service.Remember<RedPacketErrands>().all.push_back({due += pause, samples[i], packet.id});
    }
}

// Sends a packet of the day from a sample player, from which up to two others have taken their share already.
void SendDaily(const Asked& asked, const GuildRecord& guild) {
    constexpr size_t others = 2;
    const std::string id = engine::Concat("day-", Calendar::Today(), '-', guild.info.guild_id);
    const std::vector<int32_t> samples = SamplesIn(guild);
    const GuildRedPackVO* package = RowAt(asked.service.tables.Get<GuildConfigVO>().red_packet, 0);
    const size_t real = RealMembersOf(guild);
    if (samples.empty() || guild.seats.size() - real <= others || !package) return;
    RedPackets known = asked.players.Find(red_packets);
    if (FindIn(known.sent, id)) return;
    const auto sender = static_cast<size_t>(Calendar::Today()) % samples.size();
    RedPacket packet{
        .id = id,
        .guild = guild.info.guild_id,
        .sender = samples[sender],
        .order = {.id = package->id, .type = static_cast<int32_t>(REDPACK_TYPE::LUCK), .content = "见者有份"},
        .expires = tolvi::Utils::GetCurrentMillisecond() + int64_t{package->time} * 1000};
    packet.order.num = static_cast<int32_t>(others + real);
    packet.shares = SharesOf(*package, packet.order);
    for (size_t i = 0; i < std::min(others, samples.size() - 1); ++i)
        packet.taken.push_back({samples[(sender + i + 1) % samples.size()], packet.shares[i]});
    asked.players.Change([&](Changes& changes) { changes.Of(red_packets).sent.push_back(packet); });
}

// ---- sending

// Checks the number of shares and who may take them.
Refused WhyNotOrder(const Asked& asked, const GuildRecord* guild, const C2S_RedPacketPreorder& wanted) {
    if (!guild) return refused::HasNoGuild;
    const GuildRedPackVO* package =
        RowAt(asked.service.tables.Get<GuildConfigVO>().red_packet, wanted.id - 1);
    if (!package) return refused::NoSuchRedPackage;
    const int32_t members = static_cast<int32_t>(guild->seats.size());
    if (members < SettingOf(asked, SYSTEMCONFIG_ID::REDPACK_GUILDMEMBER)) return refused::TooFewForRedPacket;
    if (engine::Utf16Units(wanted.content) > longest_greeting) return refused::TextTooLong;
    const auto type = static_cast<REDPACK_TYPE>(wanted.type);
    const bool is_count = type == REDPACK_TYPE::NORMAL
                              ? std::ranges::find(package->num, wanted.num) != package->num.end()
                              : type == REDPACK_TYPE::LUCK && wanted.num <= members &&
                                    wanted.num >= SettingOf(asked, SYSTEMCONFIG_ID::REDPACK_PLAYNUM_MIN);
    if (!is_count || wanted.num > package->diamonds_num) return refused::BadShares;
    if (!wanted.exclusive) return Refused::No;
    const std::set<int32_t> targets(wanted.target_session_ids.begin(), wanted.target_session_ids.end());
    const bool are_members =
        std::ranges::all_of(targets, [&](int32_t player) { return guild->Find(player) != nullptr; });
    const bool is_each_once = targets.size() == wanted.target_session_ids.size();
    return are_members && is_each_once && std::ssize(targets) == wanted.num && targets.contains(asked.player)
               ? Refused::No
               : refused::BadRecipients;
}

Messages Order(const Asked& asked, const C2S_RedPacketPreorder& wanted) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* guild = all.Of(asked.player);
    if (const Refused why_not = WhyNotOrder(asked, guild, wanted); why_not != Refused::No)
        return {Refuse(answer::RED_PACKET_PREORDER_ERROR, why_not)};
    int32_t number = 0;
    asked.players.Change([&](Changes& changes) {
        RedPackets& packets = changes.Of(red_packets);
        constexpr int64_t most = 20;  // of a player: most are given up, and never paid
        if (std::ranges::count(packets.waiting, asked.player, &RedPacket::sender) >= most)
            packets.waiting.erase(std::ranges::find(packets.waiting, asked.player, &RedPacket::sender));
        number = ++packets.ordered;
        RedPacket& packet = packets.waiting.emplace_back();
        packet = {.id = std::to_string(number),
                  .guild = guild->info.guild_id,
                  .sender = asked.player,
                  .order = wanted};
        packet.order.check_params.clear();
        if (!wanted.exclusive) packet.order.target_session_ids.clear();
    });
    return {Say(answer::RED_PACKET_PREORDER, {.int_value = number})};
}

}  // namespace

const GuildRedPackVO* FindRedPackage(const Asked& asked, const std::string& product) {
    return FirstWhere(asked.service.tables.Get<GuildConfigVO>().red_packet, &GuildRedPackVO::pay_id, product);
}

Goods SendPaidPacket(const Asked& asked, Changes& changes, const GuildRedPackVO& package, int32_t number) {
    Goods goods = GoodsOf(package.resource_rewards, package.item_rewards);
    RedPackets& all = changes.Of(red_packets);
    RedPacket* packet = FindIn(all.waiting, std::to_string(number));
    const GuildRecord* guild = changes.Of(guilds).Of(asked.player);
    if (!packet || packet->sender != asked.player || packet->order.id != package.id || !guild ||
        guild->info.guild_id != packet->guild) {
        goods.resources.push_back({.type = Resource::jade, .count = package.diamonds_num});
        return goods;
    }
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    packet->expires = now + int64_t{package.time} * 1000;
    packet->shares = SharesOf(package, packet->order);
    constexpr int64_t remembered = int64_t{3} * 24 * 3600 * 1000;  // ms after their end
    std::erase_if(all.sent, [now](const RedPacket& old) { return old.expires + remembered < now; });
    all.sent.push_back(*packet);
    all.waiting.erase(all.waiting.begin() + (packet - all.waiting.data()));
    return goods;
}

void AnnouncePacket(const Asked& asked, int32_t number) {
    const Guilds all = asked.players.Find(guilds);
    RedPackets packets = asked.players.Find(red_packets);
    const RedPacket* packet = FindFor(asked.player, all, packets, std::to_string(number));
    if (!packet) return;
    const GuildRecord& guild = *all.Of(asked.player);
    SendTakers(asked.service, guild, *packet);
    const Said note = Say(answer::RED_PACKET_SYSTEM_NOTE, {.guild_name = guild.info.guild_name,
                                                           .guild_id = packet->guild,
                                                           .player_name = asked.Self().character.name,
                                                           .session_id = asked.player,
                                                           .red_packet_config_id = packet->order.id});
    for (const int32_t player : asked.service.Online()) asked.service.Tell(player, note);
    ChatVO line{.session_id = asked.player,
                .chat_message_type = static_cast<int32_t>(CHAT_MESSAGE_TYPE::REDPACK),
                .chat_channel_type = static_cast<int32_t>(ChatChannelType::Chat_Channel_Guild),
                .parameter = "empty"};
    line.redpack_info.Create().redpack_id = packet->id;
    asked.service.say_in_guild(packet->guild, packet->order.content, line);
}

namespace {

// ---- taking

// Takes the next share. Empty if the player already has one, or none is left.
std::optional<int32_t> TakeShare(RedPacket& packet, int32_t player) {
    if (!packet.IsFor(player) || packet.StateFor(player) != REDPACK_STATE::CANGET) return {};
    const int32_t share = packet.shares[packet.taken.size()];
    packet.taken.push_back({player, share});
    return share;
}

// Those who have opened a packet see who opens it after them, while they are in its guild.
void TellTakers(GameService& service, const std::string& id) {
    const Guilds all = service.For(0).players.Find(guilds);
    RedPackets packets = service.For(0).players.Find(red_packets);
    const RedPacket* packet = FindIn(packets.sent, id);
    if (!packet) return;
    for (const RedPacketShare& share : packet->taken) {
        const bool is_told = !IsSample(share.player) && share.player != packet->taken.back().player;
        if (is_told && FindFor(share.player, all, packets, id))
            service.Tell(share.player,
                         Say(answer::RED_PACKET_TOCAO, InfoOf(service.For(share.player), *packet)));
    }
}

void PickUpPackets(GameService& service) {
    std::vector<RedPacketErrands::Errand>& all = service.Remember<RedPacketErrands>().all;
    while (true) {
        const auto due = std::ranges::find_if(
            all, [&](const RedPacketErrands::Errand& errand) { return errand.due <= service.Now(); });
        if (due == all.end()) return;
        const RedPacketErrands::Errand errand = *due;
        all.erase(due);
        bool has_taken = false;
        service.For(errand.player).players.Change([&](Changes& changes) {
            RedPacket* packet = FindIn(changes.Of(red_packets).sent, errand.packet);
            has_taken = packet && TakeShare(*packet, errand.player);
        });
        if (has_taken) TellTakers(service, errand.packet);
    }
}

// Sends back what nobody has taken in time.
void ReturnRests(GameService& service) {
    if (!service.Allows("return red packets", 0, 1, std::chrono::seconds(10))) return;
    const auto is_due = [now = tolvi::Utils::GetCurrentMillisecond()](const RedPacket& packet) {
        return packet.expires <= now && !packet.IsEmpty() && !packet.is_returned && !IsSample(packet.sender);
    };
    const Asked asked = service.For(0);
    if (std::ranges::none_of(asked.players.Find(red_packets).sent, is_due)) return;
    std::set<int32_t> senders;
    asked.players.Change([&](Changes& changes) {
        for (RedPacket& packet : changes.Of(red_packets).sent) {
            if (!is_due(packet)) continue;
            packet.is_returned = true;
            const auto rest = packet.shares.begin() + std::ssize(packet.taken);
            changes.Of(packet.sender, mailbox)
                .Put({.mail_id = engine::Concat("red_packet-", packet.id),
                      .title = "RED_PACKET_MAIL_TITLE",
                      .content = "RED_PACKET_MAIL",
                      .resources = {
                          {.type = Resource::jade, .count = std::accumulate(rest, packet.shares.end(), 0)}}});
            senders.insert(packet.sender);
        }
    });
    for (const int32_t sender : senders) service.Tell(sender, NewMail());
}

void GoOn(GameService& service) {
    PickUpPackets(service);
    ReturnRests(service);
}

Messages ListPackets(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* guild = all.Of(asked.player);
    if (!guild) return {Say(answer::RED_PACKET_LIST, {})};
    SendDaily(asked, *guild);
    S2C_RedPacketSimpleInfos list;
    for (const RedPacket& packet : asked.players.Find(red_packets).sent) {
        if (packet.guild == guild->info.guild_id) list.infos.push_back(PacketSummaryOf(asked, packet));
    }
    return {Say(answer::RED_PACKET_LIST, list)};
}

Messages Take(const Asked& asked, const C2S_StrHolder& wanted) {
    Refused why_not = Refused::No;
    Messages given;
    asked.players.Change([&](Changes& changes) {
        RedPacket* packet =
            FindFor(asked.player, changes.Of(guilds), changes.Of(red_packets), wanted.str_value);
        if (!packet) {
            why_not = refused::NoSuchRedPacket;
        } else if (!packet->IsFor(asked.player)) {
            why_not = refused::NotForHim;
        } else if (const std::optional<int32_t> share = TakeShare(*packet, asked.player)) {
            const S2C_UserResourcesVO got{.type = Resource::jade, .count = *share};
            given = Players::Give(changes.Of(asked.player), std::span(&got, 1), {});
        }
    });
    if (why_not != Refused::No) return {Refuse(answer::RED_PACKET_RECEIVE_ERROR, why_not)};
    RedPackets packets = asked.players.Find(red_packets);
    Messages messages = {
        Say(answer::RED_PACKET_RECEIVE, InfoOf(asked, *FindIn(packets.sent, wanted.str_value)))};
    if (!given.empty()) {
        // The packet's own answer shows what he got, but not over the map of a war.
        if (!WarWatch::Of(asked).watchers.contains(asked.player))
            given = {Say(answer::UPDATE_USER_DATA, asked.Self().character)};
        std::ranges::move(given, std::back_inserter(messages));
        TellTakers(asked.service, wanted.str_value);
    }
    return messages;
}

// ---- looking, and saying something about it

template <auto reply, auto error, auto tell>
Messages Look(const Asked& asked, const C2S_StrHolder& wanted) {
    const Guilds all = asked.players.Find(guilds);
    RedPackets packets = asked.players.Find(red_packets);
    const RedPacket* packet = FindFor(asked.player, all, packets, wanted.str_value);
    if (!packet) return {Refuse(error, refused::NoSuchRedPacket)};
    return {Say(reply, tell(asked, *packet))};
}

// The state of packets that the chat mentions. Those that no longer exist count as expired. A packet for
// others is as good as empty: his chat marks what he can still open.
Messages TellStates(const Asked& asked, const C2S_StrArrHolder& wanted) {
    constexpr size_t most = 500;  // no chat remembers so many
    if (wanted.values.size() > most) return {};
    const Guilds all = asked.players.Find(guilds);
    RedPackets packets = asked.players.Find(red_packets);
    S2C_RedPacketStateInfos states;
    for (const std::string& id : wanted.values) {
        const RedPacket* packet = FindFor(asked.player, all, packets, id);
        REDPACK_STATE state = packet ? packet->StateFor(asked.player) : REDPACK_STATE::TIMEOUT;
        if (state == REDPACK_STATE::CANGET && !packet->IsFor(asked.player)) state = REDPACK_STATE::FINISH;
        states.infos.push_back({.id = id, .state = static_cast<int32_t>(state)});
    }
    return {Say(answer::RED_PACKET_STATE, states)};
}

// Players who have opened a packet can write one line about it. The client sends that to the guild's chat
// itself.
Messages AnswerPacket(const Asked& asked, const C2S_RedPacketTucao& said) {
    if (said.tucao.empty() || engine::Utf16Units(said.tucao) > longest_answer)
        return {Refuse(answer::RED_PACKET_TOCAO_ERROR, refused::TextTooLong)};
    Refused why_not = Refused::No;
    asked.players.Change([&](Changes& changes) {
        RedPacket* packet =
            FindFor(asked.player, changes.Of(guilds), changes.Of(red_packets), said.red_packet_id);
        if (!packet) {
            why_not = refused::NoSuchRedPacket;
        } else if (packet->StateFor(asked.player) == REDPACK_STATE::CANGET) {
            why_not = refused::NotOpenedYet;
        } else if (!Has(packet->answered, asked.player)) {
            packet->answered.push_back(asked.player);
        }
    });
    if (why_not != Refused::No) return {Refuse(answer::RED_PACKET_TOCAO_ERROR, why_not)};
    RedPackets packets = asked.players.Find(red_packets);
    return {Say(answer::RED_PACKET_TOCAO, InfoOf(asked, *FindIn(packets.sent, said.red_packet_id)))};
}

constexpr ServerAnswer red_packet_answers[] = {
    On<ask::RED_PACKET_PREORDER, Order>(),
    On<ask::RED_PACKET_LIST, ListPackets>(),
    On<ask::RED_PACKET_RECEIVE, Take>(),
    On<ask::RED_PACKET_RECEIVE_LIST,
       Look<answer::RED_PACKET_RECEIVE_LIST, answer::RED_PACKET_RECEIVE_LIST_ERROR, InfoOf>>(),
    On<ask::RED_PACKET_SINGLE_INFO,
       Look<answer::RED_PACKET_SINGLE_INFO, answer::RED_PACKET_SINGLE_INFO_ERROR, PacketSummaryOf>>(),
    On<ask::RED_PACKET_STATE, TellStates>(),
    On<ask::RED_PACKET_TOCAO, AnswerPacket>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature red_packets{.answers = red_packet_answers, .tick = GoOn};
}

}  // namespace game
