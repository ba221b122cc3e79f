#pragma once

#include <string>

#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The rules of a screen, behind its help button:
//
//     Listen(help_button, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_1240"); });
class HelpTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    // By the key of their text.
    static void ShowHelpTip(const std::string& tips);

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Show(const std::string& text);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<engine::ScrollView> scroll_rect;
    Widget<Text> desc_text;
};

}  // namespace game
