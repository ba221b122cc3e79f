#include "ui/battle/shops/shop_ui.h"

#include <algorithm>
#include <limits>

#include "app/services/sound_play_manager.h"
#include "app/text/game_utils.h"
#include "base/string_data.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

using Code = FrameSyncActionType;

FIELDS(ShopItem, face, cost, level_up, share_button);
FIELDS(ShopUI, Hidden(offers_gob), Hidden(In(cards_gob, shopItems)), Hidden(shop_no_goods));
FIELDS(ShopRefreshButton, refresh_button, refresh_icon, refresh_text, cost);

namespace {

Price PriceOf(const PlayerInGameVO& me, const HeroShopVO& offer) {
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(offer.hero_skin_id);
    const int32_t gold = hero ? HeroPrices::Purchase(me, *hero) : 0;
    return {BattleCurrencyType::gold, offer.half_fare ? gold / 2 : gold};
}

int32_t CheapestHero(const PlayerInGameVO& me) {
    int32_t least = std::numeric_limits<int32_t>::max();
    const auto heroes = me.gve_hero_map.Get();
    for (const int32_t id : heroes->Keys()) {
        if (const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(id))
            least = std::min(least, HeroPrices::Purchase(me, *hero));
    }
    return least == std::numeric_limits<int32_t>::max() ? 0 : least;
}

// They come too seldom to be waited for.
bool IsOrange(int32_t hero_id) {
    constexpr int32_t orange = 2;
    return FieldOf(HeroConfigManager::Instance().GetHeroData(hero_id), &HeroDataVO::colour) == orange;
}

}  // namespace

// ---- a card

void MergeMark::Paint(const engine::Sheet& sheet) {
    sheet.list.Box(sheet.area, engine::look::good, sheet.Size(8));
    sheet.list.Text(tolvi::StringData::Instance().GetString("HERO_CAN_MERGE"), sheet.area,
                    {.size = sheet.Size(engine::look::note_size), .color = engine::look::field},
                    engine::AlignX::Center);
}

void ShopItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&ShopItem::BuyGoods>(this);
    face->held = Bind<&ShopItem::OpenOperation>(this);
    Listen(share_button, Bind<&ShopItem::ShareOffer>(this));
}

void ShopItem::SetData(const HeroShopVO& offer, bool is_shared) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    Object().SetActive(me && !offer.IsEmpty());
    if (!me || offer.IsEmpty()) return;
    if (offer.hero_skin_id != offer_.hero_skin_id) face->ShowCard(offer.hero_skin_id);
    offer_ = offer;
    price_ = PriceOf(*me, offer);
    cost->Set(price_);
    level_up.SetActive(OwnPlayer::MergesWith(offer.hero_skin_id) != -1);
    is_shared_ = is_shared;
    share_button.SetActive(EquipShareUI::IsThere());
    share_button->SetStyle(is_shared ? Button::Style::Main : Button::Style::Row);
}

void ShopItem::BuyGoods() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleHud* hud = BattleHud::Current();
    if (!me || !hud) return;
    if (hud->shopRefreshButton->IsRefreshHero()) return UIUtils::ShowTip("LINEUP_TIPS_2");
    if (!OwnPlayer::CanPay(price_)) return UIUtils::ShowTip("GVE_WARNING_07");
    if (me->HeroBackpackIsFull()) return UIUtils::ShowTip("GVE_WARNING_06");
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_goumaiwujiang);
    if (!SendCommand({static_cast<int32_t>(Code::buy_hero_shop), offer_.hero_skin_id})) return;
    hud->hero_bp_ui->ExpectFrom(engine::Area::Of(Object())->ScreenRect().Center());
}

void ShopItem::OpenOperation() {
    if (const BattleHud* hud = BattleHud::Current())
        hud->ShowHeroDetail(offer_.hero_skin_id, ShopOperationOpenType::hero_shop);
}

void ShopItem::ShareOffer() {
    if (is_shared_ || !SendCommand({static_cast<int32_t>(Code::share_shop_hero), offer_.hero_skin_id}))
        return;
    SoundPlayManager::Instance().PlayFunctionSound(GameUtils::GetRandomValue(
        {SOUND_DEFINE::function_duifangfenxiang1, SOUND_DEFINE::function_duifangfenxiang2}, -1));
}

// ---- all of them

void ShopUI::Refresh(const PlayerInGameVO& me) {
    constexpr float edge = 12, card = 98, gap = 10;
    const auto offers = me.hero_shop.GetReadOnlyArray();
    int shown = 0;
    for (size_t i = 0; i < shopItems.size(); ++i) {
        const auto place = static_cast<int>(i);
        const HeroShopVO offer = place < offers.Count() ? offers[place] : HeroShopVO();
        shopItems[i]->SetData(offer, place == me.shop_share_index);
        if (!offer.IsEmpty()) ++shown;
    }
    is_empty_ = shown == 0;
    has_heroes_ =
        me.heroInBattleSMID.Count() > 0 || me.hero_backpack.GetReadOnlyArray().FindIndex([](int32_t skin) {
            return skin != PlayerInGameVO::empty_place;
        }) != -1;
    if (!cards_gob || is_empty_) return;
    engine::Area& area = *engine::Area::Of(*cards_gob);
    area.SetSize({2 * edge + static_cast<float>(shown) * (card + gap) - gap, area.Size().y});
}

void ShopUI::OnStep() {
    const BattleHud* hud = BattleHud::Current();
    const bool is_covered = hud && hud->heroReplacementUI.Active();
    // Whoever is about to be placed may belong behind the cards.
    const bool is_placing = DragItem::IsDragging() || (hud && hud->shopOperationUI->Slot() != -1);
    cards_gob.SetActive(!is_empty_ && !is_covered && !is_placing);
    offers_gob.SetActive(hud && hud->heroOffersUI->HasOffers());
    shop_no_goods.SetActive(is_empty_ && !has_heroes_);
}

// ---- new ones

void ShopRefreshButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(refresh_button, Bind<&ShopRefreshButton::RefreshOnClick>(this));
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(own), Bind<&ShopRefreshButton::RefreshRecommend>(this));
    next_refresh_time_ = 0;
}

void ShopRefreshButton::OnStep() {
    OwnPlayerView::OnStep();
    if (!IsRefreshHero()) return;
    next_refresh_time_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (!IsRefreshHero()) Draw();
}

bool ShopRefreshButton::AutoRefresh(bool on) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const bool wishes = me && !me->need_heros.Get()->empty();
    const std::vector<int32_t> line_up = me ? me->lineup_hero_info_map.Keys() : std::vector<int32_t>();
    const bool is_rare = !wishes && std::ranges::all_of(line_up, IsOrange);
    if (on && is_rare) UIUtils::ShowTip(line_up.empty() ? "LINEUP_TIPS_1" : "LINEUP_TIPS_3");
    is_auto_ = on && !is_rare;
    next_refresh_time_ = 0;
    if (me) Refresh(*me);
    return is_auto_;
}

// While it goes on by itself, a touch ends that.
void ShopRefreshButton::RefreshOnClick() {
    if (!IsRefreshHero()) return Draw();
    AutoRefresh(false);
    UIUtils::ShowTip("LINEUP_TIPS_4");
}

void ShopRefreshButton::Refresh(const PlayerInGameVO& me) {
    const PopulationShop* level =
        BattleConfigManager::Instance().GetPopulationShopDataByLevel(me.population_level());
    const int32_t amount = me.refresh_shop_is_free ? 0 : me.GetRefreshShopPrice();
    price_ = {};
    if (amount > 0) price_ = {static_cast<BattleCurrencyType>(FieldOf(level, &PopulationShop::type)), amount};
    // Who leads monsters has something better to do.
    const bool is_next = !IsMode(me.game_mode, ModeFamily::jskp) &&
                         OwnPlayer::CanPay({price_.type, price_.amount + CheapestHero(me)}) &&
                         me.hero_shop.GetReadOnlyArray().FindIndex(
                             [](const HeroShopVO& offer) { return !offer.IsEmpty(); }) == -1;
    refresh_button->SetStyle(is_next ? Button::Style::Main : Button::Style::Plain);
    const engine::Color color = is_next ? engine::look::text_on_gold : engine::look::text;
    refresh_icon->SetTint(color);
    refresh_text->SetValue(tolvi::StringData::Instance().GetString(is_auto_ ? "DRAW_ON" : "DRAW_CARDS"));
    refresh_text->SetColor(color);
    cost->is_on_gold = is_next;
    cost->Set(price_);
}

void ShopRefreshButton::Draw() {
    // The battle would count the price and draw nothing.
    if (!OwnPlayer::CanBuy(price_)) {
        AutoRefresh(false);
        return;
    }
    SoundPlayManager::Instance().PlayFunctionSound(GameUtils::GetRandomValue(
        {SOUND_DEFINE::function_shuaxinwujiang1, SOUND_DEFINE::function_shuaxinwujiang2,
         SOUND_DEFINE::function_shuaxinwujiang3},
        -1));
    SendCommand({static_cast<int32_t>(Code::refresh_hero_shop), is_auto_ ? 1 : 0, 0});
}

}  // namespace game
