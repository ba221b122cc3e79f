#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/ui/input_field.h"
#include "ui/battle/equipment/equipment_face.h"
#include "ui/battle/equipment/level_filter.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/heroes/bond_row.h"
#include "ui/lists/list_adapter.h"

// What a player takes in training, where nothing has a price: the pages of the TrainUI.
namespace game {

struct HykesDataVO;

namespace EVENT_DEFINE {

// Another item is chosen.
EVENT(TRAIN_EQUIP_SELECT_ITEM)
EVENT(ENDLESS_TRAIN_ALCHEMY_EQUIP_SELECT_ITEM)
EVENT(TRAIN_FETTER_SELECT_ITEM)
EVENT(TRAIN_HYKES_SELECT_ITEM, int32_t)

}  // namespace EVENT_DEFINE

// ---- heroes

class TrainHeroItem : public BattleHeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t skin_id);

    Widget<class TrainHeroUI> trainUI;  // around it

  private:
    void Choose();
};
struct TrainHeroGridAdapter : GridOf<int32_t, TrainHeroItem> {};

class TrainHeroUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetColorChoose(int color);
    // The hero stays chosen while the player looks through others.
    void ChooseHero(int32_t skin_id);
    int32_t ChooseHeroID() const { return choose_hero_id_; }

    std::array<Widget<Button>, 4> color_buttons;  // blue, purple, yellow, red
    Widget<TrainHeroGridAdapter> trainHeroItems;
    Widget<Button> buy_hero_button;

  private:
    void TrainBuyHero() const;

    int32_t choose_hero_id_ = -1;
};

// ---- equipment

struct TrainEquipment {
    int32_t id = 0;
    int32_t level = 0;  // by which it's found; one for a single hero looks better than that
    EquipmentLook look;
};

class TrainEquipmentItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const TrainEquipment& item);

    Widget<class TrainEquipmentUI> trainUI;  // around it
    Widget<Button> choose_button;
    Widget<EquipmentFace> face;
    Widget<Text> name_text, desc_text;

  private:
    void Choose();

    int32_t equipment_id_ = 0;
};
using EndlessTrainAlchemyEquipmentItem = TrainEquipmentItem;
struct TrainEquipListAdapter : ListOf<TrainEquipment, TrainEquipmentItem> {};
using EndlessTrainAlchemyEquipGridAdapter = TrainEquipListAdapter;
using TrainEquipGridAdapter = TrainEquipListAdapter;

class TrainEquipmentUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ChooseEquipment(int32_t id);
    int32_t ChooseEquipmentID() const { return choose_equipment_id_; }
    // Scrolls to the first item whose name contains the text.
    void SearchEquipment();

    Widget<LevelFilter> level_filter;
    Widget<engine::InputField> input;
    Widget<Button> search_button;
    Widget<TrainEquipListAdapter> trainEquipListAdapter;
    Widget<Button> buy_all_equipment_button, buy_equipment_button;

  protected:
    virtual std::vector<TrainEquipment> All() const;  // in their order
    virtual void Buy(int32_t id) const;
    virtual void TellChoice() const;

  private:
    void UpdateEquipList();

    std::vector<TrainEquipment> listed_;
    int32_t choose_equipment_id_ = -1;
};

// Items made by alchemy, in Endless training.
class EndlessTrainAlchemyEquipmentUI : public TrainEquipmentUI {
  protected:
    std::vector<TrainEquipment> All() const override;
    void Buy(int32_t id) const override;
    void TellChoice() const override;
};

// ---- bonds

class TrainFetterItem : public FetterItem {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::string& fetter_id);

    Widget<class TrainFetterUI> fetterUI;  // around it
    Widget<ChosenRing> choose_gob;

  protected:
    void OpenTips() override;  // shows that the item is chosen
};
struct TrainFetterListAdapter : ListOf<std::string, TrainFetterItem> {};

class TrainFetterUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetColorChoose(int color);
    void ChooseFetter(const std::string& fetter_id);
    const std::string& ChooseFetterID() const { return choose_fetter_id_; }

    std::array<Widget<Button>, 3> color_buttons;  // blue, purple, yellow
    Widget<TrainFetterListAdapter> trainFetterListAdapter;
    Widget<Text> fetter_desc;
    Widget<Button> buy_equipment_button;  // all of its heroes

  protected:
    // Heroes have come, gone or grown.
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void TrainBuyFetterHeros() const;

    std::string choose_fetter_id_;
};

// ---- perks

class TrainHykesItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HykesDataVO* perk);

    Widget<class TrainHykesUI> hykesUI;  // around it
    Widget<Button> btn_choose;
    Widget<Picture> Icon;
    Widget<Text> nameText, desText;
    Widget<ChosenRing> choose_gob;

  private:
    void Choose();

    int32_t hykes_id_ = -1;
};
struct TrainHykesListAdapter : ListOf<const HykesDataVO*, TrainHykesItem> {};

class TrainHykesUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetLevel(int tab);
    void ChooseHykes(int32_t hykes_id);
    int32_t ChosenHykes() const { return choose_hykes_id_; }

    std::array<Widget<Button>, 3> level_buttons;
    Widget<TrainHykesListAdapter> trainHykesListAdapter;
    Widget<Button> clearButton, useButton;

  private:
    void UseBtnClick() const;

    int32_t choose_hykes_id_ = -1;
};

}  // namespace game
