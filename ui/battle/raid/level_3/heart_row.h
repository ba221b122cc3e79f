#pragma once

#include <array>
#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// How many lives a dragon has left. Those that it loses break before they go.
class HeartRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetTotal(int32_t total);
    // More than are shown change nothing.
    void Lower(int32_t count);
    int32_t Count() const { return count_; }

    std::array<Widget<Picture>, 6> hearts;

  private:
    void Draw();

    int32_t count_ = 0;
    uint32_t blow_ = 0;
};

}  // namespace game
