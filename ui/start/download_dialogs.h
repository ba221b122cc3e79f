#pragma once

#include <string>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Asks before a large download. Declining it ends the game.
class DownloadPromptUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::string& size, const Callback<void()>& ok);

    Widget<Text> txt_content;
    Widget<Button> btn_cancel, btn_ok;

  private:
    void OnOk();
    void OnCancel();

    Callback<void()> ok_callback_;
};

// Opens at "DOWNLOAD_ERROR_TIP". Its button raises "CHECK_ERROR_TIP_RETRY".
class DownloadErrorUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OpenErrorUI(const std::string& title, const std::string& content);

    Widget<SceneObject> error_gob;
    Widget<Text> title_text, content_text;
    Widget<Button> btn_confirm;

  private:
    void ConfirmBtnClick();
};

}  // namespace game
