#include "ui/battle/equipment/handbook_ui.h"

#include <string>
#include <utility>

#include "base/string_data.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

FIELDS(HandbookItem, face, name_text, desc_text);
FIELDS(HandbookUI, In(window_gob, title_text, close_button, handbookListAdapter));

void HandbookItem::SetData(const HandbookEntry& entry) {
    face->Show(entry.look);
    face->Mark({.faded = !entry.is_known});
    name_text->SetValue(entry.is_known ? entry.look.name : "？？？");
    name_text->SetColor(entry.look.Color());
    desc_text->SetValue(entry.is_known ? entry.look.Effect() : "");
}

void HandbookUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HandbookUI::Close>(this));
}

void HandbookUI::Open(std::string_view title, const std::vector<HandbookEntry>& entries,
                      const Callback<void()>& closed) {
    closed_ = closed;
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*this);
    title_text->SetValue(tolvi::StringData::Instance().GetString(title));
    FillLater(
        handbookListAdapter, [this, entries] { handbookListAdapter->SetItems(entries); }, Then::ToStart);
}

void HandbookUI::Close() {
    Object().SetActive(false);
    if (const Callback<void()> then = std::exchange(closed_, {})) then();
}

}  // namespace game
