#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "config/constants/game_mode.h"
#include "net/messages/line_ups.h"
#include "tools/local_server/refusals.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What a player has prepared for his battles: heroes whom he leaves out, and teams. He has three of each
// kind, and whatever brings him into a battle says which of them; -1 for none.
struct LineUps {
    static constexpr int32_t slots = 3;

    // All slots are there. Until he makes a first team, it has his best heroes.
    static LineUps Of(const Asked& asked);
    static void Change(const Asked& asked, const std::function<void(LineUps& own)>& change);

    // Whom the shops of battles don't offer him.
    const std::vector<int32_t>& Bans(GameMode mode, int32_t slot) const;
    // The heroes of a team, each with the pad where he is to stand in this level; -1 for none.
    tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> Team(const Asked& asked, GameMode mode, int32_t level,
                                                      int32_t slot) const;

    // As messages name them.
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
};

}  // namespace game
