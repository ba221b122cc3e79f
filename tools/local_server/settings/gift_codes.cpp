#include "tools/local_server/settings/gift_codes.h"

#include <algorithm>
#include <cstddef>

#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

RECORD(GiftCode, code, resources, items);
RECORD(GiftCodes, codes);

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
