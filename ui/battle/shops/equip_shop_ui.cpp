#include "ui/battle/shops/equip_shop_ui.h"

#include <algorithm>
#include <string>

#include "app/text/text_of.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_prices.h"
#include "battle/commands/equipment/equipment_purchase_commands.h"
#include "battle/commands/soul_shop.h"
#include "battle/commands/soul_shop_commands.h"
#include "battle/modes/coop_data.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/pointer.h"
#include "ui/battle/hud/frame_countdown.h"

namespace game {

FIELDS(EquipShopItem, shop_ui, face, cost, Hidden(buy_finish));
FIELDS(EquipShopUI, equipShopBoxItems, market_text, next_fresh, equipShopItems, equipment_desc, buy_button,
       chosed_cost, Hidden(In(spend_refresh_gob, spend_refresh_button, refresh_cost)));

namespace {

Price EquipmentPriceOf(const BlackStoreVO& row, int32_t amount) {
    return {static_cast<BattleCurrencyType>(row.res_type), amount};
}

EquipOffer OfferOfBox(const PlayerInGameVO& me, int32_t level) {
    const BlackStoreVO* box = ShopConfigManager::Instance().GetEquipmentShopByLevel(level);
    if (!box || box->equipment_probability.empty()) return {};
    EquipOffer offer{.price = EquipmentPriceOf(*box, EquipmentPrices::Box(me, *box)),
                     .command = command::buy_box(level)};
    offer.look.icon = box->icon;
    offer.look.name = TextOf(box->name);
    offer.look.text = TextOf(box->desc);
    offer.look.level = level;
    return offer;
}

EquipOffer OfferOf(const PlayerInGameVO& me, const Equipment& item) {
    const BlackStoreVO* row =
        item ? ShopConfigManager::Instance().GetEquipmentShopByLevel(item->level) : nullptr;
    if (!row) return {};
    return {.look = EquipmentLook::Of(*item),
            .price = EquipmentPriceOf(*row, EquipmentPrices::Item(me, *row)),
            .command = command::buy_equipment(item->smid),
            .item = item};
}

// What the market is about, or when it opens.
std::string MarketText(const PlayerInGameVO& me, bool has_items) {
    const bool is_known = CommandsOf(me.game_mode).Find(command::buy_equipment);
    const auto* battle = dynamic_cast<const CoopData*>(BaseGameDataInBattleManager::Of(me.game_mode));
    if (is_known && battle && !PlayerInGameManager::Instance()->black_store.IsOpen())
        return TextOf("EQUIPMENT_SHOP_PROMPT_1", {std::to_string(battle->BlackStoreWave() - 1)});
    if (!has_items) return TextOf("EQUIP_NO_MARKET");
    const bool is_alone = PlayerInGameManager::Instance()->GetInGamePlayerCount() < 2;
    return TextOf(is_alone ? "EQUIP_OWN_MARKET" : "EQUIP_MARKET");
}

}  // namespace

// ---- an offer

void EquipShopItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&EquipShopItem::Choose>(this);
}

void EquipShopItem::SetData(const EquipOffer& offer, bool is_chosen) {
    command_ = offer.command;
    face->Show(offer.look);
    face->Mark({.chosen = is_chosen});
    cost.SetActive(offer.IsThere());
    cost->Set(offer.price);
    buy_finish.SetActive(!offer.IsThere());
}

void EquipShopItem::Choose() {
    if (!command_.args.empty()) shop_ui->Choose(command_);
}

// ---- all of them

void EquipShopUI::OnShow() {
    chosen_ = command::buy_box(1);
    chosed_cost->is_on_gold = true;
    OwnPlayerView::OnShow();
    Listen(buy_button, Bind<&EquipShopUI::Buy>(this));
    Listen(spend_refresh_button, Bind<&EquipShopUI::SpendRefreshEquipShop>(this));
}

void EquipShopUI::Refresh(const PlayerInGameVO& me) {
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    const auto items = players.black_store.items.GetReadOnlyArray();
    const CommandTable& commands = CommandsOf(me.game_mode);
    const bool has_market = commands.Find(command::buy_equipment) && items.Count() > 0;

    offer_ = {};
    const auto show = [&](const Widget<EquipShopItem>& place, const EquipOffer& offer) {
        if (offer.IsThere() && offer.command == chosen_) offer_ = offer;
        place->SetData(offer, offer.IsThere() && offer.command == chosen_);
    };
    int32_t level = 0;
    for (const auto& box : equipShopBoxItems) {
        const EquipOffer offer = OfferOfBox(me, ++level);
        box.SetActive(offer.IsThere());
        show(box, offer);
    }
    int32_t place = 0;
    for (const auto& item : equipShopItems) {
        const bool is_there = has_market && place < items.Count();
        item.SetActive(is_there);
        if (is_there) show(item, OfferOf(me, items[place]));
        ++place;
    }
    market_text->SetValue(MarketText(me, has_market));
    // The look is empty when another player has bought the item meanwhile: a press on "buy" must not take
    // anything else.
    if (offer_.item) {
        equipment_desc->SetData(offer_.item, -1);
    } else {
        equipment_desc->Show(offer_.look);
    }
    chosed_cost.SetActive(offer_.IsThere());
    // Over a bad line, who sees nothing happen presses again: that isn't for what is chosen by then.
    const OwnPlayer& player = OwnPlayer::Current();
    const bool is_buying = player.IsOnItsWay(command::buy_box) || player.IsOnItsWay(command::buy_equipment);
    buy_button->SetInteractable(chosed_cost->Set(offer_.price) && offer_.IsThere() && !is_buying);
    refresh_price_ = {
        IsMode(me.game_mode, ModeFamily::pve) ? BattleCurrencyType::gold : BattleCurrencyType::soul,
        InGameShopManager::NewStorePrice(me).ToInt()};
    // In the fight against the world boss the market never opens, but its offers can be changed for gold.
    const bool can_refresh = players.black_store.IsOpen() || IsMode(me.game_mode, ModeFamily::pve);
    spend_refresh_gob.SetActive(has_market && can_refresh && commands.Find(command::refresh_equipment_shop));
    spend_refresh_button->SetInteractable(refresh_cost->Set(refresh_price_));
}

void EquipShopUI::OnStep() {
    OwnPlayerView::OnStep();
    if (const PlayerInGameManager* players = PlayerInGameManager::Instance())
        FrameCountdown::On(next_fresh)->Until(players->black_store.NextOffers());
}

void EquipShopUI::Choose(const D2D_CommondVO& command) {
    chosen_ = command;
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void EquipShopUI::Buy() {
    if (!offer_.IsThere() || !OwnPlayer::CanBuy(offer_.price)) return;
    if (!SendCommand(offer_.command)) return;
    if (!offer_.item) return;
    Choose(command::buy_box(1));
    // The second one of a double tap isn't for it.
    engine::Pointer::Current().Forget(buy_button->Object());
}

void EquipShopUI::SpendRefreshEquipShop() {
    if (!OwnPlayer::CanBuy(refresh_price_) || !SendCommand(command::refresh_equipment_shop)) return;
    // The second one of a double tap would pay again for goods that nobody has seen.
    engine::Pointer::Current().Forget(spend_refresh_button->Object());
}

}  // namespace game
