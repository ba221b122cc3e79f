#include "battle/local_server/raid_room_fight.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <utility>

#include "base/async_action_manager.h"
#include "base/game_event_manager.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/game_state_logic_instance.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/ready_battle.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/raid/raid_sync.h"
#include "battle/robots/robot_players.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "net/messages/battle.h"

namespace game {

bool IsForAllRooms(const D2D_CommondVO& command) {
    constexpr auto code = static_cast<int32_t>(FrameSyncActionType::sync_message);
    return !command.args.empty() && command.args[0] == code;
}

void RaidActions::Add(Actions actions) {
    for (D2D_PlayerActionsVO& action : actions)
        (IsForAllRooms(action.cmds) ? for_all : own).push_back(std::move(action));
}

std::vector<int32_t> RaidRobotsOf(const std::vector<int32_t>& sites) {
    std::vector<int32_t> robots;
    std::ranges::copy_if(sites, std::back_inserter(robots),
                         [](int32_t id) { return RaidRobotLevel(id) > 0; });
    return robots;
}

RaidRoomFight::RaidRoomFight(const S2C_RaidReadyFinish& ready, const RaidFiles& files)
    : robots_(RaidRobotsOf(ready.sites)), room_index_(ready.room_index) {
    const engine::WorldScope scope(world_);
    const RaidPhaseRoom* row = RaidConfigManager::Instance().GetPhaseRoom({.phase = ready.phase,
                                                                           .difficulty = ready.difficulty,
                                                                           .room_id = ready.room_index,
                                                                           .level = ready.level});
    const BattleStart start{.game_mode = GameMode::raid,
                            .battle_level = FieldOf(row, &RaidPhaseRoom::battle_level),
                            .season_heroes = ready.season_heroes,
                            .map = files.map};
    BeginBattle(start);
    BattleConfigManager::Instance().AddConfigData(*files.waves);
    ReadyRaidBattle(ready, ready.sites.empty() ? 0 : ready.sites[0]);
    BattleUserDBManager::Instance().game_speed = BattleUserDBManager::skipping_speed;
    logic_ = GameStateLogicInstance::Make(GameMode::raid);
    logic_->Enter();
    EVENT_DEFINE::RAID_BATTLE_RESULT.Listen(engine::Bind<&RaidRoomFight::End>(this));
    BattleSyncFrameManager::Instance().InitData(true, *this, ready.sites.empty() ? 0 : ready.sites[0],
                                                logic_->Calls(start), BattleSyncFrameManager::Runs::ByHand);
}

RaidRoomFight::~RaidRoomFight() {
    const engine::WorldScope scope(world_);
    EVENT_DEFINE::RAID_BATTLE_RESULT.Ignore(engine::Bind<&RaidRoomFight::End>(this));
    BattleSyncFrameManager::Instance().Stop();
}

void RaidRoomFight::Take(D2D_SyncFrameAction frame) {
    const engine::WorldScope scope(world_);
    BattleSyncFrameManager::Instance().AddBattleFrame(std::move(frame));
}

void RaidRoomFight::Play() {
    const engine::WorldScope scope(world_);
    BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
    frames.ProgressFrame(0);
    frames.MainThreadSync();
    // Nobody watches, but what was handed over must not pile up.
    tolvi::AsyncActionManager::Instance().MainThreadUpdate();
    tolvi::GameEventManager::Instance().MainThreadUpdate();
}

void RaidRoomFight::Answer(const RaidPhase& phase, int32_t frame, const RaidAbsence& absence) {
    const engine::WorldScope scope(world_);
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    const auto here = [&](std::vector<int32_t> some) {
        std::erase_if(some, [&](int32_t id) { return !players.player_session_ids.Contains(id); });
        return some;
    };
    sleepers_.SetPlayers(here(absence.asleep));
    // Nobody wins a raid in which all sleep.
    const std::vector<int32_t> all = RaidSyncMeaasgeManager::Instance().Now()->GetPlayers();
    const bool is_anybody_awake = std::ranges::any_of(all, [&](int32_t id) {
        return RaidRobotLevel(id) == 0 && !Has(absence.lost, id) && !Has(absence.asleep, id);
    });
    if (is_anybody_awake) told_.Add(sleepers_.PlaceHeroes(frame));
    if (!phase.answer) return;
    const std::vector<int32_t> lost = here(absence.lost);
    RaidRobots robots(room_index_, frame, robots_, lost);
    phase.answer(robots);
    told_.Add(robots.TakeActions());

    if (sleepers_.Players().empty()) return;
    RaidRobots for_sleepers(room_index_, frame, sleepers_, lost);
    phase.answer(for_sleepers);
    told_.Add(for_sleepers.TakeActions());
}

bool RaidRoomFight::Confirms(const RaidPhase& phase, const D2D_PlayerActionsVO& told) const {
    constexpr size_t kind = 1, sent = 2, room = 3, values = 4;
    const std::vector<int32_t>& numbers = told.cmds.args;
    if (!phase.confirms) return true;
    if (numbers.size() < values) return false;
    const engine::WorldScope scope(world_);
    RaidMsg message(told.session_id, static_cast<SyncMeaasgeType>(numbers[kind]), numbers[sent],
                    numbers[room], std::span(numbers).subspan(values));
    return phase.confirms(message);
}

RaidActions RaidRoomFight::TakeTold() {
    return std::exchange(told_, {});
}

uint64_t RaidRoomFight::Digest() const {
    const engine::WorldScope scope(world_);
    return logic_->Digest();
}

void RaidRoomFight::SendById(int32_t type, Payload data) {
    if (type == C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION) told_.Add({data.Get<C2S_SyncAction>().action});
}

}  // namespace game
