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
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_events.h"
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
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "engine/ui/pointer.h"
#include "ui/base/drag_item.h"
#include "ui/base/long_press.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/heroes/hero_replacement_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/shops/merge_mark.h"
#include "ui/battle/shops/need_heroes_ui.h"
#include "ui/battle/shops/vip_events.h"

namespace game {

FIELDS(ShopItem, face, cost, level_up, bonus_text, share_button, operation_button);
FIELDS(ShopUI, Hidden(obj_need), Hidden(In(cards_gob, shopItems, vip_gob)),
       Hidden(In(shop_no_goods, no_goods_text)), Hidden(In(place_gob, place_text)), auto_toggle,
       filter_full_star);
FIELDS(ShopVipItem, face, buy_vip_button, btn_help);
FIELDS(ShopRefreshButton, refresh_button, refresh_icon, refresh_text, cost, odds, odds_text,
       Hidden(btn_hero_shop_back));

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
    return partner ? engine::Concat('+', TextOf(partner->name)) : "";
}

// Beside a companion, cards are only bought.
bool IsLesson() {
    return BattleUserDBManager::Instance().userDB.current_game_mode == GameMode::tutorial;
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
    Listen(operation_button, Bind<&ShopItem::OpenOperation>(this));
    operation_button.SetActive(!IsLesson());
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
    if (offer.hero_skin_id != offer_.hero_skin_id) {
        // A finger that lies there meant the one before. Who touches the card from now on has seen this one.
        if (engine::Display::Current().CurrentInput().held) engine::Pointer::Current().Forget(Object());
        face->ShowCard(offer.hero_skin_id);
    }
    offer_ = offer;
    price_ = HeroPriceOf(*me, offer);
    cost->Set(price_);
    cost.SetActive(price_.amount > 0);
    face->marks->Show(offer.hero_skin_id);
    level_up->Tell(offer.hero_skin_id);
    bonus_text->SetValue(BonusOf(offer));
    is_shared_ = is_shared;
    share_button.SetActive(BattleUserDBManager::Instance().userDB.CanShare());
    share_button->SetStyle(is_shared ? Button::Style::Main : Button::Style::Row);
}

void ShopItem::BuyGoods() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleHud* hud = BattleHud::Current();
    if (!me || !hud) return;
    if (hud->shop_new_ui->IsRefreshHero()) return UIUtils::ShowTip("LINEUP_TIPS_2");
    if (!OwnPlayer::CanPay(price_)) return UIUtils::ShowTip(OwnPlayer::NoGold());
    if (me->HeroBackpackIsFull()) return UIUtils::ShowTip("GVE_WARNING_06");
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_goumaiwujiang);
    if (!SendCommand(command::buy_hero_shop, offer_.hero_skin_id)) return;
    hud->hero_bp_ui->ExpectFrom(engine::Area::Of(Object())->ScreenRect().Center());
    EVENT_DEFINE::BATTLE_MOUSE_DOWN.Raise();
    EVENT_DEFINE::BATTLE_MOUSE_UP.Raise(false, true);
}

void ShopItem::OpenOperation() {
    const BattleHud* hud = BattleHud::Current();
    if (hud && !IsLesson()) hud->ShowHeroDetail(offer_.hero_skin_id, ShopOperationOpenType::hero_shop);
}

void ShopItem::ShareOffer() {
    if (is_shared_ || !SendCommand(command::share_shop_hero, offer_.hero_skin_id)) return;
    SoundPlayManager::Instance().PlayFunctionSound(GameUtils::GetRandomValue(
        {SOUND_DEFINE::function_duifangfenxiang1, SOUND_DEFINE::function_duifangfenxiang2}, -1));
}

// ---- what others have

void ShopVipItem::SetData(const PlayerInGameVO& me) {
    const bool is_used = BattleUserDBManager::Instance().HasFunction(ButtonFunctionType::PRIVILEGE_HERO);
    const auto offers = me.hero_shop.GetReadOnlyArray();
    const auto place = static_cast<int32_t>(OpenOffers(me).size());
    const int32_t skin = place < offers.Count() ? offers[place].hero_skin_id : -1;
    Object().SetActive(skin != -1 && is_used && CommandsOf(me.game_mode).Find(command::buy_vip));
    if (skin != -1) face->ShowCard(skin);
}

void ShopVipItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(buy_vip_button, [] {
        IsLesson() ? UIUtils::ShowError(TextOf("SYSTEM_TIPS_117"))
                   : EVENT_DEFINE::OPEN_BATTLE_BUY_VIP.Raise();
    });
    Listen(btn_help, Bind<&ShopVipItem::BtnClickHelp>(this));
}

void ShopVipItem::BtnClickHelp() const {
    if (const BattleHud* hud = BattleHud::Current()) {
        const int32_t more = ShopConfigManager::Instance().GetVipPrivilegeHeroShopNum();
        hud->Explain(TextOf("SHOP_VIP_PLACE"), TextOf("SHOP_VIP_HELP", {std::to_string(more)}), "icon/crown",
                     btn_help);
    }
}

// ---- all of them

void ShopUI::OnShow() {
    OwnPlayerView::OnShow();
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    // Who has put the cards away looks at the field while the shop draws by itself.
    Listen(EVENT_DEFINE::REFRESH_PLAYER_SHOP(own), engine::Callback<void()>([this] {
               if (!IsAuto()) BackBigShop();
           }));
    // A mate has taken a hero from this shop, which takes away all others, too.
    Listen(EVENT_DEFINE::BUY_SHARE_HERO(own), Bind<&ShopUI::BackBigShop>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, Bind<&ShopUI::PressField>(this));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_UP, Bind<&ShopUI::ReleaseField>(this));
    Listen(EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(own), Bind<&ShopUI::RefreshRecommend>(this));
    Listen(auto_toggle, Bind<&ShopUI::AutoRefresh>(this));
    Listen(filter_full_star, Bind<&ShopUI::FilterFullStar>());
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    // The shop waits for heroes of a line-up, and nobody brings one into sieges and raids.
    constexpr uint32_t without = ModeFamily::jskp | ModeFamily::bsyz | ModeFamily::raid;
    const bool may_wait =
        !IsMode(battle.userDB.current_game_mode, without) && battle.HasFunction(ButtonFunctionType::WISH);
    auto_toggle.SetActive(may_wait);
    filter_full_star.SetActive(may_wait);
}

// A touch puts the cards away, unless it has just brought them back. Who has only looked around, by pulling
// the field, has them again; and who buys sees them until the battle has answered.
void ShopUI::ReleaseField(bool is_pulled, bool is_purchase) {
    if (std::exchange(is_pressed_, false) && !is_pulled && !is_purchase) HideShopUI();
}

bool ShopUI::IsAway() const {
    const BattleHud* hud = BattleHud::Current();
    return Object().Active() && !is_empty_ && (is_away_ || (hud && hud->HasCardsCovered()));
}

void ShopUI::AutoRefresh(bool on) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const bool waits_for_nobody = on && me && me->lineup_hero_info_map.Count() == 0;
    if (waits_for_nobody) UIUtils::ShowTip("LINEUP_TIPS_1");
    auto_toggle->SetOnSilently(on && !waits_for_nobody);
    if (!on) RefreshRecommend(-1);
}

void ShopUI::RefreshRecommend(float refresh_time) {
    is_refreshing_ = IsAuto() && refresh_time > 0;
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void ShopUI::FilterFullStar(bool on) {
    SendCommand(command::update_filter_full_star, on);
}

void ShopUI::Refresh(const PlayerInGameVO& me) {
    constexpr float edge = 8, card = 98, gap = 4;
    if (!OwnPlayer::Current().IsOnItsWay(command::update_filter_full_star))
        filter_full_star->SetOnSilently(me.is_filter);
    if (is_refreshing_ && !is_empty_) return;
    const std::vector<HeroShopVO> offers = OpenOffers(me);
    int shown = 0;
    for (size_t i = 0; i < shopItems.size(); ++i) {
        const HeroShopVO offer = i < offers.size() ? offers[i] : HeroShopVO();
        shopItems[i]->SetData(offer, static_cast<int>(i) == me.shop_share_index);
        if (!offer.IsEmpty()) ++shown;
    }
    is_empty_ = shown == 0;
    vip_gob->SetData(me);
    if (vip_gob.Active()) ++shown;
    no_goods_text->SetValue(TextOf("SHOP_IS_EMPTY", {std::to_string(offers.size())}));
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
    obj_need.SetActive(cards_gob.Active());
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
    btn_hero_shop_back->SetStyle(is_aside ? Button::Style::Plain : Button::Style::Main);
    const bool rests = IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::angels) &&
                       !AngleAndDemonGameDataInBattleManager::Instance().IsReadyState();
    engine::Area::Of(refresh_button->Object())->SetOpacity(IsDrawing() ? opacity_when_paid : 1);
    const bool was_aside = std::exchange(is_aside_, is_aside), has_rested = std::exchange(rests_, rests);
    if (was_aside != is_aside || has_rested != rests) {
        if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
    }
    const bool awaits_next = hud && hud->shop_new_ui->IsRefreshHero();
    if (next_refresh_time_ <= 0) {
        // The battle says nothing when it refuses a draw, or answers while it catches up on frames.
        if (awaits_next && !IsDrawing())
            EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(BattleUserDBManager::Instance().current_session_id)
                .Raise(-1.0F);
        return;
    }
    if (rests) return;
    next_refresh_time_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (next_refresh_time_ <= 0 && awaits_next) Draw();
}

void ShopRefreshButton::RefreshOnClick() {
    BattleHud* hud = BattleHud::Current();
    if (Draw() && hud) hud->CloseLeftPanel();
}

void ShopRefreshButton::Refresh(const PlayerInGameVO& me) {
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
    refresh_text->SetValue(TextOf(rests_ ? "DRAW_NEXT_ROUND" : "DRAW_CARDS"));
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
    const int32_t level =
        me->population_level() + me->GetBuffValue(TriggerBuffType::store_hero_level_up).ToInt();
    odds->Show(
        ChancesWith(cards, BattleConfigManager::Instance().GetHeroStep(
                               level, static_cast<int32_t>(ItemAt(cards, HeroColour::orange).size()))));
    std::string numbers;
    for (int32_t colour = 0; const int32_t percent : odds->Percents()) {
        numbers += numbers.empty() ? "" : " ";
        numbers +=
            QualityColors::GetColorStr(QualityColors::GetHeroColor(colour++), engine::Concat(percent, '%'));
    }
    odds_text->SetValue(numbers);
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
    const std::vector<int32_t>& percents = odds->Percents();
    std::string text;
    for (size_t colour = 0; colour < std::min(percents.size(), std::size(colours)); ++colour) {
        if (percents[colour] <= 0) continue;
        text +=
            QualityColors::GetColorStr(QualityColors::GetHeroColor(static_cast<int32_t>(colour)),
                                       engine::Concat(TextOf(colours[colour]), ' ', percents[colour], "%  "));
    }
    hud->Explain(TextOf("DRAW_ODDS"), text, "icon/card_draw", refresh_button);
}

bool ShopRefreshButton::IsDrawing() {
    const BattleHud* hud = BattleHud::Current();
    const OwnPlayer& player = OwnPlayer::Current();
    return hud && player.AwaitsBattle() &&
           player.IsOnItsWay(command::refresh_hero_shop(hud->shop_new_ui->IsAuto(), false));
}

bool ShopRefreshButton::Draw() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleHud* hud = BattleHud::Current();
    if (!me || !hud) return false;
    const auto refuse = [](std::string_view why) {
        UIUtils::ShowTip(why);
        return false;
    };
    const double now = engine::Runtime::Current().Clock().total;
    if (now < taught_until_) return false;
    const bool is_auto = hud->shop_new_ui->IsAuto();
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    // The battle would count the price although nothing is drawn.
    if (!OwnPlayer::CanPay(price_)) {
        if (is_auto) {
            const int32_t own = battle.current_session_id;
            hud->shop_new_ui->AutoRefresh(false);
            EVENT_DEFINE::REFRESH_RECOMMEND_HEROES(own).Raise(-1.0F);
            EVENT_DEFINE::REFRESH_PLAYER_SHOP(own).Raise();
            EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(own).Raise();
        }
        return refuse("WARNING_01");
    }
    SoundPlayManager::Instance().PlayFunctionSound(GameUtils::GetRandomValue(
        {SOUND_DEFINE::function_shuaxinwujiang1, SOUND_DEFINE::function_shuaxinwujiang2,
         SOUND_DEFINE::function_shuaxinwujiang3},
        -1));
    if (is_auto && next_refresh_time_ > 0) return refuse("LINEUP_TIPS_4");
    // Heroes of this colour come too seldom to be waited for.
    const auto is_orange = [](int32_t hero) { return HeroUtils::ColourOf(hero) == HeroColour::orange; };
    if (is_auto && std::ranges::all_of(me->lineup_hero_info_map.Keys(), is_orange))
        return refuse("LINEUP_TIPS_3");
    if (battle.userDB.is_single_prologue() && !controlRefreshHero.empty()) {
        taught_until_ = now + 1;
        return SendCommand(command::tutorial_set_shop, battle.current_session_id.Get(),
                           std::exchange(controlRefreshHero, {}));
    }
    return SendCommand(command::refresh_hero_shop, is_auto, false);
}

}  // namespace game
