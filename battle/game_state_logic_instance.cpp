/*
 * Drives one battle from its setup through its frames to its end. A single table of steps gives
 * the order in which the shared managers tick, are cleared and are compared; the managers of the
 * mode follow them. Commands of players arrive from outside, those of robots by an event, after
 * which they wait in a map by frame and then take the same path. The name of the work at hand is
 * kept for each thread, so AtWork() speaks only of the thread that asks.
 */
#include "battle/game_state_logic_instance.h"

#include "base/async_action_manager.h"
#include "base/fake_random.h"
#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/bullet_in_game_system_manager.h"
#include "battle/combat/attack/enemy_attack_commond_system.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/commands/command_report.h"
#include "battle/commands/command_tables.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_sync_frame_manager.h"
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

// A view that owns nothing: the names given to WorkOf have to outlive the work, as literals do.
thread_local std::string_view at_work;

// What is done under this name on this thread while it lives.
struct WorkOf {
    explicit WorkOf(std::string_view name) { at_work = name; }
    // Empties the name and does not bring back an earlier one, so a WorkOf inside another would
    // leave the rest of the outer work nameless.
    ~WorkOf() { at_work = {}; }
    WorkOf(const WorkOf&) = delete;
    WorkOf& operator=(const WorkOf&) = delete;
};

// One step of a tick, or of the end. Where it fails, it fails on every client: the others go on.
void Run(std::string_view manager, void (*step)()) {
    // The managers of a mode are called in every round, whether or not they have a function for
    // it.
    if (!step) return;
    const WorkOf work(manager);
    engine::Guard(manager, step);
}

constexpr BattleManager players{
    .name = "players",
    .tick = [] { PlayerInGameManager::Instance()->FrameUpdate(); },
    .clear = &PlayerInGameManager::ClearCurrent,
    .digest =
        [](StateDigest& digest) {
            // Without players nothing is added, so a digest can be taken then, too.
            if (const PlayerInGameManager* players = PlayerInGameManager::Instance()) players->AddTo(digest);
        },
};

constexpr BattleManager draws{
    .name = "random numbers and ids",
    .digest =
        [](StateDigest& digest) {
            digest.Add(tolvi::FakeRandom::index());
            digest.AddList(tolvi::LazyStateMachineGuidUtils::CurrentTypeSave());
        },
};

// The fighting that modes share: what happens with its managers, one after the other, in a tick, at the end,
// and when two battles are compared.
enum Round : uint32_t { tick = 1 << 0, clear = 1 << 1, digest = 1 << 2, all = tick | clear | digest };
enum class Which { always, with_pets_and_robots, soldiers_of_mode };
struct Step {
    // A reference, so a step can only name managers that live as long as the program.
    const BattleManager& manager;
    uint32_t rounds;
    Which which = Which::always;
};
template <class Manager, uint32_t rounds>
constexpr Step StepOf(Which which = Which::always) {
    // A wrong row stops the build here. Otherwise a missing function would go unnoticed, since
    // Run() and the digests pass over null.
    static_assert(detail::HasTick<Manager> || !(rounds & tick), "it has no FrameUpdate()");
    static_assert(detail::HasDigest<Manager> || !(rounds & digest), "it has no AddTo()");
    return {battle_manager<Manager>, rounds, which};
}
// The order is part of the result: a manager finds what those above it have done in the same
// frame, so a row that moves changes battles. SkillInGameManager stands here twice because it is
// cleared before the soldiers but ticks after them.
constexpr Step steps[] = {
    {draws, digest},
    StepOf<MutltPhyicsManager, all>(),
    StepOf<DelayFrameManager, all>(),
    StepOf<BasicHeroManager, all>(),
    StepOf<PetManager, tick | clear>(Which::with_pets_and_robots),
    StepOf<ECSDataManager, clear>(),
    StepOf<SkillInGameManager, clear>(),
    StepOf<GVESoldierSystem, all>(Which::soldiers_of_mode),
    StepOf<SummonSoliderSystem, all>(),
    StepOf<SkillInGameManager, tick | digest>(),
    StepOf<AttackCommondSystem, all>(),
    StepOf<EnemyAttackCommondSystem, tick | clear>(),
    StepOf<BulletInGameSystemManager, all>(),
    StepOf<BuffManagerV2, all>(),
    StepOf<HykesInGameManager, clear | digest>(),
    StepOf<PvpRobotManager, all>(Which::with_pets_and_robots),
    StepOf<DitaiManager, clear>(),
    {players, all},
    StepOf<TriggerGameManager, tick | clear>(),
};

// All managers of a battle that take part in this, in their order.
template <class Call>
void ForEachManager(const BattleParts& mode, uint32_t round, const Call& call) {
    for (const Step& step : steps) {
        // EnemyAttackCommondSystem has tick | clear, which is 1 | 2 = 3. In the digest round 3 & 4
        // is 0, and it is left out.
        if (!(step.rounds & round)) continue;
        if (step.which == Which::with_pets_and_robots && !mode.frame.has_pets_and_robots) continue;
        // The row of GVESoldierSystem only holds the place: what is called there is whatever
        // soldiers the mode has.
        call(step.which == Which::soldiers_of_mode ? mode.frame.soldiers : step.manager);
    }
    for (const BattleManager* manager : mode.managers) call(*manager);
}

}  // namespace

std::unique_ptr<GameStateLogicInstance> GameStateLogicInstance::Make(GameMode mode) {
    const BattleParts* parts = FindBattleParts(mode);
    if (!parts) engine::LogError("no battles of mode ", static_cast<int32_t>(mode));
    // The instance keeps a reference to the parts, so they have to outlive it; the commands it
    // keeps as a member of its own.
    return parts ? std::make_unique<GameStateLogicInstance>(*parts, CommandsOf(mode)) : nullptr;
}

void GameStateLogicInstance::Enter() {
    tolvi::AsyncActionManager::Instance().Init();
}

void GameStateLogicInstance::BattleThreadInit(const BattleStart& start) {
    InitFrame(start);
    mode_.init(start);
    // The event holds a binding to this instance until BattleThreadClear() takes it back.
    if (mode_.has_robot_queue) {
        EVENT_DEFINE::ROBOT_SEND_PLAYER_ACTION.Listen(
            engine::Bind<&GameStateLogicInstance::HandleRobotAction>(this));
    }
}

void GameStateLogicInstance::MessageProgress(int32_t, const std::vector<D2D_PlayerActionsVO>& actions) {
    // Each player's actions have a guard of their own, so that a failure in one does not keep the
    // next from being done. The frame number is not needed.
    for (const D2D_PlayerActionsVO& action : actions) {
        const WorkOf work("command");
        engine::Guard("command", [&] { DoCommond(action.session_id, action.cmds); });
    }
}

Refusal GameStateLogicInstance::DoCommond(int32_t session_id, const D2D_CommondVO& commond) {
    const Refusal refusal = commands_.Do(session_id, commond.args);
    // A refused command is reported like one that was done, together with its refusal.
    ReportCommand({session_id, commond.args, commands_, refusal});
    return refusal;
}

void GameStateLogicInstance::BattleThreadFrameUpdate() {
    ForEachManager(mode_, tick, [](const BattleManager& manager) { Run(manager.name, manager.tick); });
    // Robots come after the managers, so what they command is first seen by the tick of the next
    // frame.
    if (mode_.has_robot_queue) DoRobotActions();
}

void GameStateLogicInstance::BattleThreadClear() {
    ForEachManager(mode_, clear, [](const BattleManager& manager) { Run(manager.name, manager.clear); });
    // First the listener goes, then the map is emptied: in this order no late command can stay
    // behind.
    if (mode_.has_robot_queue) {
        EVENT_DEFINE::ROBOT_SEND_PLAYER_ACTION.Ignore(
            engine::Bind<&GameStateLogicInstance::HandleRobotAction>(this));
        robot_actions_.clear();
    }
}

// The players and their triggers are there already. What they have sent to buffs, statistics and later frames
// is lost: those begin only now.
void GameStateLogicInstance::InitFrame(const BattleStart& start) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) engine::Throw(engine::ErrorKind::InvalidOperation, "a battle without players");

    // This order is written out by hand and does not come from the table of steps. A manager that
    // is added there needs its Init() here as well, unless it is set up elsewhere, as the players
    // are.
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
    // There may be no config. Then, as in a mode without a ban list, the buffs get an empty list.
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

BattleCalls GameStateLogicInstance::Calls(const BattleStart& start) {
    // The init call holds a copy of start, because it may run when the caller's own is gone. All
    // four hold a bare pointer to this instance.
    return {
        .init = [this, start] { BattleThreadInit(start); },
        .message_progress = [this](int32_t frame,
                                   const BattleCalls::Actions& actions) { MessageProgress(frame, actions); },
        .update = [this] { BattleThreadFrameUpdate(); },
        .clear = [this] { BattleThreadClear(); }};
}

uint64_t GameStateLogicInstance::Digest() const {
    StateDigest whole;
    ForEachManager(mode_, digest, [&](const BattleManager& manager) {
        if (manager.digest) manager.digest(whole);
    });
    // Needs no question about the mode: without a robot queue the map stays empty and adds
    // nothing.
    AddRobotActions(whole);
    return whole.Value();
}

std::string_view GameStateLogicInstance::AtWork() {
    return at_work;
}

std::vector<ManagerDigest> GameStateLogicInstance::DigestByManager() const {
    // Each manager starts from a fresh digest, so one that differs does not change the numbers of
    // those after it, and two lists show where battles part.
    std::vector<ManagerDigest> digests;
    ForEachManager(mode_, digest, [&](const BattleManager& manager) {
        if (!manager.digest) return;
        StateDigest own;
        manager.digest(own);
        digests.push_back({manager.name, own.Value()});
    });
    if (mode_.has_robot_queue) {
        StateDigest waiting;
        AddRobotActions(waiting);
        digests.push_back({"commands of robots", waiting.Value()});
    }
    return digests;
}

void GameStateLogicInstance::HandleRobotAction(D2D_PlayerActionsVO robot_action) {
    // What a robot sends at index 100 waits under 103. Several commands for one frame keep the
    // order in which they came.
    robot_actions_[TimeUtils::GetCurrentTimeIndex() + robot_delay].push_back(std::move(robot_action));
}

void GameStateLogicInstance::AddRobotActions(StateDigest& digest) const {
    // The map goes by rising frame, so equal contents give equal digests, whatever the order in
    // which the frames were filled.
    for (const auto& [frame, actions] : robot_actions_) {
        digest.Add(frame);
        for (const D2D_PlayerActionsVO& action : actions) {
            digest.Add(action.session_id);
            digest.AddList(action.cmds.args);
        }
    }
}

void GameStateLogicInstance::DoRobotActions() {
    // Taking the entry out of the map makes it run once, and lets a robot that answers these very
    // commands add new ones without touching the list being read. Only the exact index is looked
    // up, so this has to be called for every frame.
    if (const auto due = robot_actions_.extract(TimeUtils::GetCurrentTimeIndex())) {
        MessageProgress(due.key(), due.mapped());
    }
}

}  // namespace game
