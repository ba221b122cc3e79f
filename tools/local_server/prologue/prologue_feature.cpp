#include "config/records/battle_levels.h"
#include "config/records/campaign.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/battle.h"
#include "net/messages/story.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/recharge/stakes.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;

Goods PrologueGoods(const Asked& asked, int32_t number, bool is_first) {
    const auto& campaign = asked.service.tables.Get<PrologueLevelCampaignConfigVO>();
    const StageReward* level = campaign.stage_map_reward_list.Find(number);
    if (!level) return {};
    const StageRewardInfo* reward =
        campaign.stage_reward_info.Find(is_first ? level->reward_first_win_id : level->reward_win_id);
    return reward ? GoodsOf(reward->resource_rewards, reward->item_rewards) : Goods{};
}

Messages TellPrologue(const Asked& asked, const C2S_IntHolder& level) {
    auto start = BattleSetup::Of(asked, GameMode::single_prologue).Start<S2C_PrologueStartMqCheck>();
    start.vip_list = LastingCardsOf(asked);
    start.prologue_battle_level = level.int_value;
    start.prologue_random_seed = asked.service.NextSeed();
    return {Say(S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_MQ_CHECK, start)};
}

Messages BeginPrologue(const Asked& asked, const C2S_PrologueStartChallenge& fought) {
    if (!asked.service.tables.Get<PrologueBattleConfigVO>().level_info.Has(fought.level))
        return {};  // nobody asks for one
    const PlayedBattle played{fought.level, fought.start_time};
    return {Say(S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_CHALLENGE,
                {.value = BeginBattle(asked, fought.level, played)})};
}

Messages SettlePrologue(const Asked& asked, const C2S_PrologueChallengeResult& told) {
    int32_t level = 0;
    Settled settled = ToldByResult(
        SettleLevel(asked, told.battle_uid, told.result.is_win, [&](int32_t number, bool is_first) {
            level = number;
            return PrologueGoods(asked, number, is_first);
        }));
    MeetEnemies<PrologueBattleConfigVO>(asked, level, told.result.wave_index + 1);
    LogBattle(asked, told.battle_uid,
              {.mode = GameMode::single_prologue,
               .level = level,
               .is_won = settled.is_won,
               .wave = told.result.wave_index,
               .report = &told.result});
    settled.messages.push_back(Say(S2C_MESSAGE_TYPE::GET_BATTLE_RESULT,
                                   ReportOf(asked, settled, told.battle_uid, told.result.wave_index)));
    return settled.messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::SINGLE_PROLOGUE_START_MQ_CHECK, TellPrologue>(),
    On<ask::SINGLE_PROLOGUE_START_CHALLENGE, BeginPrologue>(),
    OnEnd<ask::SINGLE_PROLOGUE_CHALLENGE_RESULT, SettlePrologue>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature prologue{.answers = answers};
}

}  // namespace game
