#pragma once

#include <cstdint>

#include "base/singleton.h"

namespace game {

// Which triggers of all players belong to whom: when a unit, an item or another source leaves the battle, all
// that it has brought ends.
class TriggerGameManager : public tolvi::WorldSingleton<TriggerGameManager> {
  public:
    // Players and their triggers are there already, and stay.
    void Init();
    void FrameUpdate();
    void Clear();

    void AddSourceDB(int32_t point_id);
    void RemoveSourceDB(int32_t point_id);
    void RemoveEdge(int32_t edge_id);
};

}  // namespace game
