#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoFightNow{2380};
constexpr Refused NoSuchTeam{2381};
constexpr Refused TeamIsBusy{2382};
constexpr Refused NoWayThere{2383};
constexpr Refused CityIsFull{2384};
constexpr Refused DearerThanSeen{2385};
constexpr Refused TooManyOrders{2386};  // at once

}  // namespace game::refused
