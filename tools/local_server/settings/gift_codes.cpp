#include "tools/local_server/settings/gift_codes.h"

#include <algorithm>
#include <cstddef>

#include "base/serialization/record_fields.h"
#include "base/storage/json_manager.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

const tolvi::RecordType GiftCode::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"code", offsetof(GiftCode, code), tolvi::value_type<std::string>},
        {"resources", offsetof(GiftCode, resources), tolvi::value_type<std::vector<S2C_UserResourcesVO>>},
        {"items", offsetof(GiftCode, items), tolvi::value_type<std::vector<S2C_ItemReward>>},
    };
    return tolvi::MakeRecordType<GiftCode>("GiftCode", fields);
}();
const tolvi::RecordType GiftCodes::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"codes", offsetof(GiftCodes, codes), tolvi::value_type<std::vector<GiftCode>>},
    };
    return tolvi::MakeRecordType<GiftCodes>("GiftCodes", fields);
}();

GiftCodes GiftCodes::Read(const std::string& content) {
    const auto text = engine::ReadTextFile(engine::Concat(content, "/gift_codes.json"));
    return text ? tolvi::JsonManager::StringToVO<GiftCodes>(*text).value_or(GiftCodes()) : GiftCodes();
}

const GiftCode* GiftCodes::Find(std::string_view typed) const {
    const size_t first = typed.find_first_not_of(' ');
    if (first == std::string_view::npos) return nullptr;
    typed = typed.substr(first, typed.find_last_not_of(' ') + 1 - first);
    const auto same = [](unsigned char a, unsigned char b) { return std::toupper(a) == std::toupper(b); };
    const auto code = std::ranges::find_if(
        codes, [&](const GiftCode& one) { return std::ranges::equal(one.code, typed, same); });
    return code == codes.end() ? nullptr : &*code;
}

}  // namespace game
