#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoSuchDuel{2130};
constexpr Refused RunIsOver{2131};  // of duels in teams
constexpr Refused NothingWonYet{2132};
constexpr Refused PartnerHasEndedRun{2133};

}  // namespace game::refused
