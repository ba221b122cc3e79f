#include "battle/local_server/raid_rooms.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "battle/local_server/raid_ready.h"
#include "battle/local_server/raid_room_fight.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "config/constants/battle_define.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/error.h"

namespace game {

RaidRooms::RaidRooms(const PreparedBattle& battle)
    : phase_(FindRaidPhase(battle.raid.level, battle.raid.phase)) {
    const S2C_RaidReadyFinish own = RaidReadyOf(battle, 0);
    mates_ = RaidRobotsOf(own.sites);
    for (int32_t index = 1; index < static_cast<int32_t>(own.room_states.size()); ++index) {
        const RaidPhaseRoom* row = RaidConfigManager::Instance().GetPhaseRoom(
            {.phase = own.phase, .difficulty = own.difficulty, .room_id = index, .level = own.level});
        const int32_t battle_level = FieldOf(row, &RaidPhaseRoom::battle_level);
        const auto files = battle.raid_files.find(battle_level);
        if (files == battle.raid_files.end())
            engine::Throw(engine::ErrorKind::KeyNotFound, "a room of the raid has no files");
        rooms_.push_back(std::make_unique<RaidRoomFight>(RaidReadyOf(battle, index), files->second));
    }
}

RaidRooms::~RaidRooms() = default;

int32_t RaidRooms::RoomCount() const {
    return static_cast<int32_t>(rooms_.size()) + 1;
}

uint64_t RaidRooms::Digest(int32_t room_index) const {
    return rooms_.at(static_cast<size_t>(room_index - 1))->Digest();
}

void RaidRooms::Play() {
    for (const auto& room : rooms_) room->Play();
}

void RaidRooms::Answer(int32_t frame) {
    if (!phase_.answer || frame % BATTLE_DEFINE::FRAME_RATE != 0) return;
    RaidRobots mates(0, frame, mates_);
    phase_.answer(mates);
    answers_ = mates.TakeActions();
    for (const auto& room : rooms_) room->Answer(phase_, frame);
}

void RaidRooms::Exchange(D2D_SyncFrameAction& frame) {
    Answer(frame.frame_index);
    RaidActions all;
    all.Add(std::exchange(frame.actions, {}));
    all.Add(std::exchange(answers_, {}));
    std::vector<RaidActions::Actions> own;
    for (const auto& room : rooms_) {
        RaidActions told = room->TakeTold();
        own.push_back(std::move(told.own));
        std::ranges::move(told.for_all, std::back_inserter(all.for_all));
    }
    const auto with_all = [&](RaidActions::Actions actions) {
        actions.insert(actions.end(), all.for_all.begin(), all.for_all.end());
        return actions;
    };
    for (size_t i = 0; i < rooms_.size(); ++i)
        rooms_[i]->Take({.frame_index = frame.frame_index, .actions = with_all(std::move(own[i]))});
    frame.actions = with_all(std::move(all.own));
}

}  // namespace game
