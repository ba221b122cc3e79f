#pragma once

#include <cstdint>
#include <random>
#include <string>
#include <vector>

#include "config/constants/red_packet.h"
#include "net/messages/guild_records.h"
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

// A red packet: one that was ordered and isn't paid yet, or one that a guild has got.
struct RedPacket {
    std::string id;
    int32_t guild = 0, sender = 0;
    C2S_RedPacketPreorder order;
    int64_t expires = 0;          // ms since 1970
    std::vector<int32_t> shares;  // jade, in the order in which they are taken: drawn when it's paid for
    std::vector<RedPacketShare> taken;  // the first of these
    std::vector<int32_t> answered;      // players who have written something about it
    bool is_returned = false;           // what nobody has taken, to its sender

    bool IsEmpty() const { return taken.size() >= shares.size(); }
    bool IsFor(int32_t player) const;
    // Null if the player has taken no share.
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

// Divides the total into shares, equally or by luck. By luck each is at least `least`, if the total is large
// enough.
std::vector<int32_t> DrawShares(REDPACK_TYPE type, int32_t total, int32_t count, int32_t least,
                                std::mt19937& random);

// ---- for whoever hands over what is paid for

// The red packet that is sold as this product; null for other products.
const GuildRedPackVO* FindRedPackage(const Asked& asked, const std::string& product);
// Sends a paid packet to the guild for which it was ordered, and returns the goods that the player gets for
// it. If he has left that guild or has ordered another packet since, the jade goes to him.
Goods SendPaidPacket(const Asked& asked, Changes& changes, const GuildRedPackVO& package, int32_t number);
// Tells the guild of the packet, also in its chat. Called after SendPaidPacket.
void AnnouncePacket(const Asked& asked, int32_t number);

}  // namespace game
