#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Stands in front of everything while the game connection is being made again. When it's back, this closes
// by itself and raises "RECONNECT_SUCCESS"; when nobody wants it any more, it only closes.
class ReconnectUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void OpenTip(int32_t attempt, int32_t limit);
    void Close();

    Widget<Text> tip_text;
};

// The same before the hall, where players may turn to another account meanwhile: it covers nothing, and the
// start screen itself offers a new start.
class StartReconnectUI : public ReconnectUI {
  public:
    void OnShow() override;
};

}  // namespace game
