#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "engine/core/pool.h"
#include "engine/math/fixed_vector.h"

namespace game {

// The unit that a body belongs to, and what the body is for.
struct CustomUserData {
    enum Type : int32_t {
        TYPE_HERO_ATTACK_RANG = 0,
        TYPE_HERO_SKILL_RANG = 1,
        TYPE_ENEMY_GROUP = 2,
        TYPE_SKILL_MANAGER = 3,
        TYPE_BUFF_MANAGER = 4,
        TYPE_PET = 5,
    };
    int32_t smid = 0;
    Type type = TYPE_ENEMY_GROUP;
    bool is_blue_team = true;
};

// Which enemies are in which areas. Enemies move; areas stay where they were made. Those of the two sides
// never meet.
//
// A new area takes part from the next tick on, and its first contacts are told in the one after that: by
// events named after the kind and the id of the area ("ON_COLLISION_SKILL17", "ON_SEPARATION_SKILL17"), with
// the enemy's id, at the start of a tick.
class MutltPhyicsManager : public tolvi::WorldSingleton<MutltPhyicsManager> {
  public:
    MutltPhyicsManager();
    ~MutltPhyicsManager();

    void Init();
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // Positions and directions are those on the ground. An enemy is a circle that moves.
    void CreatorCircleBody(engine::Fixed radius, engine::FixedVec2 position, const CustomUserData& user_data,
                           bool is_can_move);
    // A triangle in place of the sector, which opens by so many degrees.
    void CreatorSectorBody(engine::Fixed radius, engine::Fixed angle, engine::FixedVec2 position,
                           engine::FixedVec2 direction, const CustomUserData& user_data);
    // The width lies along the direction.
    void CreatorRectBody(engine::Fixed width, engine::Fixed height, engine::FixedVec2 position,
                         engine::FixedVec2 direction, const CustomUserData& user_data);
    // An enemy leaves all areas. An area goes without a word; those inside are still inside when it comes
    // back.
    void RemoveBody(int32_t smid, bool is_blue_team);

    // Moves an enemy and finds out which areas it has entered or left. Nothing for an unknown one.
    void MoveAndCheck(int32_t smid, bool is_blue_team, engine::FixedVec2 position);
    bool HasBody(int32_t smid) const;

  private:
    struct SendPhycisMessageVO {
        bool is_collision;
        CustomUserData::Type type;
        int32_t area;
        int32_t enemy;
    };
    struct Area;
    struct MutlBody;
    class Side;
    struct ProxyCommond;

    Side& SideOf(bool is_blue_team) { return *sides_[is_blue_team]; }
    void Add(std::unique_ptr<Area> area, std::unique_ptr<MutlBody> mover, const CustomUserData& user_data);
    void Raise(const SendPhycisMessageVO& message) const;

    bool is_init_ = false;
    std::array<std::unique_ptr<Side>, 2> sides_;
    engine::PoolVector<ProxyCommond> changes_;  // since the last tick, in order
    std::vector<SendPhycisMessageVO> messages_;
    std::vector<SendPhycisMessageVO> told_;  // empty between ticks; keeps its memory
};

}  // namespace game
