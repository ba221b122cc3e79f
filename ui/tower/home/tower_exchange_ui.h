#pragma once

#include <cstdint>

#include "app/stores/belongings/item_any_info.h"
#include "app/stores/question.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/tower/tower_screen.h"

namespace game {

struct TowerExchangeShopVO;

// An item that can be bought with the tower's coins.
class TowerHomeShopItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Goods {
        int32_t id = 0;
        engine::Callback<void(int32_t)> choose;
    };
    void SetData(const Goods& goods);

    Widget<ChosenRing> choose_gob;
    Widget<Picture> icon;
    Widget<Text> name_text, num_text;
    Widget<SceneObject> price_gob;
    Widget<Text> price_text;
    Widget<Text> buy_limit_text;
    Widget<SceneObject> sell_out_gob;
    Widget<Button> choose_button, tips_button;

  private:
    void Choose();
    void Mark();
    void Tip();

    Goods goods_;
    ItemAnyInfo item_;
};
struct TowerHomeShopGridAdapter : GridOf<TowerHomeShopItem::Goods, TowerHomeShopItem> {};

// Asks how many the player wants to buy.
class TowerHomeShopBuyUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t goods_id);
    void Close() { Object().SetActive(false); }
    // How many are left may have changed since.
    void Refresh();
    int32_t GetCount() const { return count_; }

    Widget<Picture> icon;
    Widget<Text> name_text, num_text, has_text, need_text;
    Widget<engine::Slider> slider_use_num;
    Widget<Button> sub_button, add_button, max_button, buy_button, close_button;

  private:
    void SetCount(int32_t count);
    void Slide(float value) { SetCount(static_cast<int32_t>(value)); }
    void Buy();

    int32_t goods_id_ = 0, cost_num_ = 0, count_ = 0, max_count_ = 1;
    Question purchase_{Question::IfLost::Forget};
};

class TowerHomeShopUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void Choose(int32_t id);
    static int32_t GetBuyTimes(int32_t id);

    int32_t choose_id = 0;

    Widget<Text> time_text, coin_text;
    Widget<TowerHomeShopGridAdapter> shopListAdapter;
    Widget<Button> buy_button;  // asks again for what was chosen last
    Widget<Button> close_button;
    Widget<TowerHomeShopBuyUI> buyUI;

  private:
    void UpdateList();
    void Fill();
};

}  // namespace game
