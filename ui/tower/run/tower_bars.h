#pragma once

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/tower/tower_screen.h"

namespace game {

// Shows the icon of a resource of the climb.
void ShowTowerResource(const Widget<Picture>& icon, TowerResourceType type);

// The bar with the resources of a climb: health, level, experience, souls and gold.
class TowerTopUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpdateInfo();

    Widget<Text> hp_text, lv_text, exp_Text, soul_text, gold_text;
    Widget<ProgressBar> exp_bar;
};

// The icon of a relic that was found in the climb.
class TowerRelicIcon : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(int32_t relic);

    Widget<Picture> icon;
};

// The bar along the lower edge: the heroes of the climb and its relics.
class TowerButtomUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpdateInfo();

    Widget<Text> hero_num_text, collect_num_text;
    Widget<Button> hykes_button, hero_button, collect_button;
    Widget<Button> chat_button;
    engine::Template<TowerRelicIcon> item_template;

  private:
    RowPool<TowerRelicIcon> collect_item_list_;
};

// A panel for the tower's rooms. Its buttons do nothing yet.
class TowerRoomUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Button> two_challenge_btn, one_challenge_btn;
};

}  // namespace game
