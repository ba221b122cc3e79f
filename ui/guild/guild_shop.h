#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "net/messages/guild_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/currency_item.h"

namespace game {

struct GuildShop;

// Goods of the guild.
struct GuildShopItemModel {
    S2C_GuildShopUserInfo shop_info;
};
class GuildShopItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows some goods; empty when the tables don't know them.
    void SetData(const GuildShopItemModel& model);

    Widget<Button> btn_choose;
    Widget<Picture> icon;
    Widget<Text> title, item_num, buynum;
    Widget<Button> btn_buy;  // with the price
    Widget<CurrencyItem> cost_gob;
    Widget<SceneObject> buyed_gob, lockroot;
    Widget<Text> locktext;
    Widget<Button> btn_info;

  private:
    void OnClick();
    void OnInfo();

    S2C_GuildShopUserInfo shopinfo_;
    const GuildShop* row_ = nullptr;
};
struct GuildShopGridAdapter : GridOf<GuildShopItemModel, GuildShopItem> {
    void SetData(const std::vector<S2C_GuildShopUserInfo>& goods) {
        Fill(goods, [](const S2C_GuildShopUserInfo& info) { return GuildShopItemModel{info}; });
    }
};

// The shop in which members spend the coins for their contributions. Scripts may have another one.
class GuildShop_V3 : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<CurrencyItem> currentRes;
    Widget<GuildShopGridAdapter> guildshopAdapter;

  private:
    void SetData();
    void AskForGoods();
    void UpdateShopList(const S2C_GuildShopInfo& goods);
    void On_Select_Shop_Info(int32_t id, int32_t level);
    void CallBackBuy();

    Question goods_;
    std::vector<S2C_GuildShopUserInfo> shoplist_;
    int32_t current_shop_id_ = -1;
};

}  // namespace game
