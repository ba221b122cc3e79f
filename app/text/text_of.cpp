#include "app/text/text_of.h"

#include "base/string_data.h"

namespace game {

std::string TextOf(std::string_view key, const std::vector<std::string>& values) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    return values.empty() ? texts.GetString(key) : texts.GetString(key, values);
}

}  // namespace game
