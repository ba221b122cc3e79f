#include "app/feature.h"
#include "ui/collection/book/book_note_ui.h"
#include "ui/collection/collection_main_ui.h"
#include "ui/collection/illustrated/illustrated_reward_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<CollectionMainUI>("mainui/collection", "collectionMainUIRoot"),
    HallScreen<BookNotePopUI>("mainui/book_note", "bookNotePopUIRoot"),
    HallScreen<IllustratedRewardInfoUI>("mainui/collection_reward", "illustratedRewardInfoUIRoot"),
};

constexpr HallButtonRow hall_buttons[] = {{.name = "collection_button",
                                           .place = HallButtonRow::Place::Menu,
                                           .order = 8,
                                           .press = CollectionMainUI::OpenOwn,
                                           .icon = "open-book",
                                           .is_open = CollectionMainUI::IsBookOpen,
                                           .has_news = CollectionMainUI::HasNews}};

}  // namespace

namespace features {
extern const Feature collection{.screens = screens, .hall_buttons = hall_buttons};
}

}  // namespace game
