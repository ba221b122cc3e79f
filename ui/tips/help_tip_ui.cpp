#include "ui/tips/help_tip_ui.h"

#include "app/text/text_of.h"
#include "base/string_data.h"
#include "engine/templates/fields.h"
#include "ui/base/page_window.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(HelpTipUI, btn_close, In(scroll_rect, desc_text));

void HelpTipUI::ShowHelpTip(const std::string& tips, const std::string& otherwise) {
    const bool is_there = otherwise.empty() || tolvi::StringData::Instance().TryGetStringIndex(tips);
    HallScreens::OpenAnywhere<HelpTipUI>(
        [text = TextOf(is_there ? tips : otherwise)](HelpTipUI& screen) { screen.Show(text); });
}

void HelpTipUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(btn_close, Bind<&HelpTipUI::Close>(this));
}

void HelpTipUI::Show(const std::string& text) {
    Object().SetActive(true);
    scroll_rect->SetOffset({});
    desc_text->SetValue(text);
}

}  // namespace game
