#pragma once

#include <array>

#include "engine/templates/view.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// How long the game server takes to answer.
class PingUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void ShowPing();

    std::array<Widget<Picture>, 3> signal;  // the best first
    Widget<Text> text;

  private:
    bool connected_ = false;
};

}  // namespace game
