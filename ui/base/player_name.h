#pragma once

#include <cstddef>
#include <string>

#include "ui/base/add_on.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A player's name as others read it: without the colours that he may have typed into it, and in the colour
// that he wears. That colour is the id of an ornament; 0, and one that this client doesn't know, leave the
// name as it is.
std::string PlayerNameText(const std::string& name, int32_t color_ornament);
void ShowPlayerName(const Widget<Text>& text, const std::string& name, int32_t color_ornament = 0);

// Lets the colours of the rainbow run through a name, until its text shows something else.
class RainbowScrollText final : public AddOn<RainbowScrollText> {
  public:
    void Show(const std::string& name);
    void OnStep() override;

  private:
    std::string name_, shown_;
    size_t step_ = 0;
};

}  // namespace game
