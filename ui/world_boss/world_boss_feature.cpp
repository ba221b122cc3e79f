#include <algorithm>

#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "app/states/state_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/text/number_texts.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/levels/world_boss_config_manager.h"
#include "engine/core/text.h"
#include "ui/scripts/hosted_state.h"
#include "ui/world_boss/pve_damage_reward_ui.h"
#include "ui/world_boss/pve_new_max_damage_ui.h"

namespace game {

namespace {

using engine::Concat;

constexpr int32_t only_boss = 1;  // the level of its battle

int32_t OwnId() {
    return Store<UserCurrentDBVO>().session_id;
}

class GameStateWorldBossPrepare final : public HostedState {
  public:
    using HostedState::HostedState;

  protected:
    void Enter() override {
        HostedState::Enter();
        Listen(EVENT_DEFINE::YVK_START_BATTLE_WORLD_BOSS, Bind<&GameStateWorldBossPrepare::OnStartBattle>());
        EVENT_DEFINE::PVE_CREAT_WORLD_BOSS_ROOM_SUCCESS.Raise();
    }
    void Exit() override {
        NextBattle();  // drops the next battle that was planned
        HostedState::Exit();
    }
    HostedPage Page() const override {
        const WorldBossConfigManager& config = WorldBossConfigManager::Instance();
        HostedPage page{.title = "世界首领", .backdrop = "backdrop/pvp"};
        const BossDetailsVo* boss = config.GetWorldBossInfoVo(only_boss);
        if (!boss) return page;
        const engine::BigInt& best = BattleReadyManager::Instance().LoadBossDamage(OwnId());
        HostedRow row{.picture = boss->boss_path,
                      .name = TextOf(boss->boss_id),
                      .note = best > 0 ? Concat("今日最高伤害 ", NumberTexts::GetFullValue(best.ToLong()))
                                       : "今日尚未挑战",
                      .start_text = "挑战",
                      .start = [] { EVENT_DEFINE::YVK_START_BATTLE_WORLD_BOSS.Raise(); }};
        for (const std::string& skill : boss->skills_desc) row.desc += TextOf(skill) + '\n';
        ShowPrize(row, best);
        page.rows.push_back(std::move(row));
        return page;
    }

  private:
    // Shows the reward of the next step that today's best damage hasn't reached, or else that of the last
    // one.
    static void ShowPrize(HostedRow& row, const engine::BigInt& best) {
        const std::vector<const DamageAwardVo*> prizes =
            WorldBossConfigManager::Instance().GetWorldBossRankReward(0);
        if (prizes.empty()) return;
        constexpr int32_t for_coming = 1;  // damage
        const auto next = std::find_if(prizes.begin(), prizes.end(), [&](const DamageAwardVo* prize) {
            return prize->damage > for_coming && best < prize->damage;
        });
        const DamageAwardVo& shown = next == prizes.end() ? *prizes.back() : **next;
        row.rewards = RewardLists::GetAnyInfoList(shown.resource_rewards, shown.item_rewards);
        const int32_t rewarded = WorldBossConfigManager::Instance().GetWorldBossBattleNum();
        const int32_t fought = BattleReadyManager::Today(BattleReadyManager::Daily::BossFights, OwnId());
        row.desc += Concat("每天前 ", rewarded, " 次挑战有奖励，",
                           fought > 0 ? Concat("今天打过 ", fought, " 次。\n") : "之后没有。\n");
        // Last, since it leads to the rewards below.
        row.desc += next == prizes.end()
                        ? "最高的奖励已经拿到："
                        : Concat("伤害达到 ", NumberTexts::GetFullValue(shown.damage), " 可得：");
    }
    static void OnStartBattle() { FindBattle("pve")->start(only_boss); }
};

constexpr DeveloperRow developer[] = {
    {"关卡", "世界首领",
     [](const std::string&) { EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_WORLD_BOSS_PREPAER"); }}};
constexpr CanvasRow canvases[] = {SceneCanvas<PveBattleSceneCanvasUI>("battle", 1),
                                  SceneCanvas<PveDamageRewardCanvas>("pve", -1)};
constexpr StateRow states[] = {GameState<GameStateWorldBossPrepare>("GAME_STATE_WORLD_BOSS_PREPAER")};

}  // namespace

namespace features {
extern const Feature world_boss{.canvases = canvases, .states = states, .developer = game::developer};
}

}  // namespace game
