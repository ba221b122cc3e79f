#pragma once

#include <cstdint>

#include "engine/ui/drop_down.h"
#include "net/messages/endless_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/pages/preset_page.h"

namespace game {

// A talent that the player has learned.
class PrepareForWarEndlessItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t endless_id);

    Widget<Picture> icon;
};
struct PrepareForWarEndlessListAdapter : GridOf<int32_t, PrepareForWarEndlessItem> {};

// Shows which page of the star map a preset uses.
class PrepareForWarEndlessUI final : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void AskForBooks();

    Widget<engine::DropDown> dropdown;
    Widget<Text> level_text;
    Widget<PrepareForWarEndlessListAdapter> endlessListAdapter;
    Widget<SceneObject> no_gob;       // the book is locked
    Widget<SceneObject> no_edit_gob;  // nothing is learned in it
    Widget<Button> edit_button, buff_button;

    int32_t endless_index = 0;

  private:
    void UpdateInfo() override;
    void Edit();
    void ShowBonus();
    S2C_EndlessEsotericaInfo Book() const;
};

}  // namespace game
