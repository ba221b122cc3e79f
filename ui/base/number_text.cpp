#include "ui/base/number_text.h"

#include "app/text/number_texts.h"
#include "engine/ui/area.h"

namespace game {

void ShowNumber(const engine::Widget<engine::Text>& text, int64_t value) {
    ShowNumber(text, NumberTexts::GetFullValue(value), NumberTexts::GetSimpleValue(value));
}

void ShowNumber(const engine::Widget<engine::Text>& text, const std::string& exact,
                const std::string& rounded) {
    text->SetValue(exact);
    if (!text) return;
    const auto* area = engine::Area::Of(text->Object());
    const bool grows = area && area->Fits();  // it takes the room that the text needs
    if (!grows && text->FittingBytes() < exact.size()) text->SetValue(rounded);
}

}  // namespace game
