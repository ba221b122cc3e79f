#pragma once

#include <memory>

namespace game {

struct BattleMap;
struct BattleSpawnsConfigVO;

// What a room of a raid is fought with.
struct RaidFiles {
    std::shared_ptr<const BattleSpawnsConfigVO> waves;
    std::shared_ptr<const BattleMap> map;
};

}  // namespace game
