#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "net/messages/message_ids.h"

namespace game {

struct D2D_SyncFrameAction;
struct S2C_MessageVO;
struct S2C_TowerDirectBattleResult;

// How the lobby hears that a battle on this machine begins: with all that its player has done so far. It
// gives the battle an id, without which the result doesn't count.
struct LobbyStart {
    static constexpr int32_t never = std::numeric_limits<int32_t>::max();

    // For the rows: what its player has done so far, and the id that the lobby has given.
    static std::vector<D2D_SyncFrameAction> Commands();
    static const std::string& BattleId();
    // Of an answer that has nothing but the id.
    static const std::string& TextOf(const S2C_MessageVO& answer);

    void (*ask)();
    int32_t answer, refusal;
    const std::string& (*battle_uid)(const S2C_MessageVO& answer);
    // The frame in which the fight begins at the latest, a setting. Null: when the player says so.
    int32_t (*begins_at)() = nullptr;
    // What is too late when the fight has begun: the key of a text beside the button. Empty: nothing.
    std::string_view hint = {};
    // The player wants to see no more of it. Answers whether the rest may run as fast as it can; null where
    // it never does.
    bool (*skip)() = nullptr;
    // With which the server may say how it went, before the battle here is over.
    std::optional<Reply<S2C_TowerDirectBattleResult>> skipped = {};
};

}  // namespace game
