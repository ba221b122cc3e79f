#pragma once

#include <cstdint>

#include "net/messages/shared_records.h"
#include "tools/local_server/say.h"

namespace game {

// Reasons why the server refuses a request. Clients show the text "KEY_ERROR_" + number.
enum class Refused : int32_t {
    No = 0,  // the request isn't refused
};

namespace refused {

// Reasons that several families use. The others are in the refusals.h of their folders.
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
