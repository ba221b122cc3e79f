#include "ui/battle/equipment/handbook_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(HandbookItem, handbookUI, face, name_text, desc_text);
FIELDS(HandbookUI, In(window_gob, title_text, note_text, page_buttons, close_button, handbookListAdapter));

void HandbookItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&HandbookItem::Choose>(this);
}

void HandbookItem::Choose() {
    handbookUI->Choose(id_);
}

void HandbookItem::SetData(const HandbookEntry& entry) {
    id_ = entry.lock.empty() ? entry.id : -1;
    face->Show(entry.look);
    face->Mark(
        {.chosen = handbookUI->IsChosen(id_), .locked = !entry.lock.empty(), .faded = !entry.is_known});
    name_text->SetValue(entry.look.name);
    name_text->SetColor(entry.look.Color());
    desc_text->SetValue(entry.is_known ? entry.look.Effect()
                                       : TextOf(entry.lock.empty() ? entry.unknown : entry.lock));
}

void HandbookUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HandbookUI::Close>(this));
}

void HandbookUI::Open(std::vector<HandbookPage> pages, const Callback<void()>& back) {
    pages_ = std::move(pages);
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*this, back);
    const bool has_tabs = pages_.size() > 1;
    title_text.SetActive(!has_tabs);
    std::vector<Tab> tabs;
    for (size_t i = 0; i < page_buttons.size(); ++i) {
        page_buttons[i].SetActive(has_tabs);
        if (has_tabs) page_buttons[i]->SetLabel(TextOf(pages_[i].title));
        tabs.push_back({.button = page_buttons[i]});
    }
    const auto pages_of_tabs = TabPages::On(this);
    pages_of_tabs->chosen = Bind<&HandbookUI::SetPage>(this);
    pages_of_tabs->SetTabs(std::move(tabs));
    pages_of_tabs->Select(0);
}

void HandbookUI::Choose(int32_t id) {
    if (id == -1 || pages_.empty()) return;
    chosen_ = id;
    handbookListAdapter->ListChanged();
    if (const engine::Callback<void(int32_t)> then = pages_[page_].chosen) then(id);
}

void HandbookUI::SetPage(int page) {
    page_ = static_cast<size_t>(page);
    chosen_ = -1;
    const HandbookPage& shown = pages_[page_];
    title_text->SetValue(TextOf(shown.title));
    note_text->SetValue(shown.note);
    FillLater(
        handbookListAdapter, [this, entries = shown.entries] { handbookListAdapter->SetItems(entries); },
        Then::ToStart);
    const auto first = std::ranges::find(shown.entries, std::string(), &HandbookEntry::lock);
    if (first != shown.entries.end()) Choose(first->id);
}

void HandbookUI::Close() {
    if (BattleHud* hud = BattleHud::Current()) hud->GoBack();
}

}  // namespace game
