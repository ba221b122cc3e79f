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
    : ready_(std::move(rooms)),
      content_(std::move(content)),
      phase_(FindRaidPhase(ready_[0].level, ready_[0].phase)),
      told_(ready_.size()),
      ended_(ready_.size()) {}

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

// The fight may be up to half a second behind the players: robots answer once a second, and must know their
// last answer.
bool RaidFight::IsReady() {
    constexpr size_t most_waiting = BATTLE_DEFINE::FRAME_RATE / 2;
    const std::scoped_lock lock(mutex_);
    return is_over_ || (has_begun_ && heard_.size() < most_waiting);
}

void RaidFight::Judge(std::vector<D2D_SyncFrameAction>& frames) {
    const std::scoped_lock lock(mutex_);
    Heard heard{.absence = absence_};
    heard.absence.lost.insert(heard.absence.lost.end(), left_behind_.begin(), left_behind_.end());
    if (phase_.confirms) {
        const auto is_claim = [](const D2D_PlayerActionsVO& action) { return IsForAllRooms(action.cmds); };
        std::ranges::copy_if(frames[0].actions, std::back_inserter(heard.claims), is_claim);
        for (D2D_SyncFrameAction& frame : frames) std::erase_if(frame.actions, is_claim);
    }
    for (size_t room = 0; room < frames.size(); ++room) {
        RaidActions::Actions& actions = frames[room].actions;
        std::ranges::move(std::exchange(told_[room], {}), std::back_inserter(actions));
        actions.insert(actions.end(), told_all_.begin(), told_all_.end());
    }
    told_all_.clear();
    if (is_over_) return;
    heard.frames = frames;
    heard_.push_back(std::move(heard));
    has_work_.notify_one();
}

void RaidFight::StandInFor(std::vector<int32_t> lost, std::vector<int32_t> asleep) {
    const std::scoped_lock lock(mutex_);
    absence_ = {.lost = std::move(lost), .asleep = std::move(asleep)};
}

// All rooms need what is done in each of them. Where there are robots, they do it.
bool RaidFight::KeepsPlaceOf(int32_t part, int32_t player) {
    if (!RaidRobotsOf(ready_.at(static_cast<size_t>(part)).sites).empty()) return false;
    const std::scoped_lock lock(mutex_);
    left_behind_.push_back(player);
    told_all_.push_back({.session_id = player,
                         .cmds = command::sync_message(static_cast<int32_t>(SyncMeaasgeType::Room_Deserted),
                                                       fought_, part, {})});
    return true;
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
    heard_.clear();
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
    while (std::optional<Heard> heard = Next(stop)) {
        const int32_t now = heard->frames.front().frame_index;
        const bool answers = now % BATTLE_DEFINE::FRAME_RATE == 0;
        std::erase_if(confirmed_, [&](const auto& claim) { return Has(heard->frames[0].actions, claim); });
        for (size_t room = 0; room < rooms.size(); ++room) {
            rooms[room]->Take(std::move(heard->frames[room]));
            rooms[room]->Play();
            if (answers) rooms[room]->Answer(phase_, now, heard->absence);
        }
        Confirm(rooms, heard->claims);
        engine::DeferredFree::Rest();
        if (!TakeFrom(rooms, now)) return;
    }
}

// One at a time of each player: what he has said before may make the next one wrong.
void RaidFight::Confirm(const Rooms& rooms, RaidActions::Actions claims) {
    constexpr size_t room = 3;
    for (D2D_PlayerActionsVO& claim : claims) {
        const auto own = static_cast<size_t>(claim.cmds.args[room]);  // as Allows has seen to
        const auto waiting =
            std::ranges::count(confirmed_, claim.session_id, &D2D_PlayerActionsVO::session_id);
        if (waiting > 0 || !rooms.at(own)->Confirms(phase_, claim)) continue;
        confirmed_.push_back(claim);
        const std::scoped_lock lock(mutex_);
        told_all_.push_back(std::move(claim));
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

std::optional<RaidFight::Heard> RaidFight::Next(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    has_work_.wait(lock, stop, [this] { return !heard_.empty() || is_left_; });
    if (stop.stop_requested() || heard_.empty()) return std::nullopt;
    Heard next = std::move(heard_.front());
    heard_.pop_front();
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
