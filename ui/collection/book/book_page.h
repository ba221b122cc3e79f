#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/collection/book/book_look.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Something that can be collected, as its card shows it.
struct BookEntry {
    int32_t id = 0;
    std::string name = {};
    std::string picture = {};   // an address
    std::string stand_in = {};  // the icon to be seen without art
    engine::Color color = {};
    bool is_owned = true;
    bool is_figure = false;  // one whose picture fills the card; things lie in its middle
    std::string note = {};   // a few characters on the picture
    std::string gain = {};   // what it brings to enter this
    bool can_be_entered = false;
    bool is_chosen = false;
};

// A card in the book. A missing thing is a figure in the colour of the paper.
class BookCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    struct Shown {
        BookEntry entry;
        Callback<void(int32_t id)> press, enter;
    };
    void SetData(const Shown& shown);

    Widget<BookGlow> choose_gob;
    Widget<BookCardBack> color_box;
    Widget<SceneObject> picture_gob;  // the picture may be larger than the card
    Widget<Picture> icon, lock_obj;
    Widget<BookVeil> shade;
    Widget<Text> name_text, note_text;
    Widget<BookTag> addvalue;
    Widget<Button> choose_button;
    Widget<Button> getreward_button;  // around what it brings

  private:
    Shown shown_;
};
using IllustratedHeroItemUI = BookCard;
using IllustratedPetAccessoryItemUI = BookCard;
using CollectionEquipItem = BookCard;
using CollectionEquipFormulaItem = BookCard;
using CollectionPetSuitItem = BookCard;
using CollectionMagicFormationItem = BookCard;
using HomeEnemyItem = BookCard;

class BookGridAdapter : public GridOf<BookCard::Shown, BookCard> {
    using Base = GridOf<BookCard::Shown, BookCard>;

  public:
    void OnStart() override;
    // Null unless the card can be seen now.
    SceneObject* CardOf(int32_t id) const;
};
using IllustratedHeroGridAdapter = BookGridAdapter;
using IllustratedPetAccessoryGridAdapter = BookGridAdapter;
using CollectionEquipGridAdapter = BookGridAdapter;
using CollectionEquipFormulaGridAdapter = BookGridAdapter;
using CollectionPetSuitGridAdapter = BookGridAdapter;
using HomeEnemyPageGridAdapter = BookGridAdapter;

// One side of the open book: a title, and up to twelve cards that can be seen at once.
class BookPage : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Content {
        std::string title = {}, count = {};
        std::vector<BookEntry> entries = {};
    };
    void Show(const Content& content, Then then = Then::Stay);

    Callback<void(int32_t id)> pressed, entered;

    Widget<Text> title_text, count_text;
    Widget<BookGridAdapter> gridAdapter;
};

}  // namespace game
