#pragma once

#include <cstdint>
#include <random>
#include <string>
#include <vector>

#include "config/constants/red_packet.h"
#include "net/messages/guild.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

struct GuildRedPackVO;

struct RedPacketShare {
    int32_t player = 0;
    int32_t jade = 0;

    static const tolvi::RecordType Type;
};

// One that waits until it's paid for, or that is there for a guild.
struct RedPacket {
    std::string id;
    int32_t guild = 0, sender = 0;
    C2S_RedPacketPreorder order;
    int64_t expires = 0;          // ms since 1970
    std::vector<int32_t> shares;  // jade, in the order in which they are taken: drawn when it's paid for
    std::vector<RedPacketShare> taken;  // the first of these
    std::vector<int32_t> answered;      // who has said something about it

    bool IsEmpty() const { return taken.size() >= shares.size(); }
    bool IsFor(int32_t player) const;
    // Null when he has none.
    const RedPacketShare* ShareOf(int32_t player) const;
    REDPACK_STATE StateFor(int32_t player) const;

    static const tolvi::RecordType Type;
};

struct RedPackets {
    int32_t ordered = 0;  // ever; the number of each is what its payment is tied to
    std::vector<RedPacket> waiting, sent;

    static const tolvi::RecordType Type;
};
inline constexpr Common<RedPackets> red_packets{"red_packets"};

// They always add up. By luck nobody gets less than `least`, as far as there is so much.
std::vector<int32_t> DrawShares(REDPACK_TYPE type, int32_t total, int32_t count, int32_t least,
                                std::mt19937& random);

// ---- for whoever hands over what is paid for

// What is sold as this product; null for any other.
const GuildRedPackVO* FindRedPackage(const Asked& asked, const std::string& product);
// The packet goes to the guild for which it was ordered, and the player gets what comes with it. If he isn't
// in that guild any more, or has ordered something else, the jade is his.
Goods SendPaidPacket(const Asked& asked, Changes& changes, const GuildRedPackVO& package, int32_t number);
// Afterwards: all hear of it, and his guild reads it in its chat.
void AnnouncePacket(const Asked& asked, int32_t number);

}  // namespace game
