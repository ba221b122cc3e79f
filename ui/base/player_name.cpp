#include "ui/base/player_name.h"

#include <string_view>
#include <utility>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/scene/runtime.h"

namespace game {

namespace {

constexpr std::string_view colors[] = {"ff7b72", "ffb454", "ffe066", "7ee787", "79c0ff", "d2a8ff"};

// Gives each character the next colour.
std::string Rainbow(std::string_view name, size_t next = 0) {
    std::string rainbow;
    while (!name.empty()) {
        size_t end = 1;
        while (end < name.size() && (static_cast<uint8_t>(name[end]) & 0xc0) == 0x80) ++end;
        rainbow += QualityColors::GetColorStr(colors[next++ % std::size(colors)], name.substr(0, end));
        name.remove_prefix(end);
    }
    return rainbow;
}

std::string Plain(const std::string& name) {
    const std::string typed = TextOf(name);
    std::string plain = QualityColors::ClearColor(typed);
    return plain.empty() ? typed : plain;  // nobody is without a name
}

const PlayWithOrnament* FindOrnament(int32_t ornament) {
    return ornament == 0 ? nullptr : PlaywithConfigManager::Instance().GetPlayWithOrnament(ornament);
}
bool IsRainbow(const PlayWithOrnament* ornament) {
    return ornament && ornament->color_number == "-1";
}

}  // namespace

std::string PlayerNameText(const std::string& name, int32_t color_ornament) {
    const PlayWithOrnament* ornament = FindOrnament(color_ornament);
    if (!ornament) return Plain(name);
    return IsRainbow(ornament) ? Rainbow(Plain(name))
                               : QualityColors::GetColorStr(ornament->color_number, Plain(name));
}

void ShowPlayerName(const Widget<Text>& text, const std::string& name, int32_t color_ornament) {
    if (IsRainbow(FindOrnament(color_ornament))) return RainbowScrollText::On(text)->Show(Plain(name));
    text->SetValue(PlayerNameText(name, color_ornament));
}

void RainbowScrollText::Show(const std::string& name) {
    if (!Attached()) return;
    name_ = name;
    shown_.clear();
    if (auto* text = Object().Get<Text>()) text->SetValue(shown_);
    OnStep();
}

void RainbowScrollText::OnStep() {
    constexpr double steps = 4;  // a second
    auto* text = Object().Get<Text>();
    if (name_.empty() || !text) return;
    if (text->Value() != shown_) return name_.clear();
    const double now = engine::Runtime::Current().Clock().total;
    // The colours run to the right.
    const size_t step = static_cast<size_t>(now * steps) % std::size(colors);
    if (std::exchange(step_, step) == step && !shown_.empty()) return;
    shown_ = Rainbow(name_, std::size(colors) - step);
    text->SetValue(shown_);
}

}  // namespace game
