#include "battle/local_server/raid_rooms.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/async_action_manager.h"
#include "base/game_event_manager.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/game_state_logic_instance.h"
#include "battle/local_server/raid_ready.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/ready_battle.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/robots/robot_players.h"
#include "config/constants/battle_define.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/error.h"
#include "engine/core/world.h"

namespace game {

namespace {

using Actions = std::vector<D2D_PlayerActionsVO>;

bool IsForAll(const D2D_PlayerActionsVO& action) {
    constexpr auto code = static_cast<int32_t>(FrameSyncActionType::sync_message);
    return !action.cmds.args.empty() && action.cmds.args[0] == code;
}
// What only concerns the room stays there.
void Divide(Actions from, Actions& own, Actions& for_all) {
    for (D2D_PlayerActionsVO& action : from) (IsForAll(action) ? for_all : own).push_back(std::move(action));
}

std::vector<int32_t> RobotsOf(const std::vector<int32_t>& sites) {
    std::vector<int32_t> robots;
    std::ranges::copy_if(sites, std::back_inserter(robots),
                         [](int32_t id) { return RaidRobotLevel(id) > 0; });
    return robots;
}

}  // namespace

// One of the other rooms. What its battle says to all rooms is sent here.
class RaidRooms::Room : INetManager {
  public:
    Room(const S2C_RaidReadyFinish& ready, int32_t battle_level, const RaidFiles& files)
        : robots_(RobotsOf(ready.sites)), room_index_(ready.room_index) {
        const engine::WorldScope scope(world_);
        const BattleStart start{.game_mode = GameMode::raid,
                                .battle_level = battle_level,
                                .season_heroes = ready.season_heroes,
                                .map = files.map};
        BeginBattle(start);
        BattleConfigManager::Instance().AddConfigData(*files.waves);
        ReadyRaidBattle(ready, ready.sites.empty() ? 0 : ready.sites[0]);
        BattleUserDBManager::Instance().game_speed = BattleUserDBManager::skipping_speed;
        logic_ = GameStateLogicInstance::Make(GameMode::raid);
        logic_->Enter();
        BattleSyncFrameManager::Instance().InitData(true, *this, ready.sites[0], logic_->Calls(start),
                                                    BattleSyncFrameManager::Runs::ByHand);
    }
    ~Room() override {
        const engine::WorldScope scope(world_);
        BattleSyncFrameManager::Instance().Stop();
    }
    Room(const Room&) = delete;
    Room& operator=(const Room&) = delete;

    void Take(D2D_SyncFrameAction frame) {
        const engine::WorldScope scope(world_);
        BattleSyncFrameManager::Instance().AddBattleFrame(std::move(frame));
    }
    void Play() {
        const engine::WorldScope scope(world_);
        Pass();
    }
    void Answer(const RaidPhase& phase, int32_t frame) {
        const engine::WorldScope scope(world_);
        RaidRobots robots(room_index_, frame, robots_);
        phase.answer(robots);
        std::ranges::move(robots.TakeActions(), std::back_inserter(told_));
    }
    Actions TakeTold() { return std::exchange(told_, {}); }
    uint64_t Digest() const {
        const engine::WorldScope scope(world_);
        return logic_->Digest();
    }

  private:
    static void Pass() {
        BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
        frames.ProgressFrame(0);
        frames.MainThreadSync();
        // Nobody watches, but what was handed over must not pile up.
        tolvi::AsyncActionManager::Instance().MainThreadUpdate();
        tolvi::GameEventManager::Instance().MainThreadUpdate();
    }

    void SendById(int32_t type, Payload data) override {
        if (type == C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION) told_.push_back(data.Get<C2S_SyncAction>().action);
    }
    void RegCallBack(int32_t, const Handler&) override {}
    void UnRegCallBack(int32_t, const Handler&) override {}

    const std::vector<int32_t> robots_;
    const int32_t room_index_;
    const std::shared_ptr<engine::World> world_ = std::make_shared<engine::World>();
    std::unique_ptr<GameStateLogicInstance> logic_;
    Actions told_;  // since the last frame
};

RaidRooms::RaidRooms(const PreparedBattle& battle)
    : phase_(FindRaidPhase(battle.raid.level, battle.raid.phase)) {
    const S2C_RaidReadyFinish own = RaidReadyOf(battle, 0);
    mates_ = RobotsOf(own.sites);
    for (int32_t index = 1; index < static_cast<int32_t>(own.room_states.size()); ++index) {
        const RaidPhaseRoom* row = RaidConfigManager::Instance().GetPhaseRoom(
            {.phase = own.phase, .difficulty = own.difficulty, .room_id = index, .level = own.level});
        const int32_t battle_level = FieldOf(row, &RaidPhaseRoom::battle_level);
        const auto files = battle.raid_files.find(battle_level);
        if (files == battle.raid_files.end())
            engine::Throw(engine::ErrorKind::KeyNotFound, "a room of the raid has no files");
        rooms_.push_back(std::make_unique<Room>(RaidReadyOf(battle, index), battle_level, files->second));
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
    Actions own, for_all;
    Divide(std::exchange(frame.actions, {}), own, for_all);
    Divide(std::exchange(answers_, {}), own, for_all);
    std::vector<Actions> of_rooms(rooms_.size());
    for (size_t i = 0; i < rooms_.size(); ++i) Divide(rooms_[i]->TakeTold(), of_rooms[i], for_all);

    const auto all_of = [&](Actions actions) {
        actions.insert(actions.end(), for_all.begin(), for_all.end());
        return actions;
    };
    for (size_t i = 0; i < rooms_.size(); ++i) {
        rooms_[i]->Take({.frame_index = frame.frame_index, .actions = all_of(std::move(of_rooms[i]))});
    }
    frame.actions = all_of(std::move(own));
}

}  // namespace game
