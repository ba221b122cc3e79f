#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// For which age the game is, and why.
class AgePopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The texts of the tables, where they have any.
    void Open();

    Widget<Text> title_text, content_text;
};

// Answers "SHOW_MEMORY_SIZEUI": this device cannot run the game, which ends when the player has read that.
class MemorySizeErrorUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OpenErrorUI();
    void Close();

    Widget<SceneObject> errorUI;
    Widget<Button> btn_close;
};

// Which versions run, in a corner of the screen. "SHOW_VERSION" shows and hides them. A window that dims the
// screen takes them away as long as it's there.
class VersionUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void UpdateVersion(bool show);

    Widget<SceneObject> client_gob, res_gob, ab_gob;
    Widget<Text> client_text, res_text, ab_text;
};

}  // namespace game
