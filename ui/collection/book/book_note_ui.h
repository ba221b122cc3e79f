#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/collection/book/book_look.h"
#include "ui/lists/list_adapter.h"

namespace game {

// The text about something in the book.
struct BookNote {
    struct Thing {
        std::string picture = {}, stand_in = {};
        engine::Color color = {};
    };
    // A line for one of its levels, or for something that belongs to it.
    struct Row {
        std::string picture = {}, stand_in = {};
        engine::Color color = {};
        std::string name = {}, text = {};
        bool is_owned = true;
        std::vector<Thing> made_of = {};  // at most three
    };

    std::string picture = {}, stand_in = {};
    engine::Color color = {};
    std::string name = {}, about = {};  // about: a few words
    std::string text = {};
    std::vector<Row> rows = {};
    std::string portrait = {};               // in place of rows
    int32_t labels = 0;                      // EnemyPrefabVO::enemy_label
    std::optional<int32_t> suit_label = {};  // GveNewEquipSuitVO::suit_attr_type
};

class BookNoteRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const BookNote::Row& row);

    Widget<QualityFrame> kuang_Image;
    Widget<Picture> equipIcon_Image;
    Widget<BookVeil> ishave_obj;
    Widget<Text> name_text, desc_text;
    std::array<Widget<QualityFrame>, 3> item_frames;
    std::array<Widget<Picture>, 3> equip_items;
};
using CollectionEquipPropertiesItem = BookNoteRow;
using CollectionPetSuitEquipItem = BookNoteRow;
using CollectionEquipFormulaInfoItem = BookNoteRow;

// The text on the page beside the cards.
class BookNoteUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Show(const BookNote& note);

    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<Text> name_text, about_text, desc_text;
    std::array<Widget<Picture>, 4> enemy_styles;
    struct NoteListAdapter : ListOf<BookNote::Row, BookNoteRow> {};
    Widget<NoteListAdapter> noteListAdapter;
    Widget<SceneObject> portrait_preview;
};
using CollectionEquipPropertiesUI = BookNoteUI;
using CollectionEquipPropertiesListAdapter = BookNoteUI::NoteListAdapter;
using CollectionEquipFormulaInfoUI = BookNoteUI;
using CollectionPetSuitInfoUI = BookNoteUI;
using CollectionMagicFormationTipsUI = BookNoteUI;
using HomeEnemyInfoUI = BookNoteUI;

// The text on a piece of paper of its own, for any screen.
class BookNotePopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the paper in front of everything else.
    static void Tell(const BookNote& note);
    void Open(const BookNote& note);
    void Close() { Object().SetActive(false); }

    Widget<BookSheet> sheet;
    Widget<BookNoteUI> noteUI;
    Widget<Button> close_button;
};
using PetAccessoryInfoUI = BookNotePopUI;
using HomeEnemySkillUI = BookNotePopUI;

}  // namespace game
