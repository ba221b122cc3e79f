#include "battle/raid/raid_sync.h"

#include <algorithm>
#include <string>

#include "base/lazy_state_machine_guid_utils.h"
#include "base/string_data.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "config/constants/shared_events.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

// The machine of all rooms.

void RaidSyncBasicVO::Construct(const RaidRoom& room) {
    LazyStateMachine::Construct(tolvi::LazyStateMachineGuidUtils::GetGUID(0));
    room_ = room;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    fake_random_.emplace(static_cast<uint32_t>(battle.raid_random_seed));
    static const PhaseBattleVO none;
    const PhaseBattleVO* phase =
        RaidBattleConfigManager::Instance().GetPhaseBattleVO(room.level, room.phase, room.difficulty);
    phase_battle_ = phase ? phase : &none;

    std::vector<int32_t> everybody = battle.raid_all_players.Keys();
    std::sort(everybody.begin(), everybody.end());
    players.AddRange(everybody);
    if (!everybody.empty()) min_player_id_ = everybody.front();
}

std::vector<int32_t> RaidSyncBasicVO::GetPlayers() const {
    const auto all = players.GetReadOnlyArray();
    return {all.begin(), all.end()};
}

void RaidSyncBasicVO::OnRegister() {
    Register<RaidSyncStateP3Idle>(STATE_RAID_P_3_IDLE);
    SetState(STATE_RAID_P_3_IDLE);
}

void RaidSyncBasicVO::Clear() {
    RaidMachine::Clear();
    players.Clear();
}

int64_t RaidSyncBasicVO::Arg(int32_t index) const {
    return ItemAt(phase_battle_->args, index);
}

int32_t RaidSyncBasicVO::NextLiveRoom(int32_t room) const {
    for (int32_t step = 1; step <= room_.RoomCount(); ++step) {
        const int32_t next = (room + step) % room_.RoomCount();
        if (room_.IsLive(next)) return next;
    }
    return -1;
}

void RaidSyncBasicVO::SetPhase3Index(int32_t index) {
    phase_3_index_ = index;
    game::Show(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX, index);
}

void RaidSyncBasicVO::AddTo(StateDigest& digest) const {
    AddStateTo(digest);
    digest.Add(phase_3_index_);
    digest.AddList(players.GetReadOnlyArray());
}

void RaidSyncStateP3Idle::Show() const {
    if (next_step_time_index_ == -1) return;
    game::Show(EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX, raid_in_game_vo.phase_3_index());
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE);
    game::Show(EVENT_DEFINE::RAID_PHASE_THREE_DRAGON_LEAVE);
    game::Show(EVENT_DEFINE::RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX, next_step_time_index_);
}

// Copies.

bool RaidCopies::IsFirst(const RaidMsg& message) {
    std::vector<int32_t> key = {static_cast<int32_t>(message.type), message.room, message.frame};
    key.insert(key.end(), message.Values().begin(), message.Values().end());
    Told& told = told_[std::move(key)];
    if (++told.sent[message.session_id] <= told.executed) return false;
    ++told.executed;
    return true;
}

// The messages.

namespace {

// Each of these counts: a life of a dragon, a shield, a loaded cannon, a clone that needn't fall...
constexpr SyncMeaasgeType counted[] = {SyncMeaasgeType::KillCannonReadyBoss,
                                       SyncMeaasgeType::Clone_Boss_Dead,
                                       SyncMeaasgeType::Phase_3_Boss_Dead,
                                       SyncMeaasgeType::Change_Phase_3_3_Boss_Room_Index,
                                       SyncMeaasgeType::Update_Phase_3_Boss_Buff,
                                       SyncMeaasgeType::Level_3_Phase_3_Change_Chield,
                                       SyncMeaasgeType::Player_Quit};

constexpr int32_t most_rooms = 32;  // each has a bit

uint32_t BitOf(int32_t room) {
    return 1u << room;
}

}  // namespace

void RaidSyncBasicManager::Init(const RaidPhase& phase, const RaidRoom& room) {
    Clear();
    phase_ = &phase;
    room_ = room;
    for (int32_t i = 0; i < std::min(room.RoomCount(), most_rooms); ++i) {
        if (room.IsLive(i)) win_count_ |= BitOf(i);
    }
    vo_ = phase.sync(room);
}

void RaidSyncBasicManager::FrameUpdate() {
    CheckGameover();
    if (vo_) vo_->Update();
}

void RaidSyncBasicManager::SyncMessage(RaidMsg& message) {
    const auto log_broken = [&](std::string_view why) {
        engine::LogWarning("a message between rooms, ", why, ": kind ", static_cast<int32_t>(message.type),
                           ", room ", message.room, ", from player ", message.session_id);
    };
    if (message.room < 0 || message.room >= std::min(room_.RoomCount(), most_rooms)) {
        return log_broken("of a room that there is not");
    }
    if (std::ranges::find(counted, message.type) != std::end(counted) && !copies_.IsFirst(message)) return;
    switch (message.type) {
        case SyncMeaasgeType::Room_Result:
            TakeResult(message);
            break;
        case SyncMeaasgeType::Player_Damage:
            TakeDamage(message);
            break;
        case SyncMeaasgeType::Player_Quit:
            TakeQuit(message);
            break;
        case SyncMeaasgeType::Room_Deserted:
            ShowLive(EVENT_DEFINE::TIPS, tolvi::StringData::Instance().GetString(
                                             "RAID_ROOM_DESERTED", {std::to_string(message.room + 1)}));
            break;
        default:
            for (const RaidRoute& route : phase_->routes) {
                if (route.type == message.type) route.take(message);
            }
            break;
    }
    if (message.IsBroken()) log_broken("with too few numbers");
}

void RaidSyncBasicManager::TakeResult(RaidMsg& message) {
    const int32_t result = message.Int();
    if (message.IsBroken()) return;
    if (result == 1) {
        current_win_count_ |= BitOf(message.room);
    } else {
        game_fail_room_index_ = message.room;
    }
}

void RaidSyncBasicManager::TakeDamage(RaidMsg& message) {
    const int32_t session_id = message.Int();
    const engine::BigInt damage = message.Big();
    if (message.IsBroken()) return;
    player_damage_dict_.Change([&](auto& rooms) { rooms[message.room][session_id] = damage; });
}

void RaidSyncBasicManager::TakeQuit(RaidMsg& message) {
    const int32_t session_id = message.Int();
    if (message.IsBroken()) return;
    if (vo_) vo_->QuitGame(session_id);
    EVENT_DEFINE::RAID_QUIT_GAME.Raise(session_id);
}

bool RaidSyncBasicManager::CheckGameover() {
    RaidGameDataInBattleManager& rules = RaidGameDataInBattleManager::Instance();
    if (game_fail_room_index_ != -1) {
        const int32_t failed = std::exchange(game_fail_room_index_, -1);
        rules.GameOverBySyncMessage(false, failed == room_.room_index);
        return true;
    }
    if (current_win_count_ != win_count_) return false;
    rules.GameOverBySyncMessage(true, true);
    return true;
}

RaidSyncBasicManager::Damage RaidSyncBasicManager::DamageOf(int32_t room_index) const {
    const auto rooms = player_damage_dict_.Get();
    const auto found = rooms->find(room_index);
    return found == rooms->end() ? Damage() : found->second;
}

void RaidSyncBasicManager::Clear() {
    if (vo_) vo_->Clear();
    vo_.Reset();
    phase_ = nullptr;
    room_ = {};
    copies_.Clear();
    current_win_count_ = win_count_ = 0;
    game_fail_room_index_ = -1;
    player_damage_dict_.Set({});
}

void RaidSyncBasicManager::AddTo(StateDigest& digest) const {
    digest.AddAll(current_win_count_, game_fail_room_index_);
    if (vo_) vo_->AddTo(digest);
}

// The facade.

void RaidSyncMeaasgeManager::Init(const RaidRoom& room) {
    Clear();
    manager_.Init(FindRaidPhase(room.level, room.phase), room);
    now_.Set(manager_.Vo().Pointer());
    is_init_ = true;
}

void RaidSyncMeaasgeManager::FrameUpdate() {
    if (!is_init_) return;
    SendWaiting();
    manager_.FrameUpdate();
}

void RaidSyncMeaasgeManager::Keep(D2D_CommondVO message, bool is_sent) {
    told_.push_back({std::move(message)});
    if (is_sent) told_.back().sent_in = TimeUtils::GetCurrentTimeIndex();
}

// Where frames were missed, the connection may have lost what was sent before they were asked for: it's told
// once more, unless it comes with them. What was sent since is on its way, and would count twice.
void RaidSyncMeaasgeManager::SendWaiting() {
    BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
    const bool catches_up = frames.state() != SyncFrameState::NORMAL;
    for (Told& one : told_) {
        if (catches_up && one.sent_in && *one.sent_in <= frames.asked_in()) one.sent_in.reset();
        if (!one.sent_in && frames.SendPlayerAction(one.message))
            one.sent_in = TimeUtils::GetCurrentTimeIndex();
    }
}

bool RaidSyncMeaasgeManager::SyncMessage(int32_t session_id, int32_t message_type, int32_t frame,
                                         int32_t room_index, std::span<const int32_t> args) {
    if (!is_init_) return false;
    if (!told_.empty()) {
        const D2D_CommondVO heard =
            command::sync_message(message_type, frame, room_index, {args.begin(), args.end()});
        const auto same = std::ranges::find(told_, heard, &Told::message);
        if (same != told_.end()) told_.erase(same);
    }
    RaidMsg message(session_id, static_cast<SyncMeaasgeType>(message_type), frame, room_index, args);
    manager_.SyncMessage(message);
    return true;
}

void RaidSyncMeaasgeManager::Clear() {
    is_init_ = false;
    told_.clear();
    manager_.Clear();
    now_.Set(std::make_shared<RaidSyncQueries>());
}

std::vector<StatisVO> RaidSyncMeaasgeManager::GetPlayerTotalDamageSTA(int32_t room_index) const {
    std::vector<StatisVO> rows;
    for (const auto& [session_id, damage] : manager_.DamageOf(room_index))
        rows.push_back({damage, session_id});
    SortStatisVO(rows);
    return rows;
}

void RaidSyncMeaasgeManager::ShowState() const {
    if (!is_init_) return;
    if (manager_.Vo()) manager_.Vo()->Show();
    if (const auto room = RaidGameDataInBattleManager::Instance().GetVo()) room->Show();
}

void RaidSyncMeaasgeManager::AddTo(StateDigest& digest) const {
    manager_.AddTo(digest);
}

}  // namespace game

INSTANCE(game::RaidSyncMeaasgeManager)
