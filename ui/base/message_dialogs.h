#pragma once

#include <string>

#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A text with a title, and something that may follow when the player has read it.
class MessageDialog : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    using Action = Callback<void()>;

    void OnShow() override;

    // Hides it; then the action runs, once. It may open the dialog again.
    void Close();
    // Closes the dialog, as what it offers has come about by itself. Does nothing when it speaks of something
    // else by now.
    void Withdraw(const Action& action);

    Widget<Text> desc_text, title_text;

  protected:
    virtual const Widget<Button>& CloseButton() const = 0;
    // "empty" leaves the text as it is. A message takes the place of the one before, with its action.
    void ShowMessage(const std::string& tip, const std::string& title, const Action& action);

  private:
    Action action_;
};

// Tells what went wrong, in the hall and in battles.
class ErrorUI : public MessageDialog {
  public:
    void ListFields(engine::FieldList& list) override;

    void OpenError(const std::string& tip = "empty", const std::string& title = "empty",
                   const Action& action = {});
    void UpdateTip(const std::string& tip);

    Widget<Button> close_button;

  protected:
    const Widget<Button>& CloseButton() const override { return close_button; }
};

// Tells what went wrong before the player has come into the hall.
class LoginErrorUI : public MessageDialog {
  public:
    void ListFields(engine::FieldList& list) override;

    void OpenError(const std::string& tip, const std::string& title, const Action& action = {}) {
        ShowMessage(tip, title, action);
    }

    Widget<Button> btn_close;

  protected:
    const Widget<Button>& CloseButton() const override { return btn_close; }
};

// Tells the player something that isn't an error.
class CommonTipsUI : public MessageDialog {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const std::string& tip, const std::string& title, const Action& action = {}) {
        ShowMessage(tip, title, action);
    }

    Widget<Button> close_button;

  protected:
    const Widget<Button>& CloseButton() const override { return close_button; }
};

// Shows a long text, scrolled to its beginning.
class DeclareUI : public MessageDialog {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const std::string& tip, const std::string& title, const Action& action = {});

    Widget<Button> btn_close;
    Widget<engine::ScrollView> scrollrect;

  protected:
    const Widget<Button>& CloseButton() const override { return btn_close; }
};

// Asks a question. The answers are kept until the next one.
class MainConfirmUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    using Action = Callback<void()>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowConfirm(const std::string& desc, const Action& cb_confirm, const std::string& title,
                     const Action& cb_cancel = {});
    void Close();

    Widget<Text> txt_title, txt_content;
    Widget<Button> btn_cancel, btn_confirm;

  private:
    void Confirm();
    void Cancel();

    Action callback_confirm_;
    Action callback_cancel_;
};

}  // namespace game
