#pragma once

#include <cstdint>

#include "ui/collection/shelves/shelf_ui.h"

namespace game {

enum class CollectionPage_Page : int32_t { None = -1, Equip, Formula, PetSuit, MagicFormation };

// What a player has collected, shelf by shelf.
class CollectionPageUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the collection of this player, always on the shelf of equipment.
    void Open(int32_t session_id);
    void Close() { Object().SetActive(false); }
    void SetPage(CollectionPage_Page page);
    static void OpenHelp();

    Widget<Button> equip_button, formula_button, petsuit_button, magic_formation_button, help_button;
    Widget<SceneObject> formation_lock_gob;
    Widget<ShelfUI> shelfUI;

  private:
    int32_t session_id_ = -1;
};

}  // namespace game
