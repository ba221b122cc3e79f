#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused WrongPhoneCode{2281};
constexpr Refused PhoneIsTaken{2282};  // by another account
constexpr Refused NoPhoneYet{2283};
constexpr Refused NameIsTaken{2284};
constexpr Refused NoSuchCode{2285};
constexpr Refused CodeIsUsed{2286};
constexpr Refused CodeTooSoon{2287};  // for a telephone

}  // namespace game::refused
