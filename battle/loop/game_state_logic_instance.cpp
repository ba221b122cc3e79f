#include "battle/loop/game_state_logic_instance.h"

#include "base/async_action_manager.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/bullet_in_game_system_manager.h"
#include "battle/combat/attack/enemy_attack_commond_system.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/command_tables.h"
#include "battle/loop/command_trace.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/robots/pvp_robot_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"

namespace game {

namespace {

// One step of a tick, or of the end. Where it fails, it fails on every client: the others go on.
void Run(std::string_view manager, void (*step)()) {
    if (step) engine::Guard(manager, step);
}
template <class Manager>
void Tick() {
    static_assert(detail::HasTick<Manager>);
    Run(battle_manager<Manager>.name, battle_manager<Manager>.tick);
}
template <class Manager>
void Clear() {
    Run(battle_manager<Manager>.name, battle_manager<Manager>.clear);
}
template <class Manager>
void Add(StateDigest& digest) {
    battle_manager<Manager>.digest(digest);
}

}  // namespace

std::unique_ptr<GameStateLogicInstance> GameStateLogicInstance::Make(GameMode mode) {
    const BattleParts* parts = FindBattleParts(mode);
    if (!parts) engine::LogError("no battles of mode ", static_cast<int32_t>(mode));
    return parts ? std::make_unique<GameStateLogicInstance>(*parts, CommandsOf(mode)) : nullptr;
}

void GameStateLogicInstance::Enter() {
    tolvi::AsyncActionManager::Instance().Init();
}

void GameStateLogicInstance::BattleThreadInit(const BattleStart& start) {
    InitFrame(start);
    mode_.init(start);
    if (mode_.has_robot_queue) {
        battle_events::ROBOT_SEND_PLAYER_ACTION.Listen(
            engine::Bind<&GameStateLogicInstance::HandleRobotAction>(this));
    }
}

void GameStateLogicInstance::MessageProgress(int32_t, const std::vector<D2D_PlayerActionsVO>& actions) {
    for (const D2D_PlayerActionsVO& action : actions) {
        engine::Guard("command", [&] { DoCommond(action.session_id, action.cmds); });
    }
}

int32_t GameStateLogicInstance::DoCommond(int32_t session_id, const D2D_CommondVO& commond) {
    return TraceCommand(session_id, commond.args, commands_.Do(session_id, commond.args));
}

void GameStateLogicInstance::BattleThreadFrameUpdate() {
    TickFrame();
    for (const BattleManager* manager : mode_.managers) Run(manager->name, manager->tick);
    if (mode_.has_robot_queue) DoRobotActions();
}

void GameStateLogicInstance::BattleThreadClear() {
    ClearFrame();
    for (const BattleManager* manager : mode_.managers) Run(manager->name, manager->clear);
    if (mode_.has_robot_queue) {
        battle_events::ROBOT_SEND_PLAYER_ACTION.Ignore(
            engine::Bind<&GameStateLogicInstance::HandleRobotAction>(this));
        robot_actions_.clear();
    }
}

// The players and their triggers are there already. What they have sent to buffs, statistics and later frames
// is lost: those begin only now.
void GameStateLogicInstance::InitFrame(const BattleStart& start) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) engine::Throw(engine::ErrorKind::InvalidOperation, "a battle without players");

    MutltPhyicsManager::Instance().Init();
    DelayFrameManager::Instance().Init();
    BasicHeroManager::Instance().Init();
    if (mode_.frame.has_pets_and_robots) PetManager::Instance().Init();
    ECSDataManager::Instance().Init();
    SkillInGameManager::Instance().Init();
    mode_.frame.init_soldiers(start);
    SummonSoliderSystem::Instance().Init();
    AttackCommondSystem::Instance().Init();
    EnemyAttackCommondSystem::Instance().Init();
    BulletInGameSystemManager::Instance().Init();
    const BattleConfigVO* config = BattleConfigManager::Instance().GetBattleConfigVO();
    BuffManagerV2::Instance().Init(config && mode_.frame.has_ban_list ? config->battle_ban_buff
                                                                      : std::vector<int32_t>());
    TriggerGameManager::Instance().Init();
    StatisticsManager::Instance().Init(players->player_info_list.GetReadOnlyArray());
    HykesInGameManager::Instance().Init(players->player_session_ids.GetReadOnlyArray(), start.game_mode,
                                        start.battle_level);
    if (mode_.frame.has_pets_and_robots) PvpRobotManager::Instance().Init();
    DitaiManager::Instance().Init(start.map->pads);
}

void GameStateLogicInstance::TickFrame() {
    Tick<MutltPhyicsManager>();
    Tick<DelayFrameManager>();
    Tick<BasicHeroManager>();
    if (mode_.frame.has_pets_and_robots) Tick<PetManager>();
    Run(mode_.frame.soldiers.name, mode_.frame.soldiers.tick);
    Tick<SummonSoliderSystem>();
    Tick<SkillInGameManager>();
    Tick<AttackCommondSystem>();
    Tick<EnemyAttackCommondSystem>();
    Tick<BulletInGameSystemManager>();
    Tick<BuffManagerV2>();
    if (mode_.frame.has_pets_and_robots) Tick<PvpRobotManager>();
    Run("players", [] { PlayerInGameManager::Instance()->FrameUpdate(); });
    Tick<TriggerGameManager>();
}

void GameStateLogicInstance::ClearFrame() {
    Clear<MutltPhyicsManager>();
    Clear<DelayFrameManager>();
    Clear<BasicHeroManager>();
    if (mode_.frame.has_pets_and_robots) Clear<PetManager>();
    Clear<ECSDataManager>();
    Clear<SkillInGameManager>();
    Run(mode_.frame.soldiers.name, mode_.frame.soldiers.clear);
    Clear<SummonSoliderSystem>();
    Clear<AttackCommondSystem>();
    Clear<EnemyAttackCommondSystem>();
    Clear<BulletInGameSystemManager>();
    Clear<BuffManagerV2>();
    Clear<HykesInGameManager>();
    if (mode_.frame.has_pets_and_robots) Clear<PvpRobotManager>();
    Clear<DitaiManager>();
    Run("players", &PlayerInGameManager::ClearCurrent);
    Clear<TriggerGameManager>();
}

BattleCalls GameStateLogicInstance::Calls(const BattleStart& start) {
    return {
        .init = [this, start] { BattleThreadInit(start); },
        .message_progress = [this](int32_t frame,
                                   const BattleCalls::Actions& actions) { MessageProgress(frame, actions); },
        .update = [this] { BattleThreadFrameUpdate(); },
        .clear = [this] { BattleThreadClear(); }};
}

uint64_t GameStateLogicInstance::Digest() const {
    StateDigest digest;
    Add<MutltPhyicsManager>(digest);
    Add<DelayFrameManager>(digest);
    Add<BasicHeroManager>(digest);
    mode_.frame.soldiers.digest(digest);
    Add<SummonSoliderSystem>(digest);
    Add<SkillInGameManager>(digest);
    Add<AttackCommondSystem>(digest);
    Add<BulletInGameSystemManager>(digest);
    Add<BuffManagerV2>(digest);
    Add<HykesInGameManager>(digest);
    if (const PlayerInGameManager* players = PlayerInGameManager::Instance()) players->AddTo(digest);
    for (const BattleManager* manager : mode_.managers) {
        if (manager->digest) manager->digest(digest);
    }
    return digest.Value();
}

void GameStateLogicInstance::HandleRobotAction(D2D_PlayerActionsVO robot_action) {
    robot_actions_[TimeUtils::GetCurrentTimeIndex() + robot_delay].push_back(std::move(robot_action));
}

void GameStateLogicInstance::DoRobotActions() {
    if (const auto due = robot_actions_.extract(TimeUtils::GetCurrentTimeIndex())) {
        MessageProgress(due.key(), due.mapped());
    }
}

}  // namespace game
