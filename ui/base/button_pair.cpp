#include "ui/base/button_pair.h"

namespace game {

using engine::Area;
using engine::Button;
using engine::Widget;

ButtonPair::ButtonPair(const Widget<Button>& first, const Widget<Button>& second) : buttons_{first, second} {
    for (size_t i = 0; i < buttons_.size(); ++i) {
        if (buttons_[i]) places_[i] = Area::Of(buttons_[i]->Object())->Layout();
    }
}

void ButtonPair::PutFirst(const Widget<Button>& wanted) {
    for (const Widget<Button>& button : buttons_) {
        if (!button) continue;
        const bool is_first = button == wanted;
        button->SetStyle(is_first ? Button::Style::Main : Button::Style::Plain);
        Area::Of(button->Object())->SetLayout(places_[is_first ? 0 : 1]);
    }
}

void ButtonPair::PutFirst(const Widget<Button>& wanted, const std::string& icon) {
    PutFirst(wanted);
    for (const Widget<Button>& button : buttons_) button->SetIcon(button == wanted ? icon : "");
}

}  // namespace game
