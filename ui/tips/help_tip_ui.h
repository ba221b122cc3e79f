#pragma once

#include <string>

#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The rules of a screen, which its help button opens:
//
//     Listen(help_button, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_1240"); });
class HelpTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    // Opens the rules whose text has this key. Where the tables lack it, they are those with the other key.
    static void ShowHelpTip(const std::string& tips, const std::string& otherwise = {});

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Show(const std::string& text);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<engine::ScrollView> scroll_rect;
    Widget<Text> desc_text;
};

}  // namespace game
