#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/field/field_view.h"
#include "ui/gve/level_lock_help_ui.h"

namespace game {

struct EndlessLevelInfo;

using EndlessLevelUnLockInfoUI = LevelUnLockInfoUI;

// The name of a level, below its pad on the map.
class EndlessDifficultyAttachment : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void SetData(const EndlessLevelInfo& level);

    Widget<SceneObject> locked;
    Widget<Text> levelName, wave_text;  // and how far the player has come there
};

// The levels of the abyss, one behind the other. A touch opens the lobby of a level.
class EndlessDifficultyUI : public BasicUIScreen {
  public:
    static constexpr std::string_view click_prefix = "click_lv_";

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // Opens the lobby of a level, or tells what that still needs.
    void OpenDifficulty(int32_t level);
    static bool IsOpen(int32_t level);
    // Called when the player comes back from a lobby.
    void ResetPosition();

    Widget<FieldView> field;
    engine::Template<EndlessDifficultyAttachment> attachment;
    Widget<Button> close_button;  // the state's
    Widget<EndlessLevelUnLockInfoUI> levelUnLockInfo;

  private:
    void ShowField();
    void ShowLevels();
    void OnChooseDifficulty(const std::string& name);

    std::vector<Widget<EndlessDifficultyAttachment>> attachments_;  // by pad
};

}  // namespace game
