#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused RoomIsFull{1908};
constexpr Refused RoomIsFighting{1909};
constexpr Refused NobodyWaits{1910};
constexpr Refused TooManyInvitations{1929};  // at once
constexpr Refused TooManyBattles{1930};      // the same
constexpr Refused PutOutOfRoom{1931};        // until he is invited
constexpr Refused LeadsNoRoom{1932};         // he only keeps others company
constexpr Refused TooManyVoicePasses{1933};  // at once
constexpr Refused WrongPassword{9765};       // clients ask for another one

}  // namespace game::refused
