#pragma once

#include <array>
#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The lives that a dragon has left. A lost one breaks before it disappears.
class HeartRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetTotal(int32_t total);
    // Sets how many are left; a number above that of the shown ones changes nothing.
    void Lower(int32_t count);
    int32_t Count() const { return count_; }

    std::array<Widget<Picture>, 6> hearts;

  private:
    void Draw();

    int32_t count_ = 0;
    uint32_t blow_ = 0;
};

}  // namespace game
