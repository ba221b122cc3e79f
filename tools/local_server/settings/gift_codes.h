#pragma once

#include <string>
#include <vector>

#include "net/messages/shared.h"

namespace game {

struct GiftCode {
    std::string code;
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;

    static const tolvi::RecordType Type;
};

// content/gift_codes.json, which no client gets to see. The service remembers them:
//
//     asked.service.Remember<GiftCodes>()
struct GiftCodes {
    std::vector<GiftCode> codes;

    // None without such a file. Throws when it makes no sense.
    static GiftCodes Read(const std::string& content);
    // Null for a code that there isn't. Blanks around it don't count, and neither does its case.
    const GiftCode* Find(std::string_view typed) const;

    static const tolvi::RecordType Type;
};

}  // namespace game
