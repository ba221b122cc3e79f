#include "ui/tower/run/tower_shop_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/tower/run/tower_map_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerPriceItem, res_icon, price_text);
FIELDS(TowerShopItem, Hidden(choose_gob), colour, icon, name_text, desc_text, price_gob, sellout_gob,
       choose_button);
FIELDS(TowerShopBuyUI, icon, name_text, desc_text, price_gob, leave_button, buy_button);
FIELDS(TowerShopUI, desc_text, gold_text, soul_text, shopGridAdapter, leave_button, buyUI, mapUI);

namespace {

const TowerShopConfig* FindGoods(int32_t goods) {
    return TowerConfigManager::Instance().GetShopConfig(goods);
}

// Name and description of an item in the shop.
struct GoodsWords {
    std::string name, desc;
    engine::Color color;
    bool is_equipment = false;

    explicit GoodsWords(const TowerShopConfig& goods) : name(TextOf(goods.name)), desc(TextOf(goods.desc)) {
        const std::vector<int32_t> first = goods.goods.empty() ? std::vector<int32_t>() : goods.goods[0];
        if (ItemAt(first, 0) != static_cast<int32_t>(TowerItemType::equip)) return;
        const EquipmentLook look = EquipmentLook::OfConfig(ItemAt(first, 1));
        color = look.Color();
        is_equipment = true;
    }
};

}  // namespace

void TowerPriceItem::SetData(const TowerShopConfig& goods) {
    const bool is_known = goods.price.size() > 2;
    const int32_t base = is_known ? goods.price[2] : 0;
    const int32_t cost = base - base * Climb().GetCollectShopBuyDiscount() / 100;
    const bool is_soul = is_known && goods.price[1] == static_cast<int32_t>(TowerResourceType::soul);
    ShowTowerResource(res_icon, is_soul ? TowerResourceType::soul : TowerResourceType::gold);
    price_text->SetValue(engine::Concat(cost));
    price_text->SetColor((is_soul ? Climb().soul : Climb().gold) < cost ? engine::look::bad
                                                                        : engine::look::text);
}

void TowerShopItem::OnShow() {
    TowerScreen::OnShow();
    Listen(choose_button, Bind<&TowerShopItem::Choose>(this));
    Listen(EVENT_DEFINE::TOWER_CHOOSE_SHOP_ITEM, Bind<&TowerShopItem::Mark>(this));
}

void TowerShopItem::SetData(const Goods& goods) {
    goods_ = goods;
    Mark();
    const TowerShopConfig* row = FindGoods(goods.id);
    icon.SetActive(row != nullptr);
    price_gob.SetActive(row && !goods.is_bought);
    sellout_gob.SetActive(goods.is_bought);
    name_text->SetValue("");
    desc_text->SetValue("");
    colour->SetColor(engine::look::note);
    if (!row) return;
    const GoodsWords words(*row);
    name_text->SetValue(words.name);
    name_text->SetColor(words.color);
    if (words.is_equipment) colour->SetColor(words.color);
    desc_text->SetValue(words.desc);
    ShowSign(icon, row->icon);
    price_gob->SetData(*row);
}

void TowerShopItem::Choose() {
    if (!goods_.is_bought && goods_.choose) goods_.choose(goods_.id);
}

void TowerShopItem::Mark() {
    const auto* shop = Object().GetAbove<TowerShopUI>();
    choose_gob.SetActive(shop && shop->choose_goods_id == goods_.id);
}

// ---- buying

void TowerShopBuyUI::OnShow() {
    TowerScreen::OnShow();
    Listen(leave_button, Bind<&TowerShopBuyUI::Close>(this));
    Listen(buy_button, Bind<&TowerShopBuyUI::Buy>(this));
}

void TowerShopBuyUI::Open(int32_t goods) {
    const TowerShopConfig* row = FindGoods(goods);
    if (!row) return;
    goods_id_ = goods;
    const GoodsWords words(*row);
    std::string name = words.name;
    const int32_t kind = row->goods.empty() || row->goods[0].empty() ? 0 : row->goods[0][0];
    if (kind == static_cast<int32_t>(TowerItemType::collect)) name += TextOf("TOWER_SHOP_TIPS_02");
    if (kind == static_cast<int32_t>(TowerItemType::equip)) name += TextOf("TOWER_SHOP_TIPS_01");
    ShowSign(icon, row->icon);
    name_text->SetValue(name);
    name_text->SetColor(words.color);
    desc_text->SetValue(words.desc);
    price_gob->SetData(*row);
    Object().SetActive(true);
}

void TowerShopBuyUI::Buy() {
    asked_for_ = goods_id_;
    Ask(buy_button, tower::buy, goods_id_);
    Lock(leave_button, tower::buy);  // one purchase at a time: answers don't tell what was bought
}

// ---- the shop

void TowerShopUI::OnShow() {
    TowerScreen::OnShow();
    Listen(leave_button, Bind<&TowerShopUI::Leave>(this));
    Listen(tower::buy, Bind<&TowerShopUI::TakeGoods>(this));
    Listen(tower::leave, Bind<&TowerShopUI::TakeLeave>(this));
    Listen(tower::recruit, Bind<&TowerShopUI::UpateShopList>(this));
    Listen(tower::give_up_recruit, Bind<&TowerShopUI::UpateShopList>(this));
    Listen(EVENT_DEFINE::TOWER_RECRUIT_HERO, Bind<&TowerShopUI::Recruit>(this));
    Listen(EVENT_DEFINE::TOWER_RECRUIT_GIVE_UP, Bind<&TowerShopUI::GiveUpRecruit>(this));
}

void TowerShopUI::Open() {
    choose_goods_id = 0;
    shopGridAdapter->SetNormalizedPosition(1);
    Object().SetActive(true);
    buyUI.SetActive(false);
    desc_text->SetValue(TextOf("TOWER_TIP_8"));
    UpateShopList();
}

void TowerShopUI::ChooseGoods(int32_t goods) {
    choose_goods_id = goods;
    EVENT_DEFINE::TOWER_CHOOSE_SHOP_ITEM.Raise();
    buyUI->Open(goods);
}

void TowerShopUI::UpateShopList() {
    gold_text->SetValue(engine::Concat(Climb().gold));
    soul_text->SetValue(engine::Concat(Climb().soul));
    FillLater(shopGridAdapter, Bind<&TowerShopUI::Fill>(this));
    mapUI->OpenRecruits();  // at once: who leaves before loses them
}

void TowerShopUI::Fill() {
    const S2C_TowerShopEvent& shop = Climb().current_event.shop_event;
    std::vector<TowerShopItem::Goods> rows;
    for (const int32_t id : shop.goods_ids) {
        const bool is_bought =
            std::find(shop.bought_ids.begin(), shop.bought_ids.end(), id) != shop.bought_ids.end();
        rows.push_back({id, is_bought, Bind<&TowerShopUI::ChooseGoods>(this)});
    }
    shopGridAdapter->SetData(rows);
}

void TowerShopUI::TakeGoods() {
    std::vector<int32_t>& bought = Climb().current_event.shop_event.bought_ids;
    bought.push_back(buyUI->AskedFor());
    buyUI->Close();
    UpateShopList();
}

void TowerShopUI::Leave() {
    Ask(leave_button, tower::leave);
    Lock(buyUI->buy_button, tower::leave);
}

void TowerShopUI::TakeLeave() {
    mapUI->LeaveNode();
    Close();
}

void TowerShopUI::Recruit(int32_t kind, int32_t hero) {
    TowerRequests::Send(tower::recruit, {.tag = kind, .hero_id = hero});
}

void TowerShopUI::GiveUpRecruit() {
    TowerRequests::Send(tower::give_up_recruit);
}

}  // namespace game
