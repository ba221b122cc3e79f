#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The rules about when minors may play, in full.
class AntiIndulgeInfoUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void OnClose() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Text> tipText;
};

// Tells a minor that he may not play now.
class AntiIndulgeTip1UI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Open(Rules::CanBeRead); }
    void OpenNoinGame() { Open(Rules::Hidden); }
    void OnClickLook() { infoUI->Open(); }
    void OnClose() { Object().SetActive(false); }

    Widget<Button> look_button, close_button;
    Widget<Text> tipText;
    Widget<AntiIndulgeInfoUI> infoUI;  // in front

  private:
    enum class Rules { Hidden, CanBeRead };
    void Open(Rules rules);
};

// The notices for minors on the start screen.
class AntiIndulgeUI : public BasicUIScreen {
  public:
    // Whether the signed-in player is a minor who may not play now, by the server's clock.
    static bool MustRest();
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void OpenTip1();
    void OpenNoinGame();  // without the rules
    void Close() { Object().SetActive(false); }

    Widget<AntiIndulgeTip1UI> tip1UI;
};

}  // namespace game
