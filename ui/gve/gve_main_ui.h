#pragma once

#include <cstdint>

#include "ui/gve/difficulty_select_ui.h"
#include "ui/gve/level_lock_help_ui.h"

namespace game {

// Where players who fight side by side choose a level, and open a room for it or find another one's. Around
// that it tells what opens the levels.
class GveMainUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<DifficultySelectUI> difficultySelectUI;
    Widget<Button> levelhelpbutton;
    Widget<LevelLockHelpUI> levelLockHelpUI;
    Widget<LevelUnLockInfoUI> levelUnLockInfoUI;

  private:
    void SetUnLockInfo(int32_t level, bool is_show);
};

}  // namespace game
