#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "ui/battle/equipment/equipment_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

struct HandbookEntry {
    EquipmentLook look;
    bool is_known = true;        // else only its name is told, and `unknown`
    std::string_view lock = {};  // why the player can't have it yet: the key of a text
    int32_t id = -1;
    std::string_view unknown = "HANDBOOK_UNKNOWN";
};

struct HandbookPage {
    std::string_view title;  // the key of a text
    std::vector<HandbookEntry> entries;
    std::string note = {};                           // beside the title
    engine::Callback<void(int32_t id)> chosen = {};  // an entry was touched
};

class HandbookUI;

class HandbookItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void OnShow() override;

    void SetData(const HandbookEntry& entry);

    Widget<HandbookUI> handbookUI;  // around it
    Widget<EquipmentFace> face;
    Widget<Text> name_text, desc_text;

  private:
    void Choose();

    int32_t id_ = -1;
};
using MagicFormationItem = HandbookItem;
using MagicFormationAnimaItem = HandbookItem;

struct HandbookListAdapter : ListOf<HandbookEntry, HandbookItem> {};
using CollectionMagicFormationGridAdapter = HandbookListAdapter;

// All that there is of a kind, in a battle: formations and their stones, or what alchemy makes.
class HandbookUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens one page or two.
    void Open(std::vector<HandbookPage> pages, const Callback<void()>& back);
    void Close();
    void Choose(int32_t id);
    bool IsChosen(int32_t id) const { return id != -1 && id == chosen_; }

    Widget<SceneObject> window_gob;
    Widget<Text> title_text, note_text;          // of a single page
    std::array<Widget<Button>, 2> page_buttons;  // of two pages
    Widget<Button> close_button;
    Widget<HandbookListAdapter> handbookListAdapter;

  private:
    void SetPage(int page);

    std::vector<HandbookPage> pages_;
    size_t page_ = 0;
    int32_t chosen_ = -1;
};
using MagicFormationHandbookUI = HandbookUI;
using AlchemyHandBookSmallUI = HandbookUI;
using MagicFormationInfoUI = HandbookUI;
using MagicFormationAnimaInfoUI = HandbookUI;

}  // namespace game
