#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused HasGuild{1001};
constexpr Refused GuildNameTaken{1002};
constexpr Refused TooDearForGuild{1003};
constexpr Refused NoSuchGuild{1005};
constexpr Refused LeftGuildLately{1008};  // with the ms that he has to wait
constexpr Refused LeadersStay{1009};
constexpr Refused NoRightInGuild{1010};
constexpr Refused MemberIsGone{1013};
constexpr Refused GuildIsClosed{1015};
constexpr Refused GuildIsFull{1016};
constexpr Refused ExpelsHimself{1017};
constexpr Refused NoSuchRedPacket{2106};
constexpr Refused BadGuildRules{2320};
constexpr Refused GuildWantsMore{2321};  // higher levels
constexpr Refused GuildIsLargest{2322};
constexpr Refused NotSoldYet{2323};
constexpr Refused EnoughOfGoods{2324};
constexpr Refused NoSuchRedPackage{2370};
constexpr Refused TooFewForRedPacket{2371};  // members
constexpr Refused BadShares{2372};
constexpr Refused BadRecipients{2373};
constexpr Refused NotForHim{2374};
constexpr Refused NotOpenedYet{2375};
constexpr Refused NotNobleForGuild{9618};

}  // namespace game::refused
