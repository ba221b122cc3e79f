#include "ui/collection/illustrated/illustrated_grid_ui.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "net/messages/heroes.h"
#include "ui/collection/illustrated/illustrated_events.h"

namespace game {

FIELDS(IllustratedGridUI, pages, back_button, next_button);

void IllustratedGridUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<BookPage>& page : pages) {
        page->pressed = [this](int32_t id) { kind_->tell(id); };
        page->entered = Bind<&IllustratedGridUI::Enter>(this);
    }
    Listen(back_button, [this] { Turn(-1); });
    Listen(next_button, [this] { Turn(1); });
}

void IllustratedGridUI::Open(const IllustratedKind& kind, const S2C_Illustrated& state, bool is_first) {
    kind_ = &kind;
    Object().SetActive(true);
    if (is_first) {
        alllist = EntriesOf(kind, state);
        first_ = 0;
    }
    Refresh(state);
    if (is_first) ShowPages(Then::ToStart);
}

void IllustratedGridUI::Refresh(const S2C_Illustrated& state) {
    masked_until_ = 0;
    for (IllustratedEntry& entry : alllist) {
        entry.valueNum = DrawCountOf(state, kind_->entry_of(entry.id));
        entry.is_has = kind_->is_owned(entry.id);  // the book's own gifts bring some
    }

    contents_.clear();
    constexpr int32_t colours = 4;
    for (int32_t end = colours; end > 0; end -= kind_->colours_a_page) {
        BookPage::Content page = PageOf(end - kind_->colours_a_page, end);
        if (!page.entries.empty()) contents_.push_back(std::move(page));
    }
    ShowPages(Then::Stay);
}

// The page for the colours from `first_colour` up to, but without, `end_colour`.
BookPage::Content IllustratedGridUI::PageOf(int32_t first_colour, int32_t end_colour) const {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    BookPage::Content page;
    for (int32_t colour = end_colour - 1; colour >= first_colour; --colour)
        page.title += (page.title.empty() ? "" : " · ") + texts.GetStringOffset(kind_->colours, colour);
    int owned = 0;
    for (const IllustratedEntry& entry : alllist) {
        const int32_t colour = kind_->colour_of(entry.id);
        if (colour < first_colour || colour >= end_colour) continue;
        BookEntry card = kind_->look_of(entry.id);
        card.is_owned = entry.is_has;
        card.gain = engine::Concat('+', GainOf(*kind_, entry.id));
        card.can_be_entered = CanBeDrawn(entry);
        owned += entry.is_has ? 1 : 0;
        page.entries.push_back(std::move(card));
    }
    page.count = TextOf("BOOK_COUNT", {std::to_string(owned), std::to_string(page.entries.size())});
    return page;
}

void IllustratedGridUI::ShowPages(Then then) {
    for (size_t side = 0; side < pages.size(); ++side) {
        const size_t page = static_cast<size_t>(first_) + side;
        pages[side].SetActive(page < contents_.size());
        if (page < contents_.size()) pages[side]->Show(contents_[page], then);
    }
    back_button.SetActive(first_ > 0);
    const size_t end = static_cast<size_t>(first_) + pages.size();
    next_button.SetActive(end < contents_.size());
    // Whether one of these pages has a card that can be entered.
    const auto has_news = [&](size_t from, size_t to) {
        for (size_t page = from; page < std::min(to, contents_.size()); ++page) {
            for (const BookEntry& card : contents_[page].entries) {
                if (card.can_be_entered) return true;
            }
        }
        return false;
    };
    const engine::Vec2 corner = {-4, -4};
    if (back_button) {
        RedDotManager::ShowRedDot(back_button->Object(), has_news(0, static_cast<size_t>(first_)), corner);
    }
    if (next_button)
        RedDotManager::ShowRedDot(next_button->Object(), has_news(end, contents_.size()), corner);
}

void IllustratedGridUI::Turn(int way) {
    first_ = std::max(first_ + way * static_cast<int>(pages.size()), 0);
    ShowPages(Then::ToStart);
}

std::vector<int32_t> IllustratedGridUI::Drawable() const {
    std::vector<int32_t> ids;
    for (const IllustratedEntry& entry : alllist) {
        for (int32_t drawn = entry.valueNum; entry.is_has && kind_->can_be_drawn(entry.id, drawn); ++drawn)
            ids.push_back(entry.id);
    }
    return ids;
}

int32_t IllustratedGridUI::Gain() const {
    int32_t gain = 0;
    for (const int32_t id : Drawable()) gain += GainOf(*kind_, id);
    return gain;
}

SceneObject* IllustratedGridUI::CardOf(int32_t id) const {
    for (const Widget<BookPage>& page : pages) {
        SceneObject* card = page.Active() && page->gridAdapter ? page->gridAdapter->CardOf(id) : nullptr;
        if (card) return card;
    }
    return nullptr;
}

void IllustratedGridUI::Draw(int32_t id) {
    const int32_t entry = kind_->entry_of(id);
    Server::Send(C2S_MESSAGE_TYPE::ILLUSTRATED_DRAW, {.int_value = entry});
    AddMask();
    EVENT_DEFINE::ILLUSTRATED_FLY.Raise(engine::Ref<SceneObject>(CardOf(id)), entry);
}

void IllustratedGridUI::TellDrawable() const {
    for (const IllustratedEntry& entry : alllist) {
        SceneObject* card = CanBeDrawn(entry) ? CardOf(entry.id) : nullptr;
        if (card)
            EVENT_DEFINE::ILLUSTRATED_FLYALL.Raise(engine::Ref<SceneObject>(card), kind_->entry_of(entry.id));
    }
}

void IllustratedGridUI::AddMask() {
    constexpr double most = 3;
    masked_until_ = engine::Runtime::Current().Clock().real_total + most;
}

bool IllustratedGridUI::IsMasked() const {
    return engine::Runtime::Current().Clock().real_total < masked_until_;
}

void IllustratedGridUI::Enter(int32_t id) {
    const auto entry = std::ranges::find(alllist, id, &IllustratedEntry::id);
    if (entry != alllist.end() && CanBeDrawn(*entry) && !IsMasked()) Draw(id);
}

}  // namespace game
