#pragma once

#include <array>
#include <cstdint>
#include <utility>

#include "engine/core/signal.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A button for one level of equipment.
class LevelChip final : public engine::Control {
  public:
    engine::Signal<int32_t> changed;  // pressed: its level

    void SetLevel(int32_t level) { level_ = level; }
    void SetChosen(bool is_chosen) {
        if (std::exchange(is_chosen_, is_chosen) != is_chosen) Repaint();
    }

  protected:
    void OnClick() override { changed.Raise(level_); }
    void Paint(const engine::Sheet& sheet) override;

  private:
    int32_t level_ = 0;
    bool is_chosen_ = false;
};

// Leaves only the chosen level of equipment in a list; pressed again, it shows all.
class LevelFilter : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    int32_t level() const { return level_; }  // from 1; 0 for all
    void SetLevel(int32_t level);
    bool Shows(int32_t level) const { return level_ == 0 || level_ == level; }

    engine::Signal<> changed;

    std::array<Widget<LevelChip>, 6> level_chips;

  private:
    void Press(int32_t level) { SetLevel(level == level_ ? 0 : level); }

    int32_t level_ = 0;
};

}  // namespace game
