#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "battle/raid/raid_robots.h"
#include "battle/raid/room_files.h"
#include "engine/core/world.h"
#include "net/i_net_manager.h"
#include "net/messages/battle_records.h"
#include "net/messages/raid_records.h"

namespace game {

class GameStateLogicInstance;
struct RaidPhase;

// What rooms tell each other. All else stays in the room.
bool IsForAllRooms(const D2D_CommondVO& command);

// What is done in a raid: in this room alone, and what all rooms hear.
struct RaidActions {
    using Actions = std::vector<D2D_PlayerActionsVO>;

    void Add(Actions actions);

    Actions own, for_all;
};

// Players of a raid who do nothing: they have lost their connection, or have long given no command.
struct RaidAbsence {
    std::vector<int32_t> lost, asleep;
};

// One room of a raid, fought without a picture in a world of its own. What it has to say is taken from it,
// and reaches it again with a frame of all rooms.
class RaidRoomFight : INetManager {
  public:
    RaidRoomFight(const S2C_RaidReadyFinish& ready, const RaidFiles& files);
    ~RaidRoomFight() override;
    RaidRoomFight(const RaidRoomFight&) = delete;
    RaidRoomFight& operator=(const RaidRoomFight&) = delete;

    void Take(D2D_SyncFrameAction frame);
    // The frames that it has taken. The first call only begins the battle.
    void Play();
    // Its robots do what the phase wants of them (raid_robots.h), also for those of these players who fight
    // here. Called once a second.
    void Answer(const RaidPhase& phase, int32_t frame, const RaidAbsence& absence = {});
    // Whether a player of this room can say so to all (RaidPhase::confirms).
    bool Confirms(const RaidPhase& phase, const D2D_PlayerActionsVO& told) const;
    RaidActions TakeTold();  // since the last call

    // Nothing while the raid goes on.
    const std::optional<C2S_RaidBattleResult>& Result() const { return result_; }
    uint64_t Digest() const;
    // To look into it, or to play there (engine::WorldScope).
    const std::shared_ptr<engine::World>& World() const { return world_; }

  private:
    void SendById(int32_t type, Payload data) override;
    void RegCallBack(int32_t, const Handler&) override {}
    void UnRegCallBack(int32_t, const Handler&) override {}
    void End(const C2S_RaidBattleResult& result) { result_ = result; }

    const std::vector<int32_t> robots_;
    const int32_t room_index_;
    RaidSleepers sleepers_;
    const std::shared_ptr<engine::World> world_ = std::make_shared<engine::World>();
    std::unique_ptr<GameStateLogicInstance> logic_;
    std::optional<C2S_RaidBattleResult> result_;
    RaidActions told_;
};

// Those who sit on these seats.
std::vector<int32_t> RaidRobotsOf(const std::vector<int32_t>& sites);

}  // namespace game
