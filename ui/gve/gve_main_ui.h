#pragma once

#include <cstdint>

#include "ui/gve/difficulty_select_ui.h"
#include "ui/gve/level_lock_help_ui.h"

namespace game {

// The lobby for battles side by side: the player chooses a level, and opens a room for it or joins another
// one. It also tells what opens further levels.
class GveMainUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<DifficultySelectUI> difficultySelectUI;
    Widget<LevelLockHelpUI> levelLockHelpUI;
    Widget<LevelUnLockInfoUI> levelUnLockInfoUI;

  private:
    void SetUnLockInfo(int32_t level, bool is_show);
};

}  // namespace game
