#include "ui/team_preparation/pages/endless_summary_ui.h"

#include "engine/templates/fields.h"
#include "ui/base/page_window.h"

namespace game {

FIELDS(PrepareForEndlessBuffInfoUI, listAdapter, close_button);

void PrepareForEndlessBuffInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close_button, Bind<&PrepareForEndlessBuffInfoUI::Close>(this));
}

void PrepareForEndlessBuffInfoUI::Open(const StarPages::Levels& talents) {
    Object().SetActive(true);
    FillLater(
        listAdapter, [this, all = TalentSummary(talents)] { listAdapter->SetData(all); }, Then::ToStart);
}

}  // namespace game
