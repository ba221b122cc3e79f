#include "ui/collection/book/book_page.h"

#include <utility>

#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(BookCard, Hidden(choose_gob), color_box, In(picture_gob, icon), shade, lock_obj, note_text, name_text,
       addvalue, choose_button, getreward_button);
FIELDS(BookPage, title_text, count_text, gridAdapter);

void BookCard::OnCreate() {
    BasicUIScreen::OnCreate();
    if (picture_gob) engine::Area::Of(*picture_gob)->SetClips(true);
}

void BookCard::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] {
        if (const auto then = shown_.press) then(int32_t{shown_.entry.id});
    });
    Listen(getreward_button, [this] {
        if (const auto then = shown_.enter) then(int32_t{shown_.entry.id});
    });
}

void BookCard::SetData(const Shown& shown) {
    shown_ = shown;
    const BookEntry& entry = shown.entry;
    choose_gob.SetActive(entry.is_chosen || entry.can_be_entered);
    color_box->Show(entry.color, entry.is_owned);
    icon.SetActive(!entry.picture.empty() || !entry.stand_in.empty());
    if (icon.Active()) {
        constexpr float figure = 154, thing = 72;
        const float size = entry.is_figure ? figure : thing;
        engine::Area::Of(icon->Object())->SetLayout({.size = {size, size}});
        SetAddressableRawImage(icon, entry.picture, {entry.stand_in, engine::look::text});
    }
    shade.SetActive(!entry.is_owned);
    lock_obj.SetActive(!entry.is_owned);
    note_text->SetValue(entry.note);
    name_text->SetValue(entry.name);
    name_text->SetColor(entry.is_owned ? paper::ink : paper::faded);
    addvalue->Show(entry.gain, entry.can_be_entered);
    getreward_button.SetActive(entry.can_be_entered);
}

void BookGridAdapter::OnStart() {
    Base::OnStart();
    // Leaves room for the glow around cards at the edge.
    if (List()) List()->padding = {.left = 8, .top = 16, .right = 8, .bottom = 4};
}

SceneObject* BookGridAdapter::CardOf(int32_t id) const {
    if (!Data || !List()) return nullptr;
    for (size_t i = 0; i < Data->size(); ++i) {
        if ((*Data)[i].entry.id == id) return List()->RowOf(static_cast<int>(i));
    }
    return nullptr;
}

namespace {

// Cards of heroes are larger than those of things. The list takes over the size of its template.
void FitCards(const SceneObject& list, bool has_figures) {
    constexpr float width = 84, standing = 158, name = 36;
    for (SceneObject* child : list.Children()) {
        if (child->Get<BookCard>())
            engine::Area::Of(*child)->SetSize({width, (has_figures ? standing : width) + name});
    }
}

}  // namespace

void BookPage::Show(const Content& content, Then then) {
    title_text->SetValue(content.title);
    count_text->SetValue(content.count);
    std::vector<BookCard::Shown> cards;
    for (const BookEntry& entry : content.entries) cards.push_back({entry, pressed, entered});
    FillLater(
        gridAdapter,
        [this, cards] {
            FitCards(gridAdapter->Object(), cards.empty() || cards.front().entry.is_figure);
            gridAdapter->SetItems(cards);
        },
        then);
}

}  // namespace game
