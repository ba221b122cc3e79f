#include "ui/base/player_name.h"

#include <string_view>

#include "app/text/quality_colors.h"
#include "base/string_data.h"
#include "config/managers/lobby/playwith_config_manager.h"

namespace game {

namespace {

// Each character in the next colour.
std::string Rainbow(std::string_view name) {
    static constexpr std::string_view colors[] = {"ff7b72", "ffb454", "ffe066", "7ee787", "79c0ff", "d2a8ff"};
    std::string rainbow;
    size_t next = 0;
    while (!name.empty()) {
        size_t end = 1;
        while (end < name.size() && (static_cast<uint8_t>(name[end]) & 0xc0) == 0x80) ++end;
        rainbow += QualityColors::GetColorStr(colors[next++ % std::size(colors)], name.substr(0, end));
        name.remove_prefix(end);
    }
    return rainbow;
}

}  // namespace

std::string PlayerNameText(const std::string& name, int32_t color_ornament) {
    const std::string plain = QualityColors::ClearColor(tolvi::StringData::Instance().GetString(name));
    const PlayWithOrnament* ornament =
        color_ornament == 0 ? nullptr : PlaywithConfigManager::Instance().GetPlayWithOrnament(color_ornament);
    if (!ornament) return plain;
    const bool is_rainbow = ornament->color_number == "-1";
    return is_rainbow ? Rainbow(plain) : QualityColors::GetColorStr(ornament->color_number, plain);
}

void ShowPlayerName(const Widget<Text>& text, const std::string& name, int32_t color_ornament) {
    text->SetValue(PlayerNameText(name, color_ornament));
}

}  // namespace game
