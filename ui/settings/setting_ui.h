#pragma once

#include <array>

#include "ui/settings/option_row.h"

namespace game {

// What the player can change in the hall.
class SettingUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    std::array<Widget<OptionRow>, 4> options;
};

}  // namespace game
