#pragma once

#include <string>
#include <vector>

#include "net/messages/shared_records.h"

namespace game {

struct GiftCode {
    std::string code;
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;

    static const tolvi::RecordType Type;
};

// The codes of content/gift_codes.json, which clients never get. The service keeps them:
//
//     asked.service.Remember<GiftCodes>()
struct GiftCodes {
    std::vector<GiftCode> codes;

    // Reads the file's content. Without it there are no codes. Throws if it's invalid.
    static GiftCodes Read(const std::string& content);
    // Null for an unknown code. Blanks around it and upper or lower case don't matter.
    const GiftCode* Find(std::string_view typed) const;

    static const tolvi::RecordType Type;
};

}  // namespace game
