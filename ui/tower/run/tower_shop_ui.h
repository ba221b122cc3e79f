#pragma once

#include <cstdint>

#include "ui/base/quality_frame.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/tower/tower_screen.h"

namespace game {

class TowerMapUI;
class TowerShopUI;
struct TowerShopConfig;

// A price in a climb. It turns red if the player can't pay it.
class TowerPriceItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const TowerShopConfig& goods);

    Widget<Picture> res_icon;
    Widget<Text> price_text;
};

// An item in the shop of a climb.
class TowerShopItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Goods {
        int32_t id = 0;
        bool is_bought = false;
        engine::Callback<void(int32_t)> choose;
    };
    void SetData(const Goods& goods);

    Widget<ChosenRing> choose_gob;
    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<TowerPriceItem> price_gob;
    Widget<SceneObject> sellout_gob;
    Widget<Button> choose_button;

  private:
    void Choose();
    void Mark();

    Goods goods_;
};
struct MPveShopGridAdapter : GridOf<TowerShopItem::Goods, TowerShopItem> {};

class TowerShopBuyUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t goods);
    void Close() { Object().SetActive(false); }
    int32_t AskedFor() const { return asked_for_; }

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<TowerPriceItem> price_gob;
    Widget<Button> leave_button, buy_button;

  private:
    void Buy();

    int32_t goods_id_ = 0;
    int32_t asked_for_ = 0;  // of the last request: the player may look at something else by then
};

// A shop on the map, where each item can be bought once. Its items come with the current event.
class TowerShopUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void ChooseGoods(int32_t goods);

    int32_t choose_goods_id = 0;

    Widget<Text> desc_text, gold_text, soul_text;
    Widget<MPveShopGridAdapter> shopGridAdapter;
    Widget<Button> leave_button;
    Widget<TowerShopBuyUI> buyUI;
    Widget<TowerMapUI> mapUI;

  private:
    void UpateShopList();
    void Fill();
    void TakeGoods();
    void Leave();
    void TakeLeave();
    void Recruit(int32_t kind, int32_t hero);
    void GiveUpRecruit();
};

}  // namespace game
