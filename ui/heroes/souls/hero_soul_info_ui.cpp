#include "ui/heroes/souls/hero_soul_info_ui.h"

#include <algorithm>

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/heroes.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/heroes/souls/hero_soul_buff_refine_ui.h"
#include "ui/heroes/souls/hero_soul_prices.h"
#include "ui/heroes/souls/soul_events.h"

namespace game {

FIELDS(HeroSoulInfoUI, name_text, base_buff_text, score_text, score_bar, item_gob, shootUI,
       In(keeps_gob, lock_cost_item), btn_buff_refine, btn_refine, refine_cost_item, btn_disrefine,
       btn_unlock_soul, unlock_soul_cost_1_item, unlock_soul_cost_2_item);

namespace {

constexpr int32_t red = 4;

// The setting with the price of the second, third or fourth place.
const SystemVO* SettingOfPlace(int32_t place) {
    constexpr SYSTEMCONFIG_ID settings[] = {SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_0,
                                            SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_1,
                                            SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_2};
    return place >= 1 && place <= std::ssize(settings) ? Setting(settings[place - 1]) : nullptr;
}
const ItemRewardConfigVO* PriceOf(SYSTEMCONFIG_ID id) {
    const SystemVO* setting = Setting(id);
    return setting ? RowAt(setting->item_rewards, 0) : nullptr;
}

// How many of which items the player lacks for this price; empty when he has enough.
std::vector<ItemSimpleInfo> Missing(SYSTEMCONFIG_ID id, int32_t times) {
    std::vector<ItemSimpleInfo> all;
    const SystemVO* setting = Setting(id);
    if (!setting) return all;
    for (const ItemRewardConfigVO& price : setting->item_rewards) {
        const int32_t missing = price.count * times - Store<Backpack>().GetItemNumByConfigyID(price.id);
        if (missing > 0) all.push_back({price.id, missing});
    }
    return all;
}

}  // namespace

void HeroSoulInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    locks_.Forget();
    Listen(btn_refine, Bind<&HeroSoulInfoUI::RefineBtnClick>(this));
    Listen(btn_disrefine, Bind<&HeroSoulInfoUI::RefineDisBtnClick>(this));
    Listen(btn_unlock_soul, Bind<&HeroSoulInfoUI::UnlockSoulBtnClick>(this));
    Listen(btn_buff_refine, Bind<&HeroSoulInfoUI::OpenBuffRefine>(this));
    Listen(EVENT_DEFINE::ITEM_REFRESHUI, Bind<&HeroSoulInfoUI::UpdateCostInfo>(this));
    Listen(EVENT_DEFINE::HERO_SOUL_REFRESH_DATA, Bind<&HeroSoulInfoUI::Refill>(this));
    Listen(S2C_MESSAGE_TYPE::HERO_SOUL_REFINE, Bind<&HeroSoulInfoUI::TakeRefined>(this));
    for (const auto& refused :
         {S2C_MESSAGE_TYPE::HERO_SOUL_REFINE_ERROR, S2C_MESSAGE_TYPE::HERO_SOUL_LOCK_ERROR,
          S2C_MESSAGE_TYPE::HERO_SOUL_UNLOCK_ERROR, S2C_MESSAGE_TYPE::HERO_SOUL_SLOT_UNLOCK_ERROR})
        Listen(refused, Bind<&HeroSoulInfoUI::TakeRefusal>(this));
}

void HeroSoulInfoUI::OnHide() {
    shootUI->ClearChoose();
    HallScreens::Close<HeroSoulBuffUnlockUI>();
    HallScreens::Close<HeroSoulBuffRefineUI>();
    BasicUIScreen::OnHide();
}

void HeroSoulInfoUI::SetData(int32_t soul_id, int32_t index) {
    if (soul_id != soul_id_ || index != soul_index_) {
        shootUI->ClearChoose();
        locks_.Forget();
    }
    soul_id_ = soul_id;
    soul_index_ = index;
    const HeroSoulVO* soul = soul_id > 0 ? CardConfigManager::Instance().GetHeroSoulVO(soul_id) : nullptr;
    if (!soul) return;
    hero_id_ = soul->hero_id;
    const HeroSoulInfoItem* known = Store<HeroCollection>().GetHeroSoulInfo(hero_id_, index);
    is_known_ = known != nullptr;
    state_ = SoulState::Of(known);
    if (!locks_.IsOpen()) {  // else the player's last choice isn't there yet
        lock_buff_list_.clear();
        for (int32_t place = 0; place < soul->trigger_num; ++place) {
            if ((static_cast<uint32_t>(state_.locked) >> place & 1) != 0) lock_buff_list_.push_back(place);
        }
    }
    name_text->SetValue(TextOf(soul->name));
    constexpr int32_t best = 1000;
    const int32_t most = std::max(soul->trigger_num, 1) * best;
    score_text->SetValue(std::to_string(state_.Score()));
    score_bar->SetValue(static_cast<float>(state_.Score()) / static_cast<float>(most));
    ShowPlaces();
    ShowSlot();
    UpdateCostInfo();
}

bool HeroSoulInfoUI::IsOpen(int32_t index) const {
    return (static_cast<uint32_t>(state_.open) >> index & 1) != 0;
}
bool HeroSoulInfoUI::IsLock(int32_t index) const {
    return Has(lock_buff_list_, index);
}

void HeroSoulInfoUI::ShowPlaces() {
    std::vector<HeroSoulBuffItem::Shown> places;
    for (const SoulBuffRow::Shown& row : SoulBuffRow::Of(soul_id_, state_)) {
        const auto place = static_cast<int32_t>(places.size());
        const SystemVO* setting = SettingOfPlace(place);
        const bool is_next = place > 0 && IsOpen(place - 1) && !row.is_open;
        HeroSoulBuffItem::Shown& shown = places.emplace_back();
        shown.place = row;
        shown.is_kept = IsLock(place);
        shown.can_be_bought = is_next && setting && !setting->item_rewards.Empty();
        shown.adds = SoulTexts::DescribePlace(soul_id_, place);
        shown.keep = Callback<void(bool)>([this, place](bool is_kept) { LockBuff(is_kept, place); });
        shown.open = Callback<void()>([this, place] { OpenBuffUnlock(place); });
    }
    item_list_.Show(item_gob, places, &HeroSoulBuffItem::SetData);
    base_buff_text->SetValue(SoulTexts::DescribeSoul(soul_id_, state_));
}

// A slot opens at a level of the hero, or when the player pays for it.
bool HeroSoulInfoUI::IsSlotOpen(int32_t index) const {
    const std::vector<int32_t>& souls =
        FieldOf(HeroConfigManager::Instance().GetHeroData(hero_id_), &HeroDataVO::hero_soul);
    const HeroSoulVO* soul = CardConfigManager::Instance().GetHeroSoulVO(ItemAt(souls, index));
    const HeroCollection& heroes = Store<HeroCollection>();
    const auto bought =
        static_cast<uint32_t>(FieldOf(heroes.GetHeroSoulInfo(hero_id_), &HeroSoulInfo::slot_unlock));
    return (bought >> index & 1) != 0 ||
           heroes.GetGveHeroCardLevel(hero_id_) + 1 >= FieldOf(soul, &HeroSoulVO::unlock_hero_lv);
}

void HeroSoulInfoUI::ShowSlot() {
    const HeroSoulVO* soul = CardConfigManager::Instance().GetHeroSoulVO(soul_id_);
    const bool is_owned = Store<HeroCollection>().HasGveHero(hero_id_);
    const bool is_open = is_owned && IsSlotOpen(soul_index_);
    btn_refine.SetActive(is_open);
    refine_cost_item.SetActive(is_open);
    btn_unlock_soul.SetActive(is_owned && !is_open);
    const Widget<CurrencyItem> costs[] = {unlock_soul_cost_1_item, unlock_soul_cost_2_item};
    for (int32_t i = 0; i < std::ssize(costs); ++i) {
        const ItemRewardConfigVO* cost = soul && !is_open ? RowAt(soul->unlock_item_cost, i) : nullptr;
        costs[i].SetActive(is_owned && cost);
        if (cost) costs[i]->SetCostItemData(*cost, false);
    }
}

void HeroSoulInfoUI::UpdateCostInfo() {
    const auto kept = static_cast<int32_t>(lock_buff_list_.size());
    const ItemRewardConfigVO* for_each = PriceOf(SYSTEMCONFIG_ID::HERO_SOUL_LOCK_BUFF_COST);
    const bool costs_more = kept > 0 && for_each;
    keeps_gob.SetActive(costs_more);
    if (costs_more) lock_cost_item->SetCostItemData(for_each->id, int64_t{for_each->count} * kept, true);
    if (const ItemRewardConfigVO* price = PriceOf(SYSTEMCONFIG_ID::HERO_SOUL_REFINE_COST))
        refine_cost_item->SetCostItemData(*price, true);
    const bool is_enough = Missing(SYSTEMCONFIG_ID::HERO_SOUL_LOCK_BUFF_COST, kept).empty() &&
                           Missing(SYSTEMCONFIG_ID::HERO_SOUL_REFINE_COST, 1).empty();
    btn_refine->SetInteractable(is_enough);
    btn_disrefine.SetActive(btn_refine.Active() && !is_enough);
    shootUI->UpdateItems();
}

// ---- places

void HeroSoulInfoUI::LockBuff(bool is_lock, int32_t index) {
    std::erase(lock_buff_list_, index);
    if (is_lock) lock_buff_list_.push_back(index);
    ShowPlaces();
    // The button of the fire is locked until the server knows which places are kept.
    LockUntilAnswer(btn_refine, {S2C_MESSAGE_TYPE::HERO_SOUL_LOCK, S2C_MESSAGE_TYPE::HERO_SOUL_LOCK_ERROR});
    locks_.Ask(*this, C2S_MESSAGE_TYPE::HERO_SOUL_LOCK,
               {.hero_id = hero_id_, .slot = soul_index_, .locks = lock_buff_list_},
               S2C_MESSAGE_TYPE::HERO_SOUL_LOCK, Bind<&HeroSoulInfoUI::Refill>(this));
}

void HeroSoulInfoUI::OpenBuffUnlock(int32_t index) {
    const SystemVO* setting = SettingOfPlace(index);
    if (!setting) return;
    const C2S_HeroSoulUnLock place{.hero_id = hero_id_, .slot = soul_index_, .pos = index};
    HallScreens::Open<HeroSoulBuffUnlockUI>([setting, place](HeroSoulBuffUnlockUI& price) {
        price.Open(setting->item_rewards,
                   Callback<void()>([place] { Server::Send(C2S_MESSAGE_TYPE::HERO_SOUL_UNLOCK, place); }));
    });
}

// Slots can only be opened in their order.
void HeroSoulInfoUI::UnlockSoulBtnClick() {
    const CardConfigManager& config = CardConfigManager::Instance();
    if (soul_index_ > 0 && !IsSlotOpen(soul_index_ - 1)) {
        const std::vector<int32_t>& souls =
            FieldOf(HeroConfigManager::Instance().GetHeroData(hero_id_), &HeroDataVO::hero_soul);
        const HeroSoulVO* before = config.GetHeroSoulVO(ItemAt(souls, soul_index_ - 1));
        MainSceneCanvasUI::Instance()->tipUI->ShowTipLabel(
            TextOf("HERO_SOUL_3", {TextOf(FieldOf(before, &HeroSoulVO::name))}));
        return;
    }
    const HeroSoulVO* soul = config.GetHeroSoulVO(soul_id_);
    const C2S_HeroSoulUnLock slot{.hero_id = hero_id_, .slot = soul_index_};
    HallScreens::Open<HeroSoulBuffUnlockUI>([soul, slot](HeroSoulBuffUnlockUI& price) {
        price.Open(soul->unlock_item_cost,
                   Callback<void()>([slot] { Server::Send(C2S_MESSAGE_TYPE::HERO_SOUL_SLOT_UNLOCK, slot); }));
    });
}

// ---- the fire

bool HeroSoulInfoUI::HasUnkeptRedBuff() const {
    for (int32_t place = 0; place < std::ssize(state_.buffs); ++place) {
        const int32_t buff = state_.buffs[static_cast<size_t>(place)].id;
        if (buff == 0 || !IsOpen(place) || IsLock(place)) continue;
        if (FieldOf(CardConfigManager::Instance().GetHeroSoulBuffPoolVO(buff), &HeroSoulBuffPool::colour) >=
            red)
            return true;
    }
    return false;
}

void HeroSoulInfoUI::RefineBtnClick() {
    bool is_all_kept = is_known_;
    for (int32_t place = 0; place < item_list_.Count(); ++place)
        is_all_kept &= !IsOpen(place) || IsLock(place);
    if (is_all_kept) return UIUtils::ShowTip("KEY_ERROR_9649");
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall || !HasUnkeptRedBuff()) return AskAboutProp();
    hall->confirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_782"), Bind<&HeroSoulInfoUI::AskAboutProp>(this),
                                 TextOf("SYSTEM_TIPS_1"));
}

void HeroSoulInfoUI::AskAboutProp() {
    const int32_t prop = shootUI->GetChooseItemId();
    if (prop == 0) return Refine();
    if (Store<Backpack>().GetItemNumByConfigyID(prop) < 1)
        return SceneScreens::ShowError(TextOf("HERO_SOUL_TIPS_3"));
    if (Store<HeroCollection>().is_hide_hero_soul_refine_shoot_tips) return Refine();
    const ItemInfo* item = ItemConfigManager::Instance().GetItemInfoByID(prop);
    HallScreens::Open<HeroSoulRefineShootTipsUI>(
        [this, text = TextOf("HERO_SOUL_TIPS_2", {TextOf(FieldOf(item, &ItemInfo::item_name))})](
            HeroSoulRefineShootTipsUI& tips) {
            tips.ShowConfirm(text, Bind<&HeroSoulInfoUI::Refine>(this));
        });
}

void HeroSoulInfoUI::Refine() {
    LockUntilAnswer(btn_refine,
                    {S2C_MESSAGE_TYPE::HERO_SOUL_REFINE, S2C_MESSAGE_TYPE::HERO_SOUL_REFINE_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::HERO_SOUL_REFINE, {.hero_id = hero_id_,
                                                      .slot = soul_index_,
                                                      .locks = lock_buff_list_,
                                                      .pro_item_id = shootUI->GetChooseItemId()});
}

void HeroSoulInfoUI::RefineDisBtnClick() {
    constexpr int32_t refine_batch = 19, lock_batch = 20;
    std::vector<ItemSimpleInfo> missing =
        Missing(SYSTEMCONFIG_ID::HERO_SOUL_LOCK_BUFF_COST, static_cast<int32_t>(lock_buff_list_.size()));
    const int32_t batch = missing.empty() ? refine_batch : lock_batch;
    if (missing.empty()) missing = Missing(SYSTEMCONFIG_ID::HERO_SOUL_REFINE_COST, 1);
    if (missing.empty()) return;
    if (Serves("ShowItemBatch")) return YVKBridgeManager::Instance().ShowItemBatch(batch, hero_id_);
    HallScreens::Open<HeroSoulItemBuyUI>([missing](HeroSoulItemBuyUI& shop) { shop.Open(missing); });
}

void HeroSoulInfoUI::OpenBuffRefine() {
    const int32_t needed = CardConfigManager::Instance().GetHeroSoulRefineUnlock();
    int32_t open = 0;
    for (int32_t place = 0; place < item_list_.Count(); ++place) open += IsOpen(place) ? 1 : 0;
    if (open < needed) {
        MainSceneCanvasUI::Instance()->tipUI->ShowTipLabel(
            TextOf("HERO_SOUL_TIPS_4", {std::to_string(needed)}));
        return;
    }
    HallScreens::Open<HeroSoulBuffRefineUI>(
        [hero = hero_id_, slot = soul_index_](HeroSoulBuffRefineUI& window) { window.Open(hero, slot); });
}

// Only plays the effect: the new buff comes by the store.
void HeroSoulInfoUI::TakeRefined(const S2C_HeroSoulRefine& refined) {
    constexpr int32_t fire = 281;
    SoundPlayManager::Instance().PlayFunctionSound(fire);
    if (refined.hero_id != hero_id_ || refined.slot != soul_index_) return;
    if (const auto row = item_list_[refined.pro_pos]) row->ShowRuneEffect();
}

// Shows the old state again, as the server has refused the change.
void HeroSoulInfoUI::TakeRefusal(const S2C_Lobby_Error& error) {
    locks_.Forget();
    Refill();
    UIUtils::ShowRefusal(error);
}

}  // namespace game
