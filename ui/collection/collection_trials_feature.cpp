// For --screen: the collection, and the windows about what is in it.
#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/illustrated_book.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "engine/ui/look.h"
#include "ui/base/tab_pages.h"
#include "ui/collection/book/book_note_ui.h"
#include "ui/collection/collection_main_ui.h"
#include "ui/collection/collection_page_ui.h"
#include "ui/collection/illustrated/illustrated_page_ui.h"

namespace game {

namespace {

// Makes the player somebody who has played for some weeks, and has entered most of his heroes.
void GrowUp() {
    HeroCollection& heroes = Store<HeroCollection>();
    IllustratedBook& book = Store<IllustratedBook>();
    for (int32_t id = 600100; id <= 604800; id += 100) {
        heroes.all_hero_list.push_back(id);
        if (id / 100 % 5 == 0) continue;
        GveHeroInfo& hero = heroes.gve_card_package[id];
        hero.count = -1;
        hero.wear_skin_id = id;
        hero.have_skin_map[id] = 1;
        hero.quality = 2;
        book.state.draw_map[id] = id / 100 % 4 == 0 ? 2 : 3;
    }
    book.state.exp = 1'900;
    book.state.dawn_exp = 8;
    book.is_known = true;
}
void ShowBook(CollectionMainUI& window) {
    GrowUp();
    window.Open(Store<UserCurrentDBVO>().session_id, CollectionMainUI::to_book);
}
// All accessories are entered.
void ShowAccessories(CollectionMainUI& window) {
    for (const int32_t id : {1800002, 1800003, 1800004}) Store<IllustratedBook>().state.draw_map[id] = 1;
    ShowBook(window);
    window.illustratedPageUI->petornament_button->clicked.Raise();
}
void ShowReward(IllustratedRewardInfoUI& info) {
    info.Open(13);
}
void ShowNote(BookNotePopUI& pop) {
    pop.Open({.picture = "enemy/warlord/icon",
              .stand_in = "evil-minion",
              .color = engine::look::bad,
              .name = "血旗督军",
              .text = "他的战旗所到之处，兽人跑得更快。"});
}
template <CollectionPage_Page page>
void ShowShelf(CollectionMainUI& window) {
    window.Open(Store<UserCurrentDBVO>().session_id, CollectionMainUI::to_collection);
    ShelfUI& shelf = *window.collectionPageUI->shelfUI;
    TabPages::On(window.collectionPageUI.Get())->Select(static_cast<int>(page));
    shelf.TakeEquipment({.equip_id_list = {1, 2, 3, 4, 5, 6, 7, 8}});
    shelf.TakeFormulas({.equip_combine_info = {{.id = 1, .level = 1}, {.id = 2, .level = 2}}});
    shelf.TakePieces({.equips = {2000001, 2000002, 2000003}});
}
void ShowEnemies(CollectionMainUI& window) {
    window.Open(Store<UserCurrentDBVO>().session_id, CollectionMainUI::to_collection);
    TabPages::On(&window)->Select(static_cast<int>(CollectionMainPage::Enemy));
    window.enemyPageUI->TakeEnemies(
        {.strs = {"enemy/moss", "enemy/goblin", "enemy/rat", "enemy/troll", "enemy/bat"}});
}

constexpr TrialRow trials[] = {
    Trial<CollectionMainUI, ShowBook>("test/collection"),
    Trial<CollectionMainUI, ShowAccessories>("test/collection_accessories"),
    Trial<IllustratedRewardInfoUI, ShowReward>("test/collection_reward"),
    Trial<BookNotePopUI, ShowNote>("test/book_note"),
    Trial<CollectionMainUI, ShowShelf<CollectionPage_Page::Equip>>("test/collection_equipment"),
    Trial<CollectionMainUI, ShowShelf<CollectionPage_Page::Formula>>("test/collection_formulas"),
    Trial<CollectionMainUI, ShowShelf<CollectionPage_Page::PetSuit>>("test/collection_suits"),
    Trial<CollectionMainUI, ShowShelf<CollectionPage_Page::MagicFormation>>("test/collection_formations"),
    Trial<CollectionMainUI, ShowEnemies>("test/collection_enemies"),
};

}  // namespace

namespace features {
extern const Feature collection_trials{.trials = trials};
}

}  // namespace game
