#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The age rating of the game, and its reasons.
class AgePopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens with the texts of the tables, if they have any.
    void Open();

    Widget<Text> title_text, content_text;
};

// Opens at "SHOW_MEMORY_SIZEUI": the device has too little memory, and the game ends when the player has
// confirmed that.
class MemorySizeErrorUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OpenErrorUI();
    void Close();

    Widget<SceneObject> errorUI;
    Widget<Button> btn_close;
};

// The versions of client and data, in a corner of the screen. "SHOW_VERSION" shows and hides them. They are
// hidden while a window dims the screen.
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
