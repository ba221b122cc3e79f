#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/collection/book/book_look.h"

namespace game {

class CollectionPageUI;
class IllustratedPageUI;
class ShelfUI;

enum class CollectionMainPage : int32_t { None = -1, Achieve, Illustrated, Collection, Fetter, Enemy };

// The book of what a player has: heroes and adornments to be entered, all that he has collected, and whom he
// has met. Achievements and bonds may be screens of scripts.
class CollectionMainUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    enum Jump : int32_t { to_collection = -1, to_book = 26, to_achievements = 28 };
    void Open(int32_t session_id, int32_t jump_id);
    void Close() { Object().SetActive(false); }
    void SetPage(CollectionMainPage page);
    void UpdateRedDot();

    // Opens the player's own book from anywhere in the hall, on the page where something can be entered if he
    // may do that.
    static void OpenOwn();
    static bool IsBookOpen();
    static bool HasNews();
    // Puts a red dot on the button that leads to the book, while something waits there.
    static void Mark(const Widget<Button>& way_in, engine::Vec2 offset);

    Widget<Button> close_button;
    Widget<Button> illustrated_button, collection_button, achieve_button, enemy_button;
    ScriptButton fetter_button{"14"};
    Widget<SceneObject> lock_achieve_gob, lock_illustrated_gob, lock_fetter_gob;
    Widget<BookPaper> book_paper;
    Widget<IllustratedPageUI> illustratedPageUI;
    Widget<CollectionPageUI> collectionPageUI;
    Widget<ShelfUI> enemyPageUI;

  private:
    int32_t session_id_ = -1;
    CollectionMainPage current_page_ = CollectionMainPage::None;
};

}  // namespace game
