#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <memory>

#include "battle/loop/battle_events.h"
#include "battle/loop/state_digest.h"

namespace game {

struct ChanllengeVO;
struct EnemyVO;

// An enemy that comes through a door of its owner.
struct EnemyRelease {
    const EnemyVO& enemy;
    int32_t owner_session_id;
    int32_t door_index = 0;
    int32_t wave_group_count = 0;
    int32_t index = 0;  // chooses among the paths behind the door
    int32_t challenge_level = 0;
};

// Groups of enemies that players have bought, to fight them for what they are worth.
class ChallengeGroups {
  public:
    using Release = std::function<void(const EnemyRelease&)>;

    // Super enemies come with a buff, among those who leave equipment.
    void Start(Release release, bool has_super_enemies, int32_t highest_level = 151);
    // From now on purchases bring their groups by themselves.
    void HearPurchases();
    void MakeSPEnemyGroup(SpecialEnemyEventVO bought);
    // Challenges that are bought from now on come in this frame, not as soon as they can.
    void ComeIn(int32_t frame) { first_frame_ = frame; }
    // How many enemies such a group has for this player.
    static int32_t CountOf(int32_t type, int32_t session_id);
    void FrameUpdate();
    void DropGroups() { groups_.clear(); }
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    struct SpecialEnemyMaker {
        int32_t session_id;
        int32_t level;             // of the enemies
        int32_t make_enemy_frame;  // the next one comes then
        const ChanllengeVO* challenge;
        int32_t enemy_extra_count;
        int32_t wave_enemy_index = 0;  // how many have come

        bool no_more_enemys() const;
    };

    using Group = std::shared_ptr<SpecialEnemyMaker>;

    // Whether such an enemy follows this one.
    bool MakeSuperEnemy(const Group& group, const EnemyVO& enemy) const;

    Release release_;  // null before the start
    bool has_super_enemies_ = false;
    int32_t highest_level_ = 0;
    int32_t first_frame_ = -1;  // -1: soon
    std::list<Group> groups_;
};

}  // namespace game
