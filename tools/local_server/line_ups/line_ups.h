#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "config/constants/game_mode.h"
#include "net/messages/items_records.h"
#include "net/messages/line_ups_records.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A player's ban pools and teams. He has three of each kind; a slot says which one a battle uses, with -1 for
// none.
struct LineUps {
    static constexpr int32_t slots = 3;

    // Always has all slots. Until the player makes a team himself, the first one has his best heroes, and a
    // common one among them.
    static LineUps Of(const Asked& asked);
    static void Change(const Asked& asked, const std::function<void(LineUps& own)>& change);

    // The heroes of a ban pool, which the shops in battles don't offer.
    const std::vector<int32_t>& Bans(GameMode mode, int32_t slot) const;
    // The heroes of a team, with the pads where they should stand in this level; -1 for no pad.
    tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> Team(const Asked& asked, GameMode mode, int32_t level,
                                                      int32_t slot) const;

    // Kinds of teams, numbered as in messages.
    enum Kind : int32_t { coop = 1, endless = 2 };
    static S2C_RecommondBattleArrays LineUps::*TeamsOf(int32_t kind);
    static std::string FieldKey(int32_t kind, int32_t chapter, int32_t slot);
    static constexpr int32_t made = -1;  // D2D_BattleArray::from of a team that he has made himself

    S2C_BanCardPoolList coop_pools, duel_pools, fair_pools;
    S2C_RecommondBattleArrays coop_teams, endless_teams, duel_teams, fair_teams;
    tolvi::OrderedMap<std::string, S2C_GveRecommondBattleArrays> places;  // by FieldKey

    static const tolvi::RecordType Type;

  private:
    void MakeSlots();
    // Notes in how many of the teams that the player has made each hero is. Returns whether that has changed.
    bool CountUses(S2C_GveHeroesPackage& heroes) const;
};

}  // namespace game
