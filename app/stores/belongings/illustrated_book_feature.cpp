#include "app/feature.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/illustrated_book.h"
#include "app/stores/store.h"
#include "net/messages/heroes.h"

namespace game {

namespace {

void MarkNews() {
    Store<IllustratedBook>().MarkNews();
}

constexpr MessageHandler book_handlers[] = {
    On<S2C_MESSAGE_TYPE::ILLUSTRATED_INFO, &IllustratedBook::Update>(),
};
constexpr StoreRow book_stores[] = {StoreOf<IllustratedBook, IllustratedBook>()};
constexpr EventRow book_events[] = {
    When<EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK, MarkNews>(),
    When<EVENT_DEFINE::REFRESH_USER_GVE_PET_ACCESSORY, MarkNews>(),
};

}  // namespace

namespace features {
extern const Feature illustrated_book{
    .handlers = book_handlers, .stores = book_stores, .events = book_events};
}

}  // namespace game
