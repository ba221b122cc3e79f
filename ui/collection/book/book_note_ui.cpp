#include "ui/collection/book/book_note_ui.h"

#include "app/services/sprite_manager.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/ui/look.h"
#include "ui/canvases/hall_screens.h"

namespace game {

using engine::PaintedPicture;

FIELDS(BookNoteRow, kuang_Image, equipIcon_Image, Hidden(ishave_obj), name_text, desc_text, item_frames,
       equip_items);
FIELDS(BookNoteUI, colour, icon, name_text, about_text, enemy_styles, desc_text, noteListAdapter,
       portrait_preview);
FIELDS(BookNotePopUI, sheet, noteUI, close_button);

void BookNoteRow::SetData(const BookNote::Row& row) {
    kuang_Image->SetColor(row.color);
    SetAddressableRawImage(equipIcon_Image, row.picture, {row.stand_in, engine::look::text});
    ishave_obj.SetActive(!row.is_owned);
    name_text->SetValue(row.name);
    name_text->SetColor(row.is_owned ? paper::ink : paper::faded);
    desc_text->SetValue(row.text);
    for (size_t i = 0; i < equip_items.size(); ++i) {
        const bool is_there = i < row.made_of.size();
        item_frames[i].SetActive(is_there);
        equip_items[i].SetActive(is_there);
        if (!is_there) continue;
        const BookNote::Thing& thing = row.made_of[i];
        item_frames[i]->SetColor(thing.color);
        SetAddressableRawImage(equip_items[i], thing.picture, {thing.stand_in, engine::look::text});
    }
}

void BookNoteUI::Show(const BookNote& note) {
    colour->SetColor(note.color);
    SetAddressableRawImage(icon, note.picture, {note.stand_in, engine::look::text});
    name_text->SetValue(note.name);
    about_text->SetValue(note.about);
    desc_text->SetValue(note.text);
    SpriteManager::SetEnemyStyles(enemy_styles, note.labels);
    if (note.suit_label && SpriteManager::HasHeroEquipStyleSprite(*note.suit_label)) {
        enemy_styles.front().SetActive(true);
        SpriteManager::SetHeroEquipStyleSprite(enemy_styles.front(), *note.suit_label);
    }
    if (portrait_preview) {
        PaintedPicture::On(*portrait_preview, PaintedPicture::Style::Portrait).SetAddress(note.portrait);
    }
    FillLater(
        noteListAdapter, [this, rows = note.rows] { noteListAdapter->SetItems(rows); }, Then::ToStart);
}

void BookNotePopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&BookNotePopUI::Close>(this));
}

void BookNotePopUI::Tell(const BookNote& note) {
    HallScreens::OpenAnywhere<BookNotePopUI>([note](BookNotePopUI& pop) { pop.Open(note); });
}

void BookNotePopUI::Open(const BookNote& note) {
    Object().SetActive(true);
    noteUI->Show(note);
}

}  // namespace game
