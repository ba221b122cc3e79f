#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "base/published.h"
#include "battle/loop/state_digest.h"
#include "battle/raid/raid_records.h"

namespace game {

// The clones of all rooms, as each room knows them from the others. Their health only falls.
class CloneBoard {
  public:
    void Add(const P3EnemyVO& clone);
    // Of a clone that isn't known nothing is kept.
    void Lower(int32_t room_index, int32_t smid, const engine::BigInt& hp);
    void LowerShield(int32_t room_index, int32_t smid, const engine::BigInt& shield);
    void Clear();

    // Whether anything has changed since the last call: screens hear of it once a frame.
    bool TakeChange() { return std::exchange(has_changed_, false); }
    bool AnyLives() const;
    const P3EnemyVO* Find(int32_t room_index, int32_t smid) const;  // null without it, until the next change
    // From any thread, by room and then by unit.
    std::vector<P3EnemyVO> All() const;

    void AddTo(StateDigest& digest) const;

  private:
    using Key = std::pair<int32_t, int32_t>;  // room, unit: the same id may be there in several rooms

    void LowerField(const Key& key, engine::BigInt P3EnemyVO::*field, const engine::BigInt& value);

    tolvi::Published<std::map<Key, P3EnemyVO>> clones_;
    bool has_changed_ = false;
};

}  // namespace game
