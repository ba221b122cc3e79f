#include "ui/battle/shops/shop_ui.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <string>
#include <string_view>
#include <utility>

#include "app/services/sound_play_manager.h"
#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/tutorials/tutorial_events.h"
#include "base/string_data.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/commands/sharing_commands.h"
#include "battle/commands/tutorial_commands.h"
#include "battle/commands/vip_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/players/open_offers.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/sharing_events.h"
#include "config/constants/hero_colour.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/guide_config_manager.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/base/long_press.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/heroes/hero_replacement_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/shops/merge_mark.h"
#include "ui/battle/shops/need_heroes_ui.h"
#include "ui/battle/shops/vip_events.h"

namespace game {

FIELDS(ShopItem, face, cost, level_up, bonus_text, share_button);
FIELDS(ShopUI, Hidden(obj_need), Hidden(In(cards_gob, shopItems, vip_gob)),
       Hidden(In(shop_no_goods, no_goods_text)), Hidden(In(place_gob, place_text)));
FIELDS(ShopVipItem, buy_vip_button, btn_help);
FIELDS(ShopRefreshButton, refresh_button, refresh_icon, refresh_text, cost, odds, Hidden(btn_hero_shop_back));

namespace {

constexpr float opacity_when_paid = 0.5f;  // until the battle answers

Price HeroPriceOf(const PlayerInGameVO& me, const HeroShopVO& offer) {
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

std::string BonusOf(const HeroShopVO& offer) {
    if (offer.IsZaiLaiYIPing()) return "×2";
    const SkinDataVO* partner =
        offer.IsTianXuanZhiRen() ? HeroConfigManager::Instance().GetSkinData(offer.skill_add_fettrs_hero_id)
                                 : nullptr;
    return partner ? engine::Concat('+', tolvi::StringData::Instance().GetString(partner->name)) : "";
}

// Whether an offer is of no use: there is no hero, or one who could neither stand on the field nor make
// anybody there stronger.
bool IsInVain(const PlayerInGameVO& me, const HeroShopVO& offer) {
    if (offer.IsEmpty() || OwnPlayer::HasNoUseFor(offer.hero_skin_id)) return true;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(offer.hero_skin_id);
    return FieldOf(hero, &HeroDataVO::population) > me.population &&
           OwnPlayer::MergesWith(offer.hero_skin_id) == -1;
}

}  // namespace

// ---- a card

void ShopItem::OnShow() {
    BasicUIScreen::OnShow();
    face->tapped = Bind<&ShopItem::BuyGoods>(this);
    face->held = Bind<&ShopItem::OpenOperation>(this);
    Listen(share_button, Bind<&ShopItem::ShareOffer>(this));
}

void ShopItem::OnStep() {
    BasicUIScreen::OnStep();
    const OwnPlayer& player = OwnPlayer::Current();
    const bool is_bought =
        player.AwaitsBattle() && player.IsOnItsWay(command::buy_hero_shop(offer_.hero_skin_id));
    engine::Area::Of(face->Object())->SetOpacity(is_bought ? opacity_when_paid : 1);
}

void ShopItem::SetData(const HeroShopVO& offer, bool is_shared) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    Object().SetActive(me && !offer.IsEmpty());
    if (!me || offer.IsEmpty()) return;
    if (offer.hero_skin_id != offer_.hero_skin_id) face->ShowCard(offer.hero_skin_id);
    offer_ = offer;
    price_ = HeroPriceOf(*me, offer);
    cost->Set(price_);
    cost.SetActive(price_.amount > 0);
    face->marks->Show(offer.hero_skin_id);
    level_up->Tell(offer.hero_skin_id);
    bonus_text->SetValue(BonusOf(offer));
    is_shared_ = is_shared;
    share_button.SetActive(Mates::CanShare());
    share_button->SetStyle(is_shared ? Button::Style::Main : Button::Style::Row);
}

void ShopItem::BuyGoods() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleHud* hud = BattleHud::Current();
    if (!me || !hud) return;
    if (hud->shopRefreshButton->IsRefreshHero()) return UIUtils::ShowTip("LINEUP_TIPS_2");
    if (!OwnPlayer::CanPay(price_)) return UIUtils::ShowTip(OwnPlayer::NoGold());
    if (me->HeroBackpackIsFull()) return UIUtils::ShowTip("GVE_WARNING_06");
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_goumaiwujiang);
    if (!SendCommand(command::buy_hero_shop, offer_.hero_skin_id)) return;
    hud->hero_bp_ui->ExpectFrom(engine::Area::Of(Object())->ScreenRect().Center());
    EVENT_DEFINE::BATTLE_MOUSE_DOWN.Raise();
    EVENT_DEFINE::BATTLE_MOUSE_UP.Raise(false, true);
}

void ShopItem::OpenOperation() {
    if (const BattleHud* hud = BattleHud::Current())
        hud->ShowHeroDetail(offer_.hero_skin_id, ShopOperationOpenType::hero_shop);
}

void ShopItem::ShareOffer() {
    if (is_shared_ || !SendCommand(command::share_shop_hero, offer_.hero_skin_id)) return;
    SoundPlayManager::Instance().PlayFunctionSound(GameUtils::GetRandomValue(
        {SOUND_DEFINE::function_duifangfenxiang1, SOUND_DEFINE::function_duifangfenxiang2}, -1));
}

// ---- what others have

bool ShopVipItem::IsOnOffer(const PlayerInGameVO& me) {
    const auto function =
        BattleUserDBManager::Instance().GetBattleFunctionByType(ButtonFunctionType::PRIVILEGE_HERO);
    return static_cast<int32_t>(OpenOffers(me).size()) < me.hero_shop.Count() &&
           function.state != ButtonFunctionValue::HIDE && CommandsOf(me.game_mode).Find(command::buy_vip);
}

void ShopVipItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(buy_vip_button, [] {
        const bool is_lesson = BattleUserDBManager::Instance().userDB.current_game_mode == GameMode::tutorial;
        is_lesson ? UIUtils::ShowTip("SYSTEM_TIPS_117") : EVENT_DEFINE::OPEN_BATTLE_BUY_VIP.Raise();
    });
    Listen(btn_help, Bind<&ShopVipItem::BtnClickHelp>(this));
}

void ShopVipItem::BtnClickHelp() const {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    if (const BattleHud* hud = BattleHud::Current()) {
        const int32_t more = ShopConfigManager::Instance().GetVipPrivilegeHeroShopNum();
        hud->Explain(texts.GetString("SHOP_VIP_PLACE"),
                     texts.GetString("SHOP_VIP_HELP", {std::to_string(more)}), "icon/crown", btn_help);
    }
}

// ---- all of them

void ShopUI::OnShow() {
    OwnPlayerView::OnShow();
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::REFRESH_PLAYER_SHOP(own), Bind<&ShopUI::BackBigShop>(this));
    // A mate has taken a hero from this shop, which takes away all others, too.
    Listen(EVENT_DEFINE::BUY_SHARE_HERO(own), Bind<&ShopUI::BackBigShop>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, Bind<&ShopUI::PressField>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_UP, Bind<&ShopUI::ReleaseField>(this));
}

// A touch puts the cards away, unless it has just brought them back. Who has only looked around, by pulling
// the field, has them again; and who buys sees them until the battle has answered.
void ShopUI::ReleaseField(bool is_pulled, bool is_purchase) {
    if (std::exchange(is_pressed_, false) && !is_pulled && !is_purchase) HideShopUI();
}

void ShopUI::Refresh(const PlayerInGameVO& me) {
    constexpr float edge = 8, card = 98, gap = 4;
    const std::vector<HeroShopVO> offers = OpenOffers(me);
    int shown = 0;
    for (size_t i = 0; i < shopItems.size(); ++i) {
        const HeroShopVO offer = i < offers.size() ? offers[i] : HeroShopVO();
        shopItems[i]->SetData(offer, static_cast<int>(i) == me.shop_share_index);
        if (!offer.IsEmpty()) ++shown;
    }
    is_empty_ = shown == 0;
    has_wishes_ = !me.need_heros.Get()->empty();
    vip_gob.SetActive(ShopVipItem::IsOnOffer(me));
    if (vip_gob.Active()) ++shown;
    no_goods_text->SetValue(
        tolvi::StringData::Instance().GetString("SHOP_IS_EMPTY", {std::to_string(offers.size())}));
    const bool fights = me.heroInBattleSMID.Count() > 0;
    const auto is_hero = [](int32_t skin) { return skin != PlayerInGameVO::empty_place; };
    const bool has_cards = me.hero_backpack.GetReadOnlyArray().FindIndex(is_hero) != -1;
    has_heroes_ = fights || has_cards;
    // A player who leads monsters places no heroes.
    has_to_place_ = has_cards && !fights && !IsMode(me.game_mode, ModeFamily::jskp);
    if (!cards_gob || is_empty_) return;
    engine::Area& area = *engine::Area::Of(*cards_gob);
    area.SetSize({2 * edge + static_cast<float>(shown) * (card + gap) - gap, area.Size().y});
}

void ShopUI::OnStep() {
    const BattleHud* hud = BattleHud::Current();
    const bool is_covered = hud && (hud->heroReplacementUI.Active() || hud->HasCardsCovered());
    // The cards make room while a hero is being placed, as his pad may lie behind them.
    const bool is_placing = DragItem::IsDragging();
    cards_gob.SetActive(IsOpening() && !is_pressed_ && !is_covered && !is_placing);
    obj_need.SetActive(has_wishes_ && cards_gob.Active());
    shop_no_goods.SetActive(is_empty_ && !has_heroes_);
    place_gob.SetActive(has_to_place_ && !cards_gob.Active() && !is_covered && !is_placing &&
                        !PlacingView::Instance().IsAwaiting());
}

// ---- new ones

void OddsStripe::Show(const std::vector<int32_t>& percents) {
    if (percents_ == percents) return;
    percents_ = percents;
    Repaint();
}

void OddsStripe::Paint(const engine::Sheet& sheet) {
    const float whole = sheet.area.width / 100;
    engine::Rect part = sheet.area;
    for (size_t colour = 0; colour < std::min(percents_.size(), engine::look::quality.size()); ++colour) {
        part.width = whole * static_cast<float>(percents_[colour]);
        if (part.width <= 0) continue;
        sheet.list.Box(part, engine::look::quality[colour], sheet.Size(2));
        part.x += part.width;
    }
}

void ShopRefreshButton::OnShow() {
    odds_level_ = -1;
    OwnPlayerView::OnShow();
    LongPress::On(refresh_button)->held = Bind<&ShopRefreshButton::TellOdds>(this);
    Listen(refresh_button, Bind<&ShopRefreshButton::RefreshOnClick>(this));
    Listen(btn_hero_shop_back, [] {
        BattleHud* hud = BattleHud::Current();
        if (!hud) return;
        hud->shop_new_ui->BackBigShop();
        hud->CloseLeftPanel();
    });
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    Listen(EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(own), Bind<&ShopRefreshButton::RefreshRecommend>(this));
    Listen(EVENT_DEFINE::REFRESH_PLAYER_SHOP(own), Bind<&ShopRefreshButton::AskForOdds>(this));
    Listen(EVENT_DEFINE::GUIDE_SET_HERO_SHOP, Bind<&ShopRefreshButton::GuideSetHerpShop>(this));
    next_refresh_time_ = 0;
    controlRefreshHero.clear();
}

void ShopRefreshButton::GuideSetHerpShop(const std::string& id) {
    if (const GuideSetHeroShopVO* heroes = GuideConfigManager::Instance().GetSetHeroShopDataByID(id))
        controlRefreshHero = heroes->hero_id;
}

void ShopRefreshButton::OnStep() {
    OwnPlayerView::OnStep();
    const BattleHud* hud = BattleHud::Current();
    btn_hero_shop_back.SetActive(hud && hud->shop_new_ui->IsAway());
    const bool is_aside = hud && hud->HasLeftPanel();
    const bool rests = IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::angels) &&
                       !AngleAndDemonGameDataInBattleManager::Instance().IsReadyState();
    engine::Area::Of(refresh_button->Object())->SetOpacity(IsDrawing() ? opacity_when_paid : 1);
    const bool was_aside = std::exchange(is_aside_, is_aside), has_rested = std::exchange(rests_, rests);
    if (was_aside != is_aside || has_rested != rests) {
        if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
    }
    if (!IsRefreshHero() || rests) return;
    next_refresh_time_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (!IsRefreshHero()) Draw();
}

// Whether the hero is among the player's cards, and draws stop for him.
bool ShopRefreshButton::IsDrawn(const PlayerInGameVO& me, int32_t hero) const {
    const auto is_he = [&](int32_t card) { return HeroUtils::IsSameHero(card, hero); };
    if (IsPassedOver(me, hero)) return false;
    const auto is_offer = [&](const HeroShopVO& offer) {
        return !offer.IsEmpty() && is_he(offer.hero_skin_id);
    };
    return cards_.empty() ||  // not known yet
           std::ranges::any_of(cards_, [&](const auto& tier) { return std::ranges::any_of(tier, is_he); }) ||
           std::ranges::any_of(OpenOffers(me), is_offer);
}

// Without anybody to wait for, the shop would draw until all money is spent.
std::string_view ShopRefreshButton::WhyNotAuto(const PlayerInGameVO& me) const {
    const auto is_in_vain = [&](int32_t hero) { return !IsDrawn(me, hero); };
    const auto all_wishes = me.need_heros.Get();
    std::vector<int32_t> wishes(all_wishes->begin(), all_wishes->end());
    std::erase_if(wishes, is_in_vain);
    if (!wishes.empty()) {
        const bool can_come = std::ranges::any_of(
            wishes, [&](int32_t hero) { return ItemAt(odds->Percents(), HeroUtils::ColourOf(hero)) > 0; });
        return can_come ? "" : "LINEUP_TIPS_5";  // with more room for heroes
    }
    std::vector<int32_t> line_up = me.lineup_hero_info_map.Keys();
    std::erase_if(line_up, is_in_vain);
    if (line_up.empty()) return all_wishes->empty() ? "LINEUP_TIPS_1" : "LINEUP_TIPS_6";
    // Heroes of the rarest colour come too seldom to be waited for.
    const auto is_orange = [](int32_t hero) { return HeroUtils::ColourOf(hero) == HeroColour::orange; };
    return std::ranges::all_of(line_up, is_orange) ? "LINEUP_TIPS_3" : "";
}

bool ShopRefreshButton::AutoRefresh(bool on) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const std::string_view why_not = me && on ? WhyNotAuto(*me) : "";
    if (!why_not.empty()) UIUtils::ShowTip(why_not);
    is_auto_ = me && on && why_not.empty();
    next_refresh_time_ = 0;
    if (me) Refresh(*me);
    return is_auto_;
}

// While the shop draws by itself, a touch ends that.
void ShopRefreshButton::RefreshOnClick() {
    if (IsRefreshHero()) {
        AutoRefresh(false);
        return UIUtils::ShowTip("LINEUP_TIPS_4");
    }
    BattleHud* hud = BattleHud::Current();
    if (Draw() && hud) hud->CloseLeftPanel();
}

// Whether the player would have neither a hero nor the money for one after this draw, and so couldn't go on.
bool ShopRefreshButton::IsLastGold() const {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || me->heroInBattleSMID.Count() > 0 || price_.type != BattleCurrencyType::gold) return false;
    const auto is_hero = [](int32_t skin) { return skin != PlayerInGameVO::empty_place; };
    const std::vector<HeroShopVO> offers = OpenOffers(*me);
    const auto can_buy = [&](const HeroShopVO& offer) {
        return !offer.IsEmpty() && OwnPlayer::CanPay(HeroPriceOf(*me, offer));
    };
    return me->hero_backpack.GetReadOnlyArray().FindIndex(is_hero) == -1 &&
           std::any_of(offers.begin(), offers.end(), can_buy) &&
           !OwnPlayer::CanPay({price_.type, price_.amount + CheapestHero(*me)});
}

void ShopRefreshButton::Refresh(const PlayerInGameVO& me) {
    // His last wish may have been fulfilled, or taken back.
    if (is_auto_ && !WhyNotAuto(me).empty()) {
        is_auto_ = false;
        next_refresh_time_ = 0;
    }
    const PopulationShop* level =
        BattleConfigManager::Instance().GetPopulationShopDataByLevel(me.population_level());
    const int32_t amount = me.refresh_shop_is_free ? 0 : me.GetRefreshShopPrice();
    price_ = {};
    if (amount > 0) price_ = {static_cast<BattleCurrencyType>(FieldOf(level, &PopulationShop::type)), amount};
    const std::vector<HeroShopVO> offers = OpenOffers(me);
    const bool are_in_vain = std::all_of(offers.begin(), offers.end(),
                                         [&](const HeroShopVO& offer) { return IsInVain(me, offer); });
    // The button isn't highlighted where players lead monsters, as they have better uses for gold, nor in
    // raids, where they need it.
    const bool is_next = !is_aside_ && !rests_ &&
                         !IsMode(me.game_mode, ModeFamily::jskp | ModeFamily::raid) &&
                         OwnPlayer::CanPay({price_.type, price_.amount + CheapestHero(me)}) && are_in_vain;
    refresh_button->SetStyle(is_next ? Button::Style::Main : Button::Style::Plain);
    const engine::Color color = is_next ? engine::look::text_on_gold : engine::look::text;
    refresh_icon->SetTint(color);
    refresh_text->SetValue(tolvi::StringData::Instance().GetString(rests_     ? "DRAW_NEXT_ROUND"
                                                                   : is_auto_ ? "DRAW_ON"
                                                                              : "DRAW_CARDS"));
    refresh_button->SetInteractable(!rests_);
    cost.SetActive(!rests_);
    refresh_text->SetColor(color);
    cost->is_on_gold = is_next;
    cost->Set(price_);
    if (std::exchange(odds_level_, me.population_level()) != me.population_level()) AskForOdds();
    if (portraits_.empty()) KeepPortraits(me);
}

void ShopRefreshButton::AskForOdds() {
    OwnPlayer::AskForCards([self = engine::Ref(this)](const OwnPlayer::Cards& cards) {
        if (self) self->ShowOdds(cards);
    });
}

void ShopRefreshButton::ShowOdds(const std::vector<std::vector<int32_t>>& cards) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    cards_ = cards;
    const int32_t level =
        me->population_level() + me->GetBuffValue(TriggerBuffType::store_hero_level_up).ToInt();
    odds->Show(
        ChancesWith(cards, BattleConfigManager::Instance().GetHeroStep(
                               level, static_cast<int32_t>(ItemAt(cards, HeroColour::orange).size()))));
}

void ShopRefreshButton::KeepPortraits(const PlayerInGameVO& me) {
    const auto heroes = me.gve_hero_map.Get();
    for (const int32_t hero : heroes->Keys()) {
        const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(me.GetCurrentHeroIDBySkinID(hero));
        const auto [portrait, is_new] = portraits_.try_emplace(hero, FieldOf(skin, &SkinDataVO::icon));
        if (is_new) portrait->second.Want({});
    }
}

void ShopRefreshButton::TellOdds() const {
    const BattleHud* hud = BattleHud::Current();
    if (!hud || !odds) return;
    static constexpr std::string_view colours[] = {"WISH_BLUE", "WISH_PURPLE", "WISH_ORANGE", "WISH_RED"};
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const std::vector<int32_t>& percents = odds->Percents();
    std::string text;
    for (size_t colour = 0; colour < std::min(percents.size(), std::size(colours)); ++colour) {
        if (percents[colour] <= 0) continue;
        text += QualityColors::GetColorStr(
            QualityColors::GetHeroColor(static_cast<int32_t>(colour)),
            engine::Concat(texts.GetString(colours[colour]), ' ', percents[colour], "%  "));
    }
    hud->Explain(texts.GetString("DRAW_ODDS"), text, "icon/card_draw", refresh_button);
}

bool ShopRefreshButton::IsDrawing() const {
    const OwnPlayer& player = OwnPlayer::Current();
    return player.AwaitsBattle() && player.IsOnItsWay(command::refresh_hero_shop(is_auto_, false));
}

bool ShopRefreshButton::Draw() {
    if (IsLastGold()) {
        UIUtils::ShowTip("DRAW_LAST_GOLD");
        return false;
    }
    // The battle would count the price although nothing is drawn.
    if (!OwnPlayer::CanBuy(price_)) {
        AutoRefresh(false);
        return false;
    }
    SoundPlayManager::Instance().PlayFunctionSound(GameUtils::GetRandomValue(
        {SOUND_DEFINE::function_shuaxinwujiang1, SOUND_DEFINE::function_shuaxinwujiang2,
         SOUND_DEFINE::function_shuaxinwujiang3},
        -1));
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    if (battle.userDB.is_single_prologue() && !controlRefreshHero.empty()) {
        return SendCommand(command::tutorial_set_shop, battle.current_session_id.Get(),
                           std::exchange(controlRefreshHero, {}));
    }
    return SendCommand(command::refresh_hero_shop, is_auto_, false);
}

}  // namespace game
