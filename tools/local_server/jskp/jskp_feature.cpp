#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/story.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/ornaments/ornaments.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

constexpr Prize city_prize{.experience = 90, .silver = 350};

// Begins a battle for the cities. Its heroes come from the level's table, not from the player.
Messages PrepareCities(const Asked& asked, const C2S_IntHolder& level) {
    const ServerTables& tables = asked.service.tables;
    const JSKPBattleVO* cities = tables.Get<JSKPBattleConfigVO>().level_info.Find(level.int_value);
    const JSKPLevelCampaignConfigVO& campaign = tables.Get<JSKPLevelCampaignConfigVO>();
    const JSKPLevelInfo* info = RowAt(campaign.level_info, level.int_value - 1);
    if (!cities || !info) return {};
    S2C_MeZombieStartMqCheck start{.battle_level = level.int_value,
                                   .random_seed = asked.service.NextSeed(),
                                   .skill_info = {.id = -1},
                                   .ornament_map = WornBy(asked.Self())};
    for (const std::vector<int32_t>& group : cities->battle_heros) {
        for (const int32_t hero : group) {
            start.hero_infos[hero] = {.id = hero, .level = 1};
            start.season_heroes.push_back(hero);
        }
    }
    for (const JSKPMonsterInfo& monster : campaign.monster) {
        if (Has(info->monster, monster.id)) start.monster.push_back(monster.enemy_id);
    }
    return {Say(S2C_MESSAGE_TYPE::ZOMBIE_START_MQ_CHECK, start)};
}
Messages BeginCities(const Asked& asked, const C2S_MeZombieStartChallenge& fought) {
    const PlayedBattle played{fought.level_id, fought.start_time};
    return {Say(S2C_MESSAGE_TYPE::ZOMBIE_START_CHALLENGE, {.value = BeginBattle(asked, 0, played)})};
}
Messages SettleCities(const Asked& asked, const C2S_MeZombieChallengeResult& told) {
    Settled settled = Settle(asked, told.battle_uid, told.result.is_win, city_prize);
    LogBattle(asked, told.battle_uid,
              {.mode = GameMode::jskp, .is_won = settled.is_won, .report = &told.result});
    settled.messages.push_back(Say(S2C_MESSAGE_TYPE::ZOMBIE_CHALLENGE_RESULT,
                                   ReportOf(asked, settled, told.battle_uid, told.result.wave_index)));
    return settled.messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::ZOMBIE_START_MQ_CHECK, PrepareCities>(),
    On<ask::ZOMBIE_START_CHALLENGE, BeginCities>(),
    OnEnd<ask::ZOMBIE_CHALLENGE_RESULT, SettleCities>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature jskp{.answers = answers};
}

}  // namespace game
