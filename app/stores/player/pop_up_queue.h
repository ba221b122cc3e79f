#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/account_records.h"
#include "net/messages/gve_records.h"

namespace game {

enum class AnyUpPop_Type : int32_t {
    NULL_ = -1,
    LEVELUP = 0,
    PVP_LEVELUP = 1,
    HALL_OPEN = 2,
    ENDLESS_OPEN = 3,
    GVE_RANK_UP = 4,
};

struct AnyUpPopData {
    AnyUpPop_Type pop_type = AnyUpPop_Type::NULL_;
    int32_t pop_value = 0;               // the new PVP rank, the chapter, the level, or how many ranks rose
    S2C_UserLevelInfo levelupData;       // of LEVELUP
    S2C_GVERankUpListInfo getGveRankUp;  // of GVE_RANK_UP
};

struct PopUpQueueData {
    std::vector<AnyUpPopData> anyUp_PopList;
};

// What the player should hear of in the hall, one after the other.
class PopUpQueue : public PopUpQueueData {
  public:
    // The first one of each type stays, and lower types come first.
    void AddAnyPop(AnyUpPopData pop_up);
};

}  // namespace game
