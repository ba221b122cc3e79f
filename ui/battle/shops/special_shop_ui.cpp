#include "ui/battle/shops/special_shop_ui.h"

#include "app/services/sound_play_manager.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/shops/merge_mark.h"

namespace game {

FIELDS(SpecialShopItem, specialShopUI, face, cost, level_up, operation_button);
FIELDS(SpecialShopUI, In(window_gob, close_button, shopItems, btn_buy));
FIELDS(SpecialShopButton, btn_open_special_shop);

namespace {

Price SpecialPriceOf(const PlayerInGameVO& me, int32_t skin) {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    return {BattleCurrencyType::gold, hero ? HeroPrices::SpecialPurchase(me, *hero) : 0};
}

}  // namespace

// ---- a hero

void SpecialShopItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&SpecialShopItem::OnClickSelect>(this);
    face->held = Bind<&SpecialShopItem::OpenOperation>(this);
    Listen(operation_button, Bind<&SpecialShopItem::OpenOperation>(this));
}

void SpecialShopItem::SetData(int32_t skin, bool is_chosen) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    Object().SetActive(me && skin != -1);
    if (!me || skin == -1) return;
    if (face->Skin() != skin) face->ShowCard(skin);
    face->Mark({.chosen = is_chosen});
    face->marks->Show(skin);
    cost->Set(SpecialPriceOf(*me, skin));
    level_up->Tell(skin);
}

void SpecialShopItem::OnClickSelect() {
    specialShopUI->OnItemSelected(face->Skin());
}

void SpecialShopItem::OpenOperation() {
    if (const BattleHud* hud = BattleHud::Current())
        hud->ShowHeroDetail(face->Skin(), ShopOperationOpenType::hero_shop);
}

// ---- all of them

void SpecialShopUI::OnShow() {
    choose_skin_id_ = -1;
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&SpecialShopUI::Close>(this));
    Listen(btn_buy, Bind<&SpecialShopUI::BuySpecialHero>(this));
}

void SpecialShopUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenLeftPanel(*this);
}

void SpecialShopUI::OnItemSelected(int32_t skin) {
    choose_skin_id_ = skin == choose_skin_id_ ? -1 : skin;
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void SpecialShopUI::Refresh(const PlayerInGameVO& me) {
    const auto offers = me.special_hero_shop.GetReadOnlyArray();
    if (offers.Count() == 0) return Close();
    int32_t place = 0;
    for (const auto& item : shopItems) {
        const int32_t skin = place < offers.Count() ? offers[place] : -1;
        item->SetData(skin, skin == choose_skin_id_);
        ++place;
    }
    btn_buy->SetInteractable(offers.Contains(choose_skin_id_));
}

void SpecialShopUI::BuySpecialHero() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || choose_skin_id_ == -1) return;
    if (me->HeroBackpackIsFull()) return UIUtils::ShowTip("GVE_WARNING_06");
    if (!OwnPlayer::CanBuy(SpecialPriceOf(*me, choose_skin_id_))) return;
    if (!SendCommand(command::buy_special_hero_shop, choose_skin_id_)) return;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_goumaiwujiang);
    Close();
}

// ---- the button

void SpecialShopButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(btn_open_special_shop, [] {
        if (BattleHud* hud = BattleHud::Current()) hud->specialShopUI->Open();
    });
}

void SpecialShopButton::Refresh(const PlayerInGameVO& me) {
    btn_open_special_shop.SetActive(me.special_hero_shop.Count() > 0);
}

}  // namespace game
