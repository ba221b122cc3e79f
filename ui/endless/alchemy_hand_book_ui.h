#pragma once

#include <cstdint>
#include <vector>

#include "ui/battle/equipment/equipment_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

class AlchemyHandBookUI;

// A kind of equipment that alchemy makes.
struct AlchemyGridItemModel {
    int32_t id = 0;
    int32_t get_count = 0;  // how many the player has
    bool is_lock = false;   // worth more than he can make
};

class AlchemyHandBookItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const AlchemyGridItemModel& item);

    Widget<AlchemyHandBookUI> handBookUI;  // around it
    Widget<EquipmentFace> face;

  private:
    void OnSelectClick();

    AlchemyGridItemModel item_;
};

struct AlchemyGridAdapter : GridOf<AlchemyGridItemModel, AlchemyHandBookItem> {};

// A level of alchemy, and the player's progress towards it.
struct AlchemyLevelRow {
    int32_t level = 0;
    int32_t value = 0;  // the most that an item is worth
    int32_t id = 0;     // an item that comes with it
    float reached = 0;  // from 0 to 1

    // All levels. The first one needs no experience.
    static std::vector<AlchemyLevelRow> All(int32_t exp);
};

class AlchemyLevelItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const AlchemyLevelRow& row);

    Widget<EquipmentFace> face;
    Widget<Text> active_level_text, current_value;
    Widget<ProgressBar> exp_progress;
};

struct AlchemyLevelAdapter : ListOf<AlchemyLevelRow, AlchemyLevelItem> {};

// Lists all levels, and what they are for.
class AlchemyLevelInfo : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t exp);

    Widget<Text> desc_text;
    Widget<AlchemyLevelAdapter> item_list;
};

// All that alchemy can make in the endless mode, marked by what the player's level allows and what he has
// had. In a battle, a HandbookUI does the same.
class AlchemyHandBookUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetCurrentInfo(int32_t id);
    bool IsChosen(int32_t id) const { return id == select_id_; }

    Widget<Button> close_button, level_button;
    Widget<Text> level, unlock_num, max_value;
    Widget<AlchemyGridAdapter> gridAdapter;
    Widget<SceneObject> current_info_obj;  // the chosen one
    Widget<EquipmentFace> alchemyHandBookItem;
    Widget<Text> icon_name, value_num, get_num, current_desc;
    Widget<AlchemyLevelInfo> alchemyLevelInfo;  // in its place

  private:
    void SetData();
    void ShowCurrent();
    void ShowLevels(bool is_shown);
    void OnLevelClick();

    std::vector<AlchemyGridItemModel> alchemy_list_;
    int32_t select_id_ = 0;
    bool shows_levels_ = false;
};

}  // namespace game
