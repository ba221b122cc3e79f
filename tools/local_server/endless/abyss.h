#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/records/endless.h"
#include "net/messages/endless_records.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A player's progress in a level of the abyss. Numbers are waves.
struct AbyssLevel {
    int32_t level = 0;
    int32_t furthest = 0, furthest_alone = 0;
    std::vector<int32_t> paid_once;  // for coming so far for the first time
    bool is_passed = false;

    int64_t day = 0;  // to which these belong
    int32_t paid_today = 0;
    int32_t sweeps = 0;

    // Sets the counts of a day back if a new one has begun.
    void BeginDay();

    static const tolvi::RecordType Type;
};
struct AbyssRecords {
    std::vector<AbyssLevel> levels;
    bool is_all_open = false;  // whatever levels need
    // The rewards of the latest battle, so that a second request gets the same answer.
    std::string battle_uid;
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;

    AbyssLevel& Of(int32_t level);

    static const tolvi::RecordType Type;
};
constexpr Kept<AbyssRecords> abyss_records{"abyss"};

// The player's progress, the levels that are open to him, and what the others need; with his alchemy.
S2C_EGVEAlchemyInfo AbyssOf(const Asked& asked);

// Opens all levels. For developers.
Said OpenWholeAbyss(const Asked& asked);

// Gives the rewards for the waves that a player has reached, some once and some each day. For
// RoomKind::settle.
Settled SettleAbyss(const Asked& asked, const Room& room, const RoomMember& self);

// The daily rewards for all bands of waves up to this one that weren't given today. The bands are those of
// the key, if there is one.
Goods PayToday(const EndlessLevelCampaignConfigVO& table, AbyssLevel& level, int32_t wave, int32_t key);

// The key with which the player opens a level, which gets better with his progress there; -1 if the level
// needs none.
int32_t KeyInUse(const Asked& asked, int32_t level);

}  // namespace game
