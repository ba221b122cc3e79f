#include "ui/base/tab_pages.h"

#include <utility>

#include "ui/base/ui_utils.h"

namespace game {

using engine::Button;

namespace {

std::string WhyClosed(const Tab& tab) {
    return tab.lock ? tab.lock() : std::string();
}

}  // namespace

void TabPages::SetTabs(std::vector<Tab> tabs) {
    // The buttons of the old tabs get the style back that they had before.
    Select(none);
    tabs_ = std::move(tabs);
    styles_.clear();
    for (const Tab& tab : tabs_) {
        // A tab that isn't chosen is quieter than the chosen one, so none keeps the plain style.
        const Button::Style style = tab.button->CurrentStyle();
        styles_.push_back(style == Button::Style::Plain ? Button::Style::Quiet : style);
    }
    ShowSelected();
    if (Visible()) OnShow();
}

void TabPages::Select(int page) {
    if (page < 0 || static_cast<size_t>(page) >= tabs_.size()) page = none;
    if (std::exchange(selected_, page) == page) return;
    ShowSelected();
    if (page != none && chosen) chosen(page);
}

void TabPages::Press(int page) {
    const std::string why = WhyClosed(tabs_[static_cast<size_t>(page)]);
    if (!why.empty()) return UIUtils::ShowTip(why);
    Select(page);
}

void TabPages::ShowSelected() {
    engine::Widget<engine::SceneObject> open;
    for (size_t i = 0; i < tabs_.size(); ++i) {
        const Tab& tab = tabs_[i];
        const bool is_selected = static_cast<int>(i) == selected_;
        if (is_selected) open = tab.page;
        tab.mark.SetActive(is_selected);
        if (!tab.mark) tab.button->SetStyle(is_selected ? Button::Style::Chosen : styles_[i]);
        tab.lock_mark.SetActive(!WhyClosed(tab).empty());
    }
    // Closes the pages of other tabs. Several tabs may share a page: then it stays open.
    for (const Tab& tab : tabs_) {
        if (tab.page != open) tab.page.SetActive(false);
    }
    open.SetActive(true);
}

void TabPages::OnShow() {
    EndListening();
    for (int page = 0; page < static_cast<int>(tabs_.size()); ++page) {
        Listen(tabs_[static_cast<size_t>(page)].button, [this, page] { Press(page); });
    }
}

void TabPages::OnHide() {
    EndListening();
}

}  // namespace game
