#pragma once

#include <cstdint>

#include "base/concurrent_list.h"
#include "base/singleton.h"

namespace game {

// Players without a connection, as the server tells of them. They may come back. From any thread.
class LostPlayers : public tolvi::WorldSingleton<LostPlayers> {
  public:
    void Set(int32_t session_id, bool is_lost) {
        lost_.Remove(session_id);
        if (is_lost) lost_.Add(session_id);
    }
    bool Has(int32_t session_id) const { return lost_.Contains(session_id); }
    void Clear() { lost_.Clear(); }

  private:
    tolvi::ConcurrentList<int32_t> lost_;
};

}  // namespace game
