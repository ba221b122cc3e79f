#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/records/endless.h"
#include "net/messages/endless.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What is kept of a level of the abyss. All numbers are waves.
struct AbyssLevel {
    int32_t level = 0;
    int32_t furthest = 0, furthest_alone = 0;
    std::vector<int32_t> paid_once;  // for coming so far for the first time
    bool is_passed = false;

    int64_t day = 0;  // to which these belong
    int32_t paid_today = 0;
    int32_t sweeps = 0;

    // What was of another day is gone.
    void BeginDay();

    static const tolvi::RecordType Type;
};
struct AbyssRecords {
    std::vector<AbyssLevel> levels;
    bool is_all_open = false;  // whatever levels need
    // What the latest battle has brought. It stays the same however often he asks.
    std::string battle_uid;
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;

    AbyssLevel& Of(int32_t level);

    static const tolvi::RecordType Type;
};
constexpr Kept<AbyssRecords> abyss_records{"abyss"};

// How far the player has come, which levels are open to him, and what others still need; with his alchemy.
S2C_EGVEAlchemyInfo AbyssOf(const Asked& asked);

// For whoever tries the game: all levels, at once.
Said OpenWholeAbyss(const Asked& asked);

// RoomKind::settle: pays for the waves that he has reached, some once and some each day.
Settled SettleAbyss(const Asked& asked, const Room& room, const RoomMember& self);

// Each day once for every band of waves, up to this one.
Goods PayToday(const EndlessLevelCampaignConfigVO& table, AbyssLevel& level, int32_t wave);

// The key with which he opens a level. The further he has come there, the better it is. -1: it needs none.
int32_t KeyInUse(const Asked& asked, int32_t level);

}  // namespace game
