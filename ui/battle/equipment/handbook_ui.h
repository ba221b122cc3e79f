#pragma once

#include <string_view>
#include <vector>

#include "ui/battle/equipment/equipment_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

struct HandbookEntry {
    EquipmentLook look;
    bool is_known = true;  // else nothing is told of it
};

class HandbookItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const HandbookEntry& entry);

    Widget<EquipmentFace> face;
    Widget<Text> name_text, desc_text;
};

struct HandbookListAdapter : ListOf<HandbookEntry, HandbookItem> {};

// All that there is of a kind, in a battle: formations and their stones, or what alchemy makes.
class HandbookUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The title is the key of a text. What follows when it's closed is mostly the panel that has opened it.
    void Open(std::string_view title, const std::vector<HandbookEntry>& entries, const Callback<void()>& closed);
    void Close();

    Widget<SceneObject> window_gob;
    Widget<Text> title_text;
    Widget<Button> close_button;
    Widget<HandbookListAdapter> handbookListAdapter;

  private:
    Callback<void()> closed_;
};

}  // namespace game
