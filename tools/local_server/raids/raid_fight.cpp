#include "tools/local_server/raids/raid_fight.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "battle/commands/raid_choices_commands.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_phases.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/deferred_free.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "tools/local_server/battles/server_battles.h"

namespace game {

RaidFight::RaidFight(std::vector<S2C_RaidReadyFinish> rooms, ContentFiles content)
    : ready_(std::move(rooms)), content_(std::move(content)), told_(ready_.size()), ended_(ready_.size()) {}

bool RaidFight::Allows(int32_t part, const D2D_CommondVO& command) const {
    using enum SyncMeaasgeType;
    constexpr SyncMeaasgeType choices[] = {Level_2_Phase_2_Raid_Make_Cannon_Ready_Enemy_Initiate_Voting,
                                           Level_2_Phase_2_Agree_Raid_Make_Cannon_Ready_Enemy,
                                           RAID_NEED_CHANGE_DRAGON_COLOR, Treasure_Map_Submit_Fragment};
    constexpr size_t kind = 1, room = 3;
    const std::vector<int32_t>& numbers = command.args;
    return !IsForAllRooms(command) ||
           (numbers.size() > room && numbers[room] == part &&
            std::ranges::count(choices, static_cast<SyncMeaasgeType>(numbers[kind])) > 0);
}

// The fight may be up to a second behind the players.
bool RaidFight::IsReady() {
    const std::scoped_lock lock(mutex_);
    return is_over_ || (has_begun_ && frames_.size() < BATTLE_DEFINE::FRAME_RATE);
}

void RaidFight::Judge(Frames& frames) {
    const std::scoped_lock lock(mutex_);
    for (size_t room = 0; room < frames.size(); ++room) {
        RaidActions::Actions& actions = frames[room].actions;
        std::ranges::move(std::exchange(told_[room], {}), std::back_inserter(actions));
        actions.insert(actions.end(), told_all_.begin(), told_all_.end());
    }
    told_all_.clear();
    if (is_over_) return;
    frames_.push_back(frames);
    has_work_.notify_one();
}

void RaidFight::End() {
    const std::scoped_lock lock(mutex_);
    is_left_ = true;
    has_work_.notify_one();
}

bool RaidFight::HasEnded(int32_t part) const {
    const std::scoped_lock lock(mutex_);
    return ended_.at(static_cast<size_t>(part)).has_value();
}

Payload RaidFight::ResultOf(int32_t part, int32_t last_frame) const {
    const std::scoped_lock lock(mutex_);
    const std::optional<Ended>& ended = ended_.at(static_cast<size_t>(part));
    if (ended && last_frame >= ended->frame) return ended->result;
    return is_over_ || fought_ >= last_frame ? Payload(C2S_RaidBattleResult()) : Payload();
}

// If the fight fails, all players lose the raid, as nobody else could end it.
void RaidFight::Run(const std::stop_token& stop) {
    const bool has_failed = !engine::Guard("a raid on the server", [&] { Fight(stop); });
    const std::scoped_lock lock(mutex_);
    is_over_ = true;
    frames_.clear();
    if (!has_failed) return;
    constexpr int32_t lost = 0, any_room = 0;
    told_all_.push_back({.session_id = ready_[0].sites[0],
                         .cmds = command::sync_message(static_cast<int32_t>(SyncMeaasgeType::Room_Result),
                                                       fought_, any_room, {lost})});
}

void RaidFight::Fight(const std::stop_token& stop) {
    const Rooms rooms = Begin(stop);
    {
        const std::scoped_lock lock(mutex_);
        has_begun_ = true;
    }
    const RaidPhase& phase = FindRaidPhase(ready_[0].level, ready_[0].phase);
    while (std::optional<Frames> frames = NextFrames(stop)) {
        const int32_t now = frames->front().frame_index;
        for (size_t room = 0; room < rooms.size(); ++room) {
            rooms[room]->Take(std::move((*frames)[room]));
            rooms[room]->Play();
            if (phase.answer && now % BATTLE_DEFINE::FRAME_RATE == 0) rooms[room]->Answer(phase, now);
        }
        engine::DeferredFree::Rest();
        if (!TakeFrom(rooms, now)) return;
    }
}

RaidFight::Rooms RaidFight::Begin(const std::stop_token& stop) const {
    LoadBattleTables(content_);
    Rooms rooms;
    for (const S2C_RaidReadyFinish& room : ready_) {
        if (stop.stop_requested()) break;
        const RaidPhaseRoom* row = RaidConfigManager::Instance().GetPhaseRoom({.phase = room.phase,
                                                                               .difficulty = room.difficulty,
                                                                               .room_id = room.room_index,
                                                                               .level = room.level});
        const BattleConfigVO* level =
            RaidBattleConfigManager::Instance().GetBattleConfigVO(FieldOf(row, &RaidPhaseRoom::battle_level));
        if (!level) engine::Throw(engine::ErrorKind::KeyNotFound, "a room of the raid has no level");
        rooms.push_back(std::make_unique<RaidRoomFight>(room, LevelFilesOf(content_, *level)));
        rooms.back()->Play();
    }
    return rooms;
}

std::optional<RaidFight::Frames> RaidFight::NextFrames(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    has_work_.wait(lock, stop, [this] { return !frames_.empty() || is_left_; });
    if (stop.stop_requested() || frames_.empty()) return std::nullopt;
    Frames next = std::move(frames_.front());
    frames_.pop_front();
    return next;
}

bool RaidFight::TakeFrom(const Rooms& rooms, int32_t frame) {
    const std::scoped_lock lock(mutex_);
    for (size_t room = 0; room < rooms.size(); ++room) {
        RaidActions told = rooms[room]->TakeTold();
        std::ranges::move(told.own, std::back_inserter(told_[room]));
        std::ranges::move(told.for_all, std::back_inserter(told_all_));
    }
    fought_ = frame;
    for (size_t room = 0; room < rooms.size(); ++room) {
        if (!ended_[room] && rooms[room]->Result()) ended_[room] = {*rooms[room]->Result(), frame};
    }
    return !std::ranges::all_of(ended_, [](const auto& room) { return room.has_value(); });
}

}  // namespace game
