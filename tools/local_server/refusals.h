#pragma once

#include <cstdint>

#include "net/messages/shared.h"
#include "tools/local_server/say.h"

namespace game {

// Why the server does not do what the player has asked for. The game knows a text for each:
// "KEY_ERROR_1901"...
enum class Refused : int32_t {
    No = 0,  // he does
};

namespace refused {

// What several families say; others stand in the refusals.h of their folders.
constexpr Refused HasNoGuild{1004};
constexpr Refused TooDear{1901};
constexpr Refused NoSuchItem{1905};
constexpr Refused NoSuchLevel{1906};
constexpr Refused NoSuchRoom{1907};
constexpr Refused BadName{1982};
constexpr Refused NoSuchPlayer{2071};
constexpr Refused TextTooLong{2280};
constexpr Refused PassIsOpen{2293};  // paid for already
constexpr Refused NotForSale{2300};

}  // namespace refused

inline Said Refuse(Reply<S2C_Lobby_Error> reply, Refused why) {
    return Say(reply, {.error_code = static_cast<int32_t>(why)});
}

}  // namespace game
