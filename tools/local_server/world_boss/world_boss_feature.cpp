#include "config/managers/levels/talent_effects.h"
#include "config/records/battle_levels.h"
#include "config/records/events.h"
#include "net/messages/story.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/recharge/daily_purchases.h"
#include "tools/local_server/star_map/star_map.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

Messages PrepareBoss(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::WORLD_BOSS_START_MQ_CHECK,
                BattleSetup::Of(asked, GameMode::pve).Start<S2C_WorldBossStartMqCheck>())};
}
Messages BeginBoss(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::WORLD_BOSS_START_CHALLENGE, {.value = BeginBattle(asked)})};
}
constexpr Kept<Purchases> boss_today{"boss"};

Messages SettleBoss(const Asked& asked, const C2S_WorldBossChallenge& told) {
    const WorldBossVO& boss = asked.service.tables.Get<WorldBossVO>();
    Goods prize;  // of the highest step that was reached
    if (!boss.damage_award.empty()) {
        for (const DamageAwardVo& step : boss.damage_award[0]) {
            if (told.damage_num >= step.damage) prize = GoodsOf(step.resource_rewards, step.item_rewards);
        }
        const DamageAwardVo& first = *boss.damage_award[0].begin();
        if (told.damage_num >= first.damage && LitStars::Of(asked).Have(TalentEffects::more_of_boss))
            AddUp(prize, GoodsOf({}, first.item_rewards));
    }
    MeetEnemies<BossBattleConfigVO>(asked, 1);
    LoneBattle battle{.mode = GameMode::pve, .level = 1, .is_won = true};
    for (const C2S_WorldBossHeroInfo& hero : told.hero_info)
        battle.heroes.push_back({.hero_id = hero.hero_id});
    LogBattle(asked, told.battle_uid, std::move(battle));
    return SettleDaily(asked, told.battle_uid, true, prize, boss_today, boss.num).messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::WORLD_BOSS_START_MQ_CHECK, PrepareBoss>(),
    On<ask::WORLD_BOSS_START_CHALLENGE, BeginBoss>(),
    OnEnd<ask::WORLD_BOSS_CHALLENGE_HOT, SettleBoss>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature world_boss{.answers = answers};
}

}  // namespace game
